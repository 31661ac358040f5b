import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import { awaited } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { oneByOne } from '../../core/oneByOne';
import type { CloudReply, DeviceUnit, UnitAttrLightImpl } from '../../core/types/cloud';
import type { UnitState } from '../../core/types/mesh';
import { StorageUtil } from '../../mesh/control/storedNames';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsAt, unitsNow } from '../../mesh/devices/units';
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
import { settleGroup } from './settleGroup';

/** A room that is still to be made has a name only. */
export type WantedRoom = { roomId?: number; name: string };

/** What a person has made of a lamp or a curtain, or of a group of them. What is missing was neither read nor chosen, and stays as it is. */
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

const inTurn = oneByOne();

/** Goes on after the page has closed. The person has read why it answers false. */
export function saveUnit({ unit, name, room, light = {} }: UnitChanges): Promise<boolean> {
  const steps = new Steps();
  return awaited(inTurn(async () => {
    await recordsRemade(unit.controlId);
    const done = await Promise.all([
      steps.attempt(() => (isDemo() ? saveDemoUnit(unit, { name, ...light }) : saveRecords(unit, name, light, steps))),
      room && steps.attempt(async () => {
        const parts = isLumenoRuveriz159(unit.pid, unit.cid) ? unitsAt(unit.controlId, AppGlobals.UNIT_MASK_ALL) : [unit];
        // User groups belong to the room that they leave.
        await settle(parts.map(part => ({ ...part, group: [] })), room, steps);
        for (const part of parts) await leaveGroups(part);
      }),
    ]);
    steps.tellSuccess();
    return !done.includes(false);
  }));
}

/** The same for a group, whose members go with it. */
export function saveGroup({ groupId, name, room, transitionTime }: GroupChanges): Promise<void> {
  const steps = new Steps();
  return awaited(inTurn(async () => {
    await steps.attempt(async () => {
      if (isDemo()) saveDemoGroup(groupId, { name, transitionTime });
      else if (name !== undefined) await accepted(renameRoom(groupId, name), steps);
      if (!room) return;
      const roomId = await settle(unitsNow().group(groupId).map(unit => ({ ...unit, group: [groupId] })), room, steps);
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

/** Answers the room, which may be a new one. */
async function settle(units: readonly UnitState[], { roomId, name }: WantedRoom, steps: Steps): Promise<number> {
  const kind = roomKindOf(units[0]?.apperanceType ?? AppGlobals.LIGHT_TYPE);
  let id = roomId;
  if (id === undefined) {
    const created = await createRoom(name, { kind });
    if (created.error !== undefined) return steps.accepted(false, created.error).then(() => 0);
    // The virtual experience answers the face for lights.
    id = isDemo() ? baseRoom(kind) + created.groupId : created.groupId;
  }
  const silent = await moveIntoRoom({ room: { roomId: id, name }, kind, units, goesOn: steps.isHere });
  await steps.accepted(!silent.length);
  return id;
}

/** Their scenes are not its scenes any more. */
async function leaveGroups(unit: UnitState): Promise<void> {
  if (isDemo()) return;
  for (const groupId of unit.group.filter(isUserGroup)) await settleGroup({ groupId, isOfLamps: false, joined: [], left: [{ ...unit, isGroup: false }] });
}

type Known = Pick<DeviceUnit, 'unit'> & Partial<Pick<DeviceUnit, 'attr'>>;

/** A refused reading keeps nobody from writing. Without any answer the writing would only wait in vain, too. */
async function read<Answer>(question: Promise<CloudReply<Answer>>, steps: Steps): Promise<CloudReply<Answer>> {
  const reply = await question;
  if (reply.error && reply.failure) await steps.needed(question);
  return reply;
}

/** A desk lamp is one thing with several parts. Without `attr` they cannot be read. */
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
      // The server replaces them whole.
      ...(attr && Object.keys(light).length && { attr: { ...attr, light: { ...attr.light, ...light } } }),
    };
    if (!steps.isHere() || !Object.keys(changes).length) continue;
    await steps.needed(DeviceUnitService.updateDeviceUnit(controlId, place, changes));
    if (changes.name === undefined) continue;
    SaveLocalUtil.saveDeviceName(controlId, place, changes.name);
    if (isLight) StorageUtil.updateDeviceUnitName(controlId, place, changes.name);
  }
  if (plain === undefined) return;
  // These are named by their panel.
  const isPart = isLight && (unit.appId === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING || isSwitchWithLoad(pid, cid));
  if (isPart) AirUtil.changeSceneRoom();
  else updateDeviceName(controlId, plain);
  events.emit('home_device_unit_group', { action: 'update' });
}
