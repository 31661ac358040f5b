import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import type { CloudReply, DeviceUnit, UnitAttrLightImpl } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { StorageUtil } from '../../mesh/control/storedNames';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsAt, unitsNow } from '../../mesh/devices/units';
import { enqueueRecord } from '../data/lightRecord';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { Steps } from '../data/Steps';
import { deviceUnitName } from '../lists/RoomDataUtil/unitNames';
import { baseRoom, roomKindOf } from '../lists/roomLists';
import { recordsRemade } from '../sync/changedProducts';
import { renameRoom } from './changeRooms';
import { updateDeviceName } from './configurationDevices';
import { createRoom } from './createRoom';
import { saveDemoGroup, saveDemoUnit } from './demoSettings';
import { moveIntoRoom, placeGroups } from './moveIntoRoom';
import { shareGroupSettings } from './shareGroupSettings';

/** A room that is still to be made has a name only. */
export type WantedRoom = { roomId?: number; name: string };

/** The user's changes to a lamp, a curtain or a group of them. Missing fields were neither loaded nor chosen, and stay unchanged. */
interface Changes {
  name?: string;
  room?: WantedRoom;
}

interface UnitChanges extends Changes {
  unit: UnitState;
  light?: UnitAttrLightImpl;
}

interface GroupChanges extends Changes {
  groupId: number;
  transitionTime?: number;
}

const { isLumenoRuveriz159, isSwitchWithLoad } = DeviceFunctionByPidCidUtil;
const isUserGroup = (id: number): boolean => id >= AppGlobals.GROUP_START_ID;

const enqueue = createQueue();

/** Continues after the page has closed. Resolves with false after an error, which the user is shown. */
export function saveUnit({ unit, name, room, light = {} }: UnitChanges): Promise<boolean> {
  const steps = new Steps();
  return withProgress(enqueue(async () => {
    await recordsRemade(unit.controlId, steps.isSameMesh);
    const done = await Promise.all([
      steps.attempt(() => (isDemo() ? saveDemoUnit(unit, { name, ...light }) : enqueueRecord(unit.controlId, () => saveRecords(unit, name, light, steps)))),
      room && steps.attempt(async () => {
        const parts = isLumenoRuveriz159(unit.pid, unit.cid) ? unitsAt(unit.controlId, AppGlobals.UNIT_MASK_ALL) : [unit];
        // The units don't keep their user groups, which belong to the old room.
        await moveToRoom(parts.map(part => ({ ...part, group: [] })), room, steps);
        await leaveGroups(parts);
      }),
    ]);
    steps.tellSuccess();
    return !done.includes(false);
  }));
}

/** Like `saveUnit`, for a group, whose members move with it. */
export function saveGroup({ groupId, name, room, transitionTime }: GroupChanges): Promise<void> {
  const steps = new Steps();
  return withProgress(enqueue(async () => {
    await steps.attempt(async () => {
      if (isDemo()) saveDemoGroup(groupId, { name, transitionTime });
      else if (name !== undefined) await accepted(renameRoom(groupId, name), steps);
      if (!room) return;
      const roomId = await moveToRoom(unitsNow().group(groupId).map(unit => ({ ...unit, group: [groupId] })), room, steps);
      await accepted(placeGroups([groupId], roomId), steps);
      events.emit('create', HomeChange.GROUPS);
    });
    steps.tellSuccess();
  }));
}

const accepted = async (answer: Promise<string | undefined>, steps: Steps): Promise<void> => {
  const refusal = await answer;
  await steps.accepted(refusal === undefined, refusal);
};

/** Moves the units to the room, which is created if it has no id. Resolves with its id. */
async function moveToRoom(units: readonly UnitState[], { roomId, name }: WantedRoom, steps: Steps): Promise<number> {
  const kind = roomKindOf(units[0]?.apperanceType ?? AppGlobals.LIGHT_TYPE);
  let id = roomId;
  if (id === undefined) {
    const created = await createRoom(name, { kind });
    if (created.error !== undefined) return steps.accepted(false, created.error).then(() => 0);
    // In the demo home, `createRoom` returns the face for lights.
    id = isDemo() ? baseRoom(kind) + created.groupId : created.groupId;
  }
  const silent = await moveIntoRoom({ room: { roomId: id, name }, kind, units, goesOn: steps.isSameMesh });
  await steps.accepted(!silent.length);
  return id;
}

/** Removes the scenes of their former user groups from units, which are passed as they were before they left. */
export async function leaveGroups(units: readonly UnitState[]): Promise<void> {
  if (isDemo()) return;
  for (const groupId of new Set(units.flatMap(({ group }) => group.filter(isUserGroup)))) {
    const left = units.filter(({ group }) => group.includes(groupId))
      // Otherwise a scene for two of these groups would stay, as each would count as the reason for the other.
      .map(unit => ({ ...unit, isGroup: false as const, group: unit.group.filter(id => !isUserGroup(id)) }));
    await shareGroupSettings({ groupId, isOfLamps: false, joined: [], left });
  }
}

type Known = Pick<DeviceUnit, 'unit'> & Partial<Pick<DeviceUnit, 'attr'>>;

/** Continues if the read is rejected. If there is no answer, stops, as writing would time out as well. */
async function read<Answer>(question: Promise<CloudReply<Answer>>, steps: Steps): Promise<CloudReply<Answer>> {
  const reply = await question;
  if (reply.error && reply.failure) await steps.needed(question);
  return reply;
}

/** The records to change: those of all parts of a desk lamp, else one. Without `attr`, the present attributes are unknown. */
async function recordsOf({ controlId: bdAddr, index, pid, cid }: UnitState, steps: Steps): Promise<readonly Known[]> {
  if (isLumenoRuveriz159(pid, cid)) {
    const { error, deviceUnits = [] } = await read(DeviceUnitService.getDeviceUnitList({ homeUid: AppGlobals.UUID, bdAddr }), steps);
    return error || !deviceUnits.length ? [{ unit: 0 }] : deviceUnits;
  }
  const { error, attr } = await read(DeviceUnitService.getDeviceUnit(bdAddr, index), steps);
  return [{ unit: index, attr: error ? undefined : (attr ?? {}) }];
}

async function saveRecords(unit: UnitState, name: string | undefined, light: UnitAttrLightImpl, steps: Steps): Promise<void> {
  const { controlId, index, pid, cid, apperanceType } = unit;
  const isLight = apperanceType === AppGlobals.LIGHT_TYPE;
  const part = (place: number) => (isLumenoRuveriz159(pid, cid) ? `(${deviceUnitName(pid, cid, place)})` : '');
  const own = part(index);
  const plain = own && name?.endsWith(own) ? name.slice(0, -own.length) : name;

  for (const { unit: place, attr } of await recordsOf(unit, steps)) {
    const changes = {
      ...(plain !== undefined && { name: plain + part(place) }),
      // The server replaces all attributes at once.
      ...(attr && Object.keys(light).length && { attr: { ...attr, light: { ...attr.light, ...light } } }),
    };
    if (!steps.isSameMesh() || !Object.keys(changes).length) continue;
    await steps.needed(DeviceUnitService.updateDeviceUnit(controlId, place, changes));
    if (changes.name === undefined) continue;
    SaveLocalUtil.saveDeviceName(controlId, place, changes.name);
    if (isLight) StorageUtil.updateDeviceUnitName(controlId, place, changes.name);
  }
  if (plain === undefined) return;
  // These lights are loads of a panel, and the device has the panel's name.
  const isPart = isLight && (unit.appId === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING || isSwitchWithLoad(pid, cid));
  if (isPart) AirUtil.changeSceneRoom();
  else updateDeviceName(controlId, plain);
  events.emit('home_device_unit_group', { action: 'update' });
}
