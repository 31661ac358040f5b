import { AppGlobals } from './AppGlobals';
import { homeKey, readJson, writeJson } from './ConfigStore';
import type { DeviceRecord, DeviceUnit, GroupRecord, RhythmPoint, SceneRecord } from './types/cloud';
import type { HomeAirDevice, HomeAirSystem } from './types/home';

/** The lists that the phone keeps of each home: the server's replies, whole, by the suffix of their key. */
export interface HomeDocuments {
  homeDevice: { devices: DeviceRecord[] };
  homeDeviceUnit: { deviceUnits: DeviceUnit[] };
  /** Each unit has its `group` here. */
  homeDeviceUnitGroups: { deviceUnits: DeviceUnit[] };
  homeGroup: { groups: GroupRecord[] };
  homeScene: { scenes: SceneRecord[] };
  homeRhythm: { rhythms: RhythmPoint[] };
  homeAirSystem: { airSystems: HomeAirSystem[] };
  homeAirSystemDevices: { airSystems: HomeAirDevice[] };
}

export type DocumentName = keyof HomeDocuments;

const listNames = {
  homeDevice: 'devices',
  homeDeviceUnit: 'deviceUnits',
  homeDeviceUnitGroups: 'deviceUnits',
  homeGroup: 'groups',
  homeScene: 'scenes',
  homeRhythm: 'rhythms',
  homeAirSystem: 'airSystems',
  homeAirSystemDevices: 'airSystems',
} satisfies { [Name in DocumentName]: keyof HomeDocuments[Name] };

export const hasList = (suffix: DocumentName, document: object | undefined): boolean =>
  Array.isArray((document as Record<string, unknown> | undefined)?.[listNames[suffix]]);

/** One unit among those of a home. */
export const unitKey = ({ bdAddr, unit }: Pick<DeviceUnit, 'bdAddr' | 'unit'>): string => `${bdAddr} ${unit}`;

/** Undefined while the list is not known, which is not the same as an empty one. */
export function readHome<Name extends DocumentName>(suffix: Name, uid = AppGlobals.UUID): HomeDocuments[Name] | undefined {
  const document = readJson<HomeDocuments[Name]>(homeKey(uid, suffix));
  return hasList(suffix, document) ? document : undefined;
}

export function writeHome<Name extends DocumentName>(suffix: Name, document: HomeDocuments[Name], uid = AppGlobals.UUID): void {
  writeJson(homeKey(uid, suffix), document);
}

/** Changes what is cached; a list that is not known stays so. */
export function editHome<Name extends DocumentName>(suffix: Name, edit: (document: HomeDocuments[Name]) => void, uid = AppGlobals.UUID): void {
  const document = readHome(suffix, uid);
  if (!document) return;
  edit(document);
  writeHome(suffix, document, uid);
}
