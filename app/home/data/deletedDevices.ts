import { readHome } from '../../core/homeDocuments';

/**
 * One notice stands for all that came within moments, and may name a device that was only changed. The list of
 * devices has been read again by then, that of their units has not.
 */
export function deletedDevices(named = ''): string[] {
  const devices = readHome('homeDevice')?.devices;
  if (!devices) return [];
  const present = new Set(devices.map(({ bdAddr }) => bdAddr));
  const known = new Set([named, ...(readHome('homeDeviceUnitGroups')?.deviceUnits ?? []).map(({ bdAddr }) => bdAddr)]);
  return [...known].filter(address => address && !present.has(address));
}
