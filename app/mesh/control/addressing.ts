import { AppGlobals } from '../../core/AppGlobals';
import { BleUtil } from '../BleUtil';
import { getvAddr } from '../devices/lookups';

/** A device's address for the mesh bridge, which sends nothing to an empty one. */
export type DeviceAddress = number[];

export function isAddressText(btAddr: string | undefined): btAddr is string {
  return typeof btAddr === 'string' && btAddr.includes(':');
}

/** Parses an address that was typed or scanned, with or without colons; undefined if invalid. */
export function addressIn(text: string): string | undefined {
  const digits = text.trim().replaceAll(':', '').toUpperCase();
  return /^[0-9A-F]{12}$/.test(digits) ? BleUtil.strInsert(digits, 2, ':') : undefined;
}

/** False if a value is missing, as may happen in records from a server or device. */
export function areGiven(...values: unknown[]): boolean {
  return values.every(value => value !== undefined && value !== null);
}

/** Converts ids to integers; screens and records may hold them as strings. */
export function whole(value: number | string): number {
  return Math.trunc(Number(value));
}

/** For reading and writing device settings. Also works for a device that the mesh hasn't reported yet because it sleeps. */
export function reversedAddress(btAddr: string | undefined): DeviceAddress {
  return isAddressText(btAddr) ? BleUtil.hexStringToBytesInv(btAddr) ?? [] : [];
}

/** For control commands. Scene editors clear the flag while they store scenes over Bluetooth; then only devices that the mesh has reported are reached. */
export function controlAddress(btAddr: string | undefined): DeviceAddress {
  if (!isAddressText(btAddr)) return [];
  return AppGlobals.IS_CONTROL_BTADDR ? reversedAddress(btAddr) : getvAddr(btAddr);
}
