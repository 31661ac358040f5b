import { type Field, frame, restBytes, u16be, type Values } from '../../core/frame';

/** How a gateway stands on the LAN: the addresses that it tells there, and takes. */

/** "192.168.1.20" */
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

/** Those that it was given; zeros where it gets them from the router. */
export const fixedAddresses = frame([], addresses);
/** Those that it has. `networkType` is missing in what some tell. */
export const currentAddresses = frame([], { ...addresses, port: u16be, networkType: restBytes });

export const NO_ADDRESS = '0.0.0.0';
export const isFixed = (given: Addresses): boolean => Object.values(given).some(address => address !== NO_ADDRESS);
