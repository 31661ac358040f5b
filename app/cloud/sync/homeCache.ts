import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, isUnset, readJson, writeJson } from '../../core/ConfigStore';
import type { CloudReply, DeviceRecord, DeviceUnit, GroupRecord, RhythmPoint, SceneRecord } from '../../core/types/cloud';
import type { HomeAirDevice, HomeAirSystem } from '../../core/types/home';
import { DeviceUnitService } from '../services/DeviceUnitService';
import { DeviceUtil } from '../services/DeviceUtil';
import { GroupService } from '../services/GroupService';
import { RhythmService } from '../services/RhythmService';
import { SceneService } from '../services/SceneService';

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

type Suffix = keyof HomeDocuments;

const listNames = {
  homeDevice: 'devices',
  homeDeviceUnit: 'deviceUnits',
  homeDeviceUnitGroups: 'deviceUnits',
  homeGroup: 'groups',
  homeScene: 'scenes',
  homeRhythm: 'rhythms',
  homeAirSystem: 'airSystems',
  homeAirSystemDevices: 'airSystems',
} satisfies { [Name in Suffix]: keyof HomeDocuments[Name] };

const hasList = (suffix: Suffix, document: object | undefined): boolean =>
  Array.isArray((document as Record<string, unknown> | undefined)?.[listNames[suffix]]);

/** One unit among those of a home. */
export const unitKey = ({ bdAddr, unit }: Pick<DeviceUnit, 'bdAddr' | 'unit'>): string => `${bdAddr} ${unit}`;

/** Undefined while the list is not known, which is not the same as an empty one. */
export function readHome<Name extends Suffix>(suffix: Name, uid = AppGlobals.UUID): HomeDocuments[Name] | undefined {
  const document = readJson<HomeDocuments[Name]>(homeKey(uid, suffix));
  return hasList(suffix, document) ? document : undefined;
}

export function writeHome<Name extends Suffix>(suffix: Name, document: HomeDocuments[Name], uid = AppGlobals.UUID): void {
  writeJson(homeKey(uid, suffix), document);
}

/** Changes what is cached; a list that is not known stays so. */
export function editHome<Name extends Suffix>(suffix: Name, edit: (document: HomeDocuments[Name]) => void, uid = AppGlobals.UUID): void {
  const document = readHome(suffix, uid);
  if (!document) return;
  edit(document);
  writeHome(suffix, document, uid);
}

const requests = {
  homeDevice: () => DeviceUtil.getDevices(),
  homeDeviceUnit: (homeUid: string) => DeviceUnitService.getDeviceUnitList({ homeUid }),
  homeGroup: (homeUid: string) => GroupService.getGroupList({ homeUid }),
  homeScene: () => SceneService.getSceneList(),
  homeRhythm: (homeUid: string) => RhythmService.getRhythmList({ homeUid }),
} satisfies { [Name in Suffix]?: (homeUid: string) => Promise<CloudReply<HomeDocuments[Name]>> };

/**
 * Reads a list of the current home from the server into the cache. Undefined when it could not be
 * read, or when the person has gone to another home meanwhile: the cache then keeps what it has.
 */
export async function loadHome<Name extends keyof typeof requests>(suffix: Name): Promise<HomeDocuments[Name] | undefined> {
  const uid = AppGlobals.UUID;
  if (isUnset(uid)) return undefined;
  const reply = (await requests[suffix](uid)) as CloudReply<HomeDocuments[Name]>;
  if (reply.error || AppGlobals.UUID !== uid || !hasList(suffix, reply)) return undefined;
  const document = reply as HomeDocuments[Name];
  writeHome(suffix, document, uid);
  return document;
}

const underWay = new Map<string, Promise<unknown>>();

/**
 * The same for whoever only finds the cache without the list: all who ask during a download share its
 * outcome. After a change on the server that would be too old.
 */
export function loadMissing<Name extends keyof typeof requests>(suffix: Name): Promise<HomeDocuments[Name] | undefined> {
  const key = homeKey(AppGlobals.UUID, suffix);
  const load = (underWay.get(key) as ReturnType<typeof loadHome<Name>> | undefined) ?? loadHome(suffix).finally(() => underWay.delete(key));
  underWay.set(key, load);
  return load;
}
