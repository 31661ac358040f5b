import { type Field, frame, restBytes, u16be, type Values } from '../../core/frame';

/** A gateway's addresses on the LAN, as it reports and accepts them. */

/** IPv4, such as "192.168.1.20". */
export function isIpAddress(text: string): boolean {
  const parts = text.split('.');
  return parts.length === 4 && parts.every(part => /^\d{1,3}$/.test(part) && Number(part) <= 255);
}

const ip: Field<string> = {
  write: (out, text) => void out.push(...text.split('.').map(Number)),
  read: input => Array.from({ length: 4 }, () => input.byte()).join('.'),
};

const addresses = { ipAddress: ip, router: ip, subnetMask: ip };
export type Addresses = Values<typeof addresses>;

/** Static addresses that the gateway was given; zeros if it uses DHCP. */
export const fixedAddresses = frame([], addresses);
/** Addresses in use. Some gateways don't report `networkType`. */
export const currentAddresses = frame([], { ...addresses, port: u16be, networkType: restBytes });

export const NO_ADDRESS = '0.0.0.0';
export const isFixed = (given: Addresses): boolean => Object.values(given).some(address => address !== NO_ADDRESS);
