import { AppGlobals } from '../../core/AppGlobals';
import { BleUtil } from '../BleUtil';
import { getvAddr } from '../devices/lookups';

/** How one device is named to the mesh bridge, which sends nothing to an empty address. */
export type DeviceAddress = number[];

export function isAddressText(btAddr: string | undefined): btAddr is string {
  return typeof btAddr === 'string' && btAddr.includes(':');
}

/** The address that a person types or a code holds, with or without colons; undefined when it is none. */
export function addressIn(text: string): string | undefined {
  const digits = text.trim().replaceAll(':', '').toUpperCase();
  return /^[0-9A-F]{12}$/.test(digits) ? BleUtil.strInsert(digits, 2, ':') : undefined;
}

/** True when no value is missing; records from a server or a device may lack one. */
export function areGiven(...values: unknown[]): boolean {
  return values.every(value => value !== undefined && value !== null);
}

/** Numbers of groups, scenes and units, which screens and records may hold as text. */
export function whole(value: number | string): number {
  return Math.trunc(Number(value));
}

/** For what a device keeps and tells. Also reaches one that the mesh has not reported yet, as it may sleep. */
export function reversedAddress(btAddr: string | undefined): DeviceAddress {
  return isAddressText(btAddr) ? BleUtil.hexStringToBytesInv(btAddr) ?? [] : [];
}

/** For what a person controls. Scene editors clear the flag while they store scenes over the phone's own link: only what the mesh has reported is reached then. */
export function controlAddress(btAddr: string | undefined): DeviceAddress {
  if (!isAddressText(btAddr)) return [];
  return AppGlobals.IS_CONTROL_BTADDR ? reversedAddress(btAddr) : getvAddr(btAddr);
}

