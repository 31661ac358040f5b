import { AppGlobals } from './AppGlobals';
import { fromStored, homeKey, readJson, writeJson } from './ConfigStore';
import { homeKeys, type Documents, type HomeKeyName } from './storedKeys';
import type { DeviceRecord, DeviceUnit } from './types/cloud';

export type HomeDocuments = Documents<typeof homeKeys>;

/** Names of the lists that the phone caches for each home. Each is stored as the server's whole reply. */
export type DocumentName = { [Name in HomeKeyName]: (typeof homeKeys)[Name] extends { list: unknown } ? Name : never }[HomeKeyName];

export const hasList = (name: DocumentName, document: object | undefined): boolean =>
  Array.isArray((document as Record<string, unknown> | undefined)?.[homeKeys[name].list]);

/** Identifies a unit within its home. */
export const unitKey = ({ bdAddr, unit }: Pick<DeviceUnit, 'bdAddr' | 'unit'>): string => `${bdAddr} ${unit}`;

/** Undefined while the list is not known, which is not the same as an empty one. */
export function readHome<Name extends DocumentName>(suffix: Name, uid = AppGlobals.UUID): HomeDocuments[Name] | undefined {
  const document = readJson(homeKey(uid, suffix));
  return hasList(suffix, document) ? document : undefined;
}

const byAddress = fromStored((): Record<string, DeviceRecord> => Object.fromEntries((readHome('homeDevice')?.devices ?? []).map(device => [device.bdAddr, device])));

/** The records of the current home's devices. */
export const devicesByAddress = (): Readonly<Record<string, DeviceRecord>> => byAddress(homeKey(AppGlobals.UUID, 'homeDevice'));

export function writeHome<Name extends DocumentName>(suffix: Name, document: HomeDocuments[Name], uid = AppGlobals.UUID): void {
  writeJson(homeKey(uid, suffix), document);
}

/** Edits a cached list. A list that isn't loaded is left alone. */
export function editHome<Name extends DocumentName>(suffix: Name, edit: (document: HomeDocuments[Name]) => void, uid = AppGlobals.UUID): void {
  const document = readHome(suffix, uid);
  if (!document) return;
  edit(document);
  writeHome(suffix, document, uid);
}

/** The units are cached twice: with their groups for the tabs and rooms, and without them for the home tab. */
export function editUnits(edit: (document: HomeDocuments['homeDeviceUnit']) => void, uid = AppGlobals.UUID): void {
  editHome('homeDeviceUnitGroups', edit, uid);
  editHome('homeDeviceUnit', edit, uid);
}
