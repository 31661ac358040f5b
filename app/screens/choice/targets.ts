import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import type { DeviceKind } from '../../core/deviceKinds';
import { devicesByAddress, readHome } from '../../core/homeDocuments';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import type { Screen } from '../../core/Screen';
import type { DeviceUnit, GroupRecord } from '../../core/types/cloud';
import type { AirUnitView, ListedUnit, UnitView } from '../../core/types/mesh';
import { cachedCloudUnits } from '../../home/data/cloudUnits';
import { loadHome } from '../../home/data/loadHome';
import { publishUnits } from '../../home/lists/deviceLists';
import { kindOfRoom } from '../../home/lists/roomLists';
import { groupState, membersByGroup } from '../../home/lists/QuickSceneUtil/tiles';
import type { SceneTiming } from '../../home/scenes/sceneRows';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { showsColour } from '../../mesh/devices/colourOf';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { profileVersion, ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';
import { productAbilities } from '../../mesh/devices/unitRules';
import { unitsNow } from '../../mesh/devices/units';
import { groupNow, unitNow, type OnOffLevel } from '../../mesh/devices/unitStates';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { toggleTile } from '../lights/tiles/control';

export interface UnitTarget {
  isGroup: false;
  /** The device's address. */
  controlId: string;
  index: number;
}

/** A command reaches a whole room like a group; room 0 is every light of the home. */
export interface GroupTarget {
  isGroup: true;
  controlId: number;
  index: 0;
}

type Shown = 'name' | 'apperanceType' | 'group' | 'pid' | 'cid' | 'isHsl' | 'isCtl' | 'isLevel' | 'onOff' | 'level' | 'temperature' | 'hue' | 'saturation' | 'deltaUv';

/**
 * What a scene, a key, a sensor or a timer controls, with its abilities and its current or future state.
 * The records of all these features have the same fields, so a target is stored in them as it is.
 */
export type Target = (UnitTarget | GroupTarget) & Pick<UnitView, Shown> & {
  /** 1 when it has answered, 0 when the mesh does not reach it, undefined while nobody knows. */
  isLine?: number;
  /** Slats, in percent. */
  angle?: number;
  /** State of a sensor's own load. */
  motionOnOff?: boolean;
} & SceneTiming;

export const isAirUnit = (unit: { apperanceType: string }): unit is AirUnitView => unit.apperanceType === AppGlobals.AIR_HVAC_TYPE;

/** A colour lamp shows a colour or a white. The value of the other one is -1, as in all stored settings. */
function asShown(unit: UnitView): UnitView {
  if (!unit.isHsl) return unit;
  const isColour = showsColour(unitsNow().unit(unit.controlId, unit.index) ?? unit);
  return { ...unit, ...(isColour ? { temperature: -1 } : { hue: -1 }) };
}

/** Panels cannot be a target, nor can a sensor that comes with loads while it has none. */
const canBeTarget = ({ apperanceType, pid, cid, unitCount = 2 }: UnitView): boolean =>
  apperanceType !== AppGlobals.SWITCH_TYPE && (unitCount > 1 || !DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid));

/** The possible targets in a list of devices. A lamp's own transition time is dropped, as it isn't the timing of a scene. */
export const targetUnits = (listed: readonly ListedUnit[]): UnitView[] => listed
  .filter(unit => !isAirUnit(unit))
  .filter(canBeTarget)
  .map(unit => asShown(unit.transitionTime ? { ...unit, transitionTime: undefined } : unit));

/** The fields that identify a target, in any record. */
export interface Named {
  controlId: string | number;
  index: number;
  apperanceType?: string;
  /** Only for air units. */
  airType?: string | number;
  versionType?: string;
  airSystemName?: string;
}

/** Scenes and air units have their own numbering, so a group may have the same number. */
const numbered: readonly (string | undefined)[] = [AppGlobals.SCENE_TYPE, AppGlobals.SYSTEM_AIR, AppGlobals.AIR_HVAC_TYPE];

export const keyOf = ({ controlId, index, apperanceType, airType, versionType, airSystemName }: Named): string =>
  [controlId, index, ...(numbered.includes(apperanceType) ? [apperanceType, airType, versionType, airSystemName] : [])].join(' ');

/** The state that the mesh has reported or was just sent. If the mesh hasn't reported the target, the page's own state. */
export const targetState = (target: Target): OnOffLevel =>
  (target.isGroup ? groupNow(target.controlId) : unitsNow().unit(target.controlId, target.index) ? unitNow(target) : target);

/** Toggles the target, so that the user sees which one it is. */
export const findTarget = (target: Target): void => void toggleTile({ ...target, ...targetState(target) }, 'icon');

/** Why an older panel or sensor cannot drive these: it knows one unit, or up to six groups. */
export function limitOfOlder(targets: readonly { isGroup: boolean }[]): MessageKey | undefined {
  const groups = targets.filter(({ isGroup }) => isGroup).length;
  const units = targets.length - groups;
  return units > 1 || groups > 6 || (units && groups) ? 'choose_device_over_tips3' : undefined;
}

/** The demo runs a whole day's rhythm in one minute. At least one member of a group must support it. */
export const faultOfRhythmDemo = (target: Parameters<typeof profileVersion>[0]): MessageKey | undefined =>
  (profileVersion(target) > ProfileVerUtil.THEME_MODE_PROFILE_VERSION ? undefined : 'switch_need_update');

/** A room or a user group. */
export type RoomOrGroup = Pick<GroupRecord, 'groupId' | 'name' | 'sort' | 'roomType'>;

const isRoom = ({ groupId }: RoomOrGroup): boolean => groupId < AppGlobals.SENSOR_GROUP_NUM;
const isUserGroup = ({ groupId }: RoomOrGroup): boolean => groupId >= AppGlobals.GROUP_START_ID;

/** Also works for a place without members. */
function kindOfPlace(place: RoomOrGroup, members: readonly Target[]): DeviceKind {
  if (isRoom(place)) return kindOfRoom(place.groupId);
  return members.at(-1)?.apperanceType ?? (place.roomType === 'curtainRoomType' ? AppGlobals.CURTAIN_TYPE : AppGlobals.LIGHT_TYPE);
}

/** A group has every ability that one of its members has, and their highest values. It is in the rooms of its last member. */
export function groupTarget(place: RoomOrGroup, members: readonly Target[]): Target {
  const { groupId, name } = place;
  const most = (value: 'level' | 'temperature' | 'hue' | 'saturation') => Math.max(0, ...members.map(member => member[value]));
  const lines = members.map(({ isLine }) => isLine);
  const state = groupState(members);
  const lit = members.filter(({ onOff, isHsl, isCtl }) => onOff && (isHsl || isCtl));
  // Members that are off or out of reach only count if no other one shows a colour or a white.
  const shown = lit.length ? lit : members;
  const isColour = shown.some(({ isHsl, temperature }) => isHsl && temperature < 0) && !shown.some(({ isCtl, temperature }) => isCtl && temperature >= 0);
  return {
    isGroup: true, controlId: groupId, index: 0, name, group: members.at(-1)?.group ?? [], ...state,
    apperanceType: kindOfPlace(place, members),
    level: most('level'), temperature: isColour ? -1 : most('temperature'), hue: state.isHsl && !isColour ? -1 : most('hue'), saturation: most('saturation'),
    isLine: lines.includes(1) ? 1 : lines.includes(undefined) ? undefined : 0,
  };
}

/** A unit as the home has it on record. Its state and firmware are unknown until it answers. */
export const recordedUnit = ({ bdAddr, unit, name, appearanceType, group = [], pid, cid, appId }: Omit<DeviceUnit, 'attr' | 'sort' | 'quick' | 'visible'>): UnitView => ({
  isGroup: false, controlId: bdAddr, index: unit, name, apperanceType: appearanceType, group, pid, cid, appId, ...productAbilities(pid, cid),
  onOff: false, level: 0, temperature: 0, hue: 0, saturation: 0, isSensor: true, version: '', deviceFunction: [DeviceFunctionTable.ONE_CMD_MULTI_DEVICES],
});

/** Units of devices that the home has on record and the mesh does not reach. */
export function unreachedUnits(): UnitView[] {
  const reached = new Set(AppGlobals.ALL_DEVICES_UNITS.map(({ controlId }) => controlId));
  const isLine = PingUtil.isListFinal() ? 0 : undefined;
  const devices = devicesByAddress();
  return [...(cachedCloudUnits()?.ofDevice ?? [])]
    .flatMap(([address, records]) => (reached.has(address) ? [] : records.filter(({ visible }) => visible)))
    .map(record => ({ ...recordedUnit(record), isLine, sort: record.sort, unitCount: devices[record.bdAddr]?.units }));
}

/** What can be a target once the mesh reaches it again. */
export const unreachedTargets = (): UnitView[] => unreachedUnits().filter(canBeTarget);

/** Tells the page of the home's units, now and whenever one changes. */
export function followUnits(page: Screen<object>, list: 'all_devices' | 'devices' | 'room_devices', show: (listed: readonly ListedUnit[]) => void): void {
  let isTold = false;
  page.on(list, (listed: readonly ListedUnit[]) => {
    isTold = true;
    show(listed);
  });
  const ask = () => {
    isTold = false;
    publishUnits();
    // No list is sent while the mesh reaches no device, but the records can be shown.
    if (!isTold && cachedCloudUnits()) show([]);
  };
  page.on('sync_server_data', ask);
  // The mesh's devices have arrived. Through the cloud, no report of their states follows that would publish them.
  page.on('devices_change', change => change === 1 && ask());
  // Someone may have renamed or moved a unit. Without records there is nothing new to show.
  page.on('home_device_unit_group', () => (isTold && !cachedCloudUnits()) || ask());
  ask();
}

/** Stands for the whole home, and not for one room. */
export const isBase = (place: RoomOrGroup): boolean => isRoom(place) && place.groupId % AppGlobals.LIGHT_GROUP_NUM === 0;

/** The rooms and groups that a visitor knows from the share code. */
export const sharedPlaces = (): RoomOrGroup[] => [
  ...AppGlobals.VISITER_ROOMS.map(({ roomId, name }) => ({ groupId: Number(roomId), name })),
  ...AppGlobals.VISITER_GROUPS,
].map((place, sort) => ({ ...place, sort }));

/** The home's rooms and its user groups; undefined when they cannot be read. */
export async function readPlaces(): Promise<{ rooms: RoomOrGroup[]; groups: RoomOrGroup[] } | undefined> {
  const home = isDemo() ? openLocalMesh()?.mesh : undefined;
  const places: readonly RoomOrGroup[] | undefined = home
    ? [...home.rooms.map(({ roomId, ...room }) => ({ ...room, groupId: roomId })), ...home.groups]
    : isVisitor() ? sharedPlaces() : (readHome('homeGroup') ?? (await loadHome('homeGroup')))?.groups;
  const named = places?.map(place => (isBase(place) ? { ...place, name: MessageCatalog.t('room0') } : place));
  return named && { rooms: named.filter(isRoom), groups: named.filter(isUserGroup) };
}

/** All lamps, curtains, groups and rooms of the home, by their keys; undefined when they cannot be read. */
export async function readTargets(listed: readonly ListedUnit[]): Promise<Map<string, Target> | undefined> {
  const units = [...targetUnits(listed), ...unreachedUnits()];
  const home = await readPlaces();
  if (!home) return undefined;
  const places = [...home.rooms, ...home.groups];
  const members = membersByGroup(places.map(({ groupId }) => groupId), units);
  return new Map([...units, ...places.map(place => groupTarget(place, members.get(place.groupId)!))].map(target => [keyOf(target), target]));
}
