import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { pause } from '../../core/pause';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { controlAddress, type DeviceAddress, reversedAddress } from '../control/addressing';
import { firstAnswer } from '../control/ask';
import { isWelmora } from '../devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { makeGroupsTarget, makeUnitTarget, readUnitTarget, unitOfBit } from '../frames/buttonTable';
import { MeshProfileConst } from '../profile';
import { QxBleApi } from '../QxBleApi';
import type { ScheduleEntry } from '../QxBleApi/events';

/** Timers that are stored in the devices' slots and run without a gateway or phone. */

interface When {
  /** Weekdays, 0 being Sunday. If empty, the timer runs once. */
  days: readonly number[];
  hour: number;
  minute: number;
}

export interface DeviceTimer extends When {
  /** Slot number. */
  id: number;
  isEnabled: boolean;
  /** Whether the timer switches its unit on or off. */
  isOn: boolean;
}

/** `all` starts a scene on every device. A `self` timer is stored only in the unit itself, the others in all devices. */
type Work =
  | { kind: 'self' | 'single'; btAddr: string; unit: number; isOn: boolean }
  | { kind: 'group'; groupId: number; isOn: boolean }
  | { kind: 'all'; sceneId: number; flag: number };

const SLOTS_IN_PART = 10;
const PARTS = [0, 1];
const WEEK = [0, 1, 2, 3, 4, 5, 6];
const EVERY_DEVICE = 255;
const { CLIENT_CONTROL_TYPE_ON, CLIENT_CONTROL_TYPE_OFF, CLIENT_CONTROL_TYPE_SCENE, CLIENT_CONTROL_TARGET_ONESELF, SCHEDULE_TYPE_ONCE, SCHEDULE_TYPE_REPEAT_WEEK } = MeshProfileConst;
const { BROADCAST_ADDR, UNIT0, ACK_TYPE_REMOTE, CLIENT_CONTROL_TARGET_SINGLE, CLIENT_CONTROL_TARGET_MULTI } = AppGlobals;

/** Where the timer is stored, what it controls and how. */
function orderOf(work: Work) {
  const everywhere = { address: BROADCAST_ADDR, unit: UNIT0, para: 0, transition: 0 };
  if (work.kind === 'all') {
    const target = [EVERY_DEVICE, 0, 0, 0, 0, 0, 0];
    return { ...everywhere, targetType: CLIENT_CONTROL_TARGET_MULTI, target, control: CLIENT_CONTROL_TYPE_SCENE, para: work.sceneId, transition: work.flag };
  }
  const control = work.isOn ? CLIENT_CONTROL_TYPE_ON : CLIENT_CONTROL_TYPE_OFF;
  if (work.kind === 'group') return { ...everywhere, targetType: CLIENT_CONTROL_TARGET_MULTI, target: makeGroupsTarget([work.groupId])!, control };
  const { kind, btAddr, unit } = work;
  const target = makeUnitTarget(btAddr, unit);
  return kind === 'single'
    ? { ...everywhere, targetType: CLIENT_CONTROL_TARGET_SINGLE, target, control }
    : { ...everywhere, address: reversedAddress(btAddr), unit, targetType: CLIENT_CONTROL_TARGET_ONESELF, target, control };
}

/** Pause between two devices, so that users can still switch their lamps. */
const PAUSE_MS = 50;

/**
 * Broadcasts to all devices, unless some keep a timer of their own in that slot: then sends to each of the others in turn,
 * starting with the music lamps, which are later asked to confirm the timer for all.
 */
async function tellAllBut(keepers: readonly string[], say: (address: DeviceAddress) => void): Promise<void> {
  if (!keepers.length) return say(BROADCAST_ADDR);
  const isSameMesh = sameMeshCheck();
  const units = AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => !keepers.includes(controlId));
  const isAsked = ({ pid, cid }: DeviceUnitRecord) => isWelmora(pid, cid);
  for (const btAddr of new Set([...units.filter(isAsked), ...units].map(({ controlId }) => controlId))) {
    if (!isSameMesh()) return;
    say(controlAddress(btAddr));
    await pause(PAUSE_MS);
  }
}

export const MeshTimerUtil = {
  /** Devices answer with one `onScheduleList` per part. */
  getMeshTimers(): void {
    QxBleApi.scheduleGet(BROADCAST_ADDR, UNIT0);
  },

  getDeviceTimers(btAddr: string, unit: number): void {
    QxBleApi.scheduleGet(controlAddress(btAddr), unit);
  },

  /** Overwrites the slot. */
  addMeshTimer(id: number, isEnabled: boolean, { days, hour, minute }: When, work: Work, keepers: readonly string[] = []): void {
    const { address, unit, targetType, target, control, para, transition } = orderOf(work);
    const type = days.length ? SCHEDULE_TYPE_REPEAT_WEEK : SCHEDULE_TYPE_ONCE;
    const weekdays = days.reduce((mask, day) => mask | (1 << day), 0);
    const say = (to: DeviceAddress) =>
      QxBleApi.scheduleSet(to, unit, id, Number(isEnabled), type, weekdays, hour, minute, targetType, target, control, para, transition, ACK_TYPE_REMOTE);
    if (work.kind === 'self') say(address);
    else void tellAllBut(keepers, say);
  },

  deleteMeshTimer(id: number, keepers: readonly string[] = []): void {
    void tellAllBut(keepers, address => QxBleApi.scheduleDel(address, UNIT0, id, ACK_TYPE_REMOTE));
  },

  removeDeviceTimer(btAddr: string, unit: number, id: number): void {
    QxBleApi.scheduleDel(controlAddress(btAddr), unit, id, ACK_TYPE_REMOTE);
  },

  onOffMeshTimer(id: number, isEnabled: boolean, keepers: readonly string[] = []): void {
    void tellAllBut(keepers, address => QxBleApi.scheduleOnoff(address, UNIT0, id, Number(isEnabled), ACK_TYPE_REMOTE));
  },

  onOffDeviceTimer(btAddr: string, unit: number, id: number, isEnabled: boolean): void {
    QxBleApi.scheduleOnoff(controlAddress(btAddr), unit, id, Number(isEnabled), ACK_TYPE_REMOTE);
  },
};

/** The slots of a device by part; undefined for a part that it hasn't reported yet. */
export type Slots = readonly (readonly ScheduleEntry[] | undefined)[];

const daysOf = (mask: number): number[] => WEEK.filter(day => (mask >> day) & 1);
const isEmpty = (slot?: ScheduleEntry) => !slot?.scheduleType;

/** Timers that switch the unit in which they are stored, in slot order. */
export function ownTimers(slots: Slots, btAddr: string, unit: number): DeviceTimer[] {
  const isOwn = ({ controlTargetType, controlTarget }: ScheduleEntry) => {
    const target = readUnitTarget(controlTarget);
    return controlTargetType === CLIENT_CONTROL_TARGET_ONESELF && target?.btAddr === btAddr && unitOfBit(target.unit & -target.unit) === unit;
  };
  return slots.flatMap((part = [], number) => part.flatMap((slot, index) => {
    if (isEmpty(slot) || !isOwn(slot)) return [];
    const { onoff, dayOfWeek, hour, minute, action } = slot;
    return { id: SLOTS_IN_PART * number + index, isEnabled: onoff === 1, days: daysOf(dayOfWeek), hour, minute, isOn: action === CLIENT_CONTROL_TYPE_ON };
  }));
}

/** A timer that starts a scene and is stored in all devices. */
export interface SceneTimer extends When {
  id: number;
  isEnabled: boolean;
  begins: { sceneId: number; flag: number };
}

export const sceneTimers = (slots: Slots): SceneTimer[] => slots.flatMap((part = [], number) => part.flatMap((slot, index) => {
  const { onoff, dayOfWeek, hour, minute, action, actionPara, actionTransitionTime: flag } = slot;
  if (isEmpty(slot) || action !== CLIENT_CONTROL_TYPE_SCENE) return [];
  return { id: SLOTS_IN_PART * number + index, isEnabled: onoff === 1, days: daysOf(dayOfWeek), hour, minute, begins: { sceneId: actionPara & 0xff, flag } };
}));

/** Slots in use for other timers, each with the device that keeps a timer of its own there. */
export const otherSlots = (slots: Slots): { id: number; keeper?: string }[] => slots.flatMap((part = [], number) => part.flatMap((slot, index) => {
  if (isEmpty(slot) || slot.action === CLIENT_CONTROL_TYPE_SCENE) return [];
  return { id: SLOTS_IN_PART * number + index, keeper: keeperOf(slot) };
}));

/** The first slot that is known to be free. Slots may also hold timers other than the device's own. Skips `taken`. */
export function freeSlot(slots: Slots, taken: readonly number[] = []): number | undefined {
  for (const part of PARTS) {
    const told = slots[part];
    const index = told ? WHOLE_PART.findIndex(slot => isEmpty(told[slot]) && !taken.includes(SLOTS_IN_PART * part + slot)) : -1;
    if (index >= 0) return SLOTS_IN_PART * part + index;
  }
  return undefined;
}

const WHOLE_PART = Array.from({ length: SLOTS_IN_PART }, (_, index) => index);

const keeperOf = ({ controlTargetType, controlTarget }: ScheduleEntry): string | undefined =>
  (controlTargetType === CLIENT_CONTROL_TARGET_ONESELF ? readUnitTarget(controlTarget)?.btAddr : undefined);

/** The answer names no sender, but a unit's own timers name the unit. A list without such timers may come from any device. */
function isOfOther(slots: readonly ScheduleEntry[], btAddr: string): boolean {
  const keepers = slots.filter(slot => !isEmpty(slot)).map(keeperOf).filter(keeper => keeper !== undefined);
  return keepers.length > 0 && !keepers.includes(btAddr);
}

/** Listens to the device's slots; each call of `hear` gets all that have been reported so far. Returns a function that unsubscribes. */
export function followSlots(btAddr: string, hear: (slots: Slots) => void): () => void {
  let slots: Slots = PARTS.map(() => undefined);
  return QxBleApi.on('onScheduleList', ({ part, scheduleList }) => {
    if (isOfOther(scheduleList, btAddr)) return;
    slots = slots.map((told, other) => (other === part ? scheduleList : told));
    hear(slots);
  });
}

/** Requests the device's slots and waits until `read` returns a value; undefined on timeout. */
const askSlots = <Answer>(btAddr: string, unit: number, read: (slots: Slots) => Answer | undefined): Promise<Answer | undefined> =>
  firstAnswer<Answer>(hear => followSlots(btAddr, slots => hear(read(slots))), () => MeshTimerUtil.getDeviceTimers(btAddr, unit));

/** The scene timers stored in this device; undefined if it doesn't report both parts. */
export const askSceneTimers = (btAddr: string): Promise<SceneTimer[] | undefined> =>
  askSlots(btAddr, UNIT0, slots => (slots.every(part => part) ? sceneTimers(slots) : undefined));

/**
 * Requests the slots first, as another phone may have filled one meanwhile. If `isSent` finds a timer that an earlier attempt has
 * stored, its slot is used again.
 */
export const askFreeSlot = (btAddr: string, unit: number, isSent?: (timer: DeviceTimer) => boolean): Promise<number | undefined> =>
  askSlots(btAddr, unit, slots => (isSent && ownTimers(slots, btAddr, unit).find(isSent)?.id) ?? freeSlot(slots));

/** Like `askFreeSlot`, for a timer that all devices keep. Skips `taken`, the slots in use on other devices. */
export const askFreeMeshSlot = (btAddr: string, taken: readonly number[], isSent?: (timer: SceneTimer) => boolean): Promise<number | undefined> =>
  askSlots(btAddr, UNIT0, slots => (isSent && sceneTimers(slots).find(isSent)?.id) ?? freeSlot(slots, taken));

async function confirm(btAddr: string, unit: number, id: number, say: () => void, isSo: (slots: Slots) => boolean): Promise<boolean> {
  const part = Math.trunc(id / SLOTS_IN_PART);
  say();
  return await askSlots(btAddr, unit, slots => (slots[part] && isSo(slots)) || undefined) ?? false;
}

/** Devices don't acknowledge timers, so the slot is read back. False if it doesn't hold the expected timer. */
export const confirmSlot = (btAddr: string, unit: number, id: number, say: () => void, isSo: (timer?: DeviceTimer) => boolean): Promise<boolean> =>
  confirm(btAddr, unit, id, say, slots => isSo(ownTimers(slots, btAddr, unit).find(own => own.id === id)));

/** Like `confirmSlot`, for a timer that all devices keep; only this device is asked. */
export const confirmMeshSlot = (btAddr: string, id: number, say: () => void, isSo: (timer?: SceneTimer) => boolean): Promise<boolean> =>
  confirm(btAddr, UNIT0, id, say, slots => isSo(sceneTimers(slots).find(timer => timer.id === id)));
