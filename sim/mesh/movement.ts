import { customButton, SYNC_CONTROL, type TargetBlock } from '../../app/mesh/frames/buttonConfiguration';
import { readUnitTarget } from '../../app/mesh/frames/buttonTable';
import { linkAction, type SensorAction } from '../../app/mesh/frames/sensorLinks';
import type { constantIllumination, sensorLink } from '../../app/mesh/frames/sensors';
import { MeshProfileConst as Profile } from '../../app/mesh/profile';
import type { ActiveLimit } from '../../app/mesh/QxBleApi/types';
import type { Clock } from '../Clock';
import { SENSOR_LIGHT_S, type SimDevice } from '../data/homes';
import { endScene } from './abilities/scenes';
import type { Device } from './Device';
import { ADDRESS_BYTES, addressees, playKey, targetsIn } from './keys';
import { calledSteps, controlTarget, sensing } from './kinds/sensor';
import { unitsOfMask } from './Mesh';
import { announceOn, tellUnit, type Addressees } from './storedCommands';
import type { Unit } from './Unit';

/** Slots of the normal mode, for movement and for an empty room. */
const SOMEBODY = 1;
const NOBODY = 0;
/** Slot of the lamps that the sensor keeps at a constant brightness. */
const LAMPS = 1;
const NORMAL_MODE = 3;
const MOTION = 1;
/** The sensor recalls a scene. */
const LINKED = 1;
/** Seconds without movement until the room counts as empty. */
const QUIET_S = 10;

interface Link {
  to: Addressees;
  action: SensorAction;
  /** In seconds after the last movement. */
  step1Time: number;
  /** Duration and level of the dimmed phase before the lamps go off. */
  secondStep: number[];
}

function linkOf(device: Device, { type, value }: TargetBlock): Link[] {
  const isGroup = type === Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA;
  const length = isGroup ? 1 : ADDRESS_BYTES;
  const link = linkAction.read(value.slice(length));
  if (!link || link.action.func < Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF) return [];
  const kind = isGroup ? Profile.CONTROL_MODE_TLV_TYPE_GROUPS : Profile.CONTROL_MODE_TLV_TYPE_DEVICES;
  return [{ ...link, to: addressees(device, targetsIn([{ type: kind, value: value.slice(0, length) }])) }];
}

/** Links that switch their targets on and off automatically. Undefined if the slot holds an action like that of a key. */
function linksOf(device: Device, slot: number): Link[] | undefined {
  const stored = device.state.buttons[slot] ?? [];
  if ((stored[1] & ~SYNC_CONTROL) !== Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES) return undefined;
  const links = (customButton.read(stored)?.targets ?? []).flatMap(block => linkOf(device, block));
  return links.length ? links : undefined;
}

const functions: { [functionId: number]: number } = {
  2: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF, 3: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL,
  4: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL, 5: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL,
};

/** What a lamp does when an older sensor triggers it. */
function ownStep(device: Device, unit: Unit): Link {
  const { funcion, step1Level, step1Para1, step1Para2, step1Time } = calledSteps(unit);
  return {
    to: addressees(device, [{ controlId: unit.device.btAddr, index: unit.index, isGroup: false }]),
    action: { func: functions[funcion], onOff: 1, level: step1Level & 0xffff, temperature: step1Para1, deltaUv: 0, hue: step1Para1, saturation: step1Para2 },
    step1Time, secondStep: [10, 32750],
  };
}

/** An older sensor only triggers its targets: one unit, some groups or a scene. What a lamp then does is stored in the lamp. */
function callsOf(device: Device): Link[] {
  const { mode, sceneId } = (device.state.settings.link ?? {}) as { mode?: number; sceneId?: number };
  const { controlType, controlTarget: [count, ...groups], controlTarget: bytes } = controlTarget(device.units[0]);
  const single = controlType === Profile.CLIENT_CONTROL_TARGET_SINGLE && readUnitTarget(bytes);
  const { units } = addressees(device, single
    ? [{ controlId: single.btAddr, index: unitsOfMask(single.unit), isGroup: false }]
    : groups.slice(0, controlType === Profile.CLIENT_CONTROL_TARGET_SINGLE ? 0 : count).map(controlId => ({ controlId, index: 0, isGroup: true })));
  if (mode === LINKED) {
    // Units outside the scene may not have its active hours.
    const members = units.filter(({ state }) => sceneId !== undefined && state.scenes[sceneId]);
    const isHeard = (members.length ? members : units).some(unit => isAllowed(unit, device.addressBytes, device.mesh!.clock));
    return isHeard ? [{ to: { units: [], groups: [] }, action: { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE, sceneId }, step1Time: 0, secondStep: [] }] : [];
  }
  return units.map(unit => ownStep(device, unit));
}

function isNow({ type, ...hours }: Omit<ActiveLimit, 'mac' | 'luxLimit'>, clock: Clock): boolean {
  const timeType = type & 15;
  if (timeType === Profile.MOTION_ACTIVE_LIMIT_TIME_DAY) return clock.isDay;
  if (timeType === Profile.MOTION_ACTIVE_LIMIT_TIME_NIGHT) return !clock.isDay;
  // Limits for the actions of the normal mode always have type "all", but may contain hours.
  const { startHour, startMinute, endHour, endMinute } = hours;
  if (timeType !== Profile.MOTION_ACTIVE_LIMIT_TIME_STATIC && !(startHour || startMinute || endHour || endMinute)) return true;
  return clock.isWithin(hours);
}

/** False if it is too bright or outside the active hours: the movement then changes nothing. `sender` is the sensor's address, or stands for one of its own actions. */
function isAllowed(unit: Unit, sender: number[], clock: Clock): boolean {
  const limits = unit.kept<ActiveLimit[]>('limits', []).filter(({ mac }) => String(mac) === String(sender));
  return limits.every(limit => (!limit.luxLimit || clock.lux <= limit.luxLimit) && isNow(limit, clock));
}

function switchOn(device: Device, { to, action }: Link): void {
  const { func, level, temperature, deltaUv, hue, saturation, onOff, sceneId } = action;
  switch (func) {
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF:
      if (onOff) announceOn('onAutoOnCheckDynamic', device, to);
      return to.units.forEach(unit => tellUnit(unit, 'onoffSet', onOff));
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL: return to.units.forEach(unit => tellUnit(unit, 'levelSet', level));
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL: return to.units.forEach(unit => tellUnit(unit, 'ctlSet', level, temperature, deltaUv));
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL: return to.units.forEach(unit => tellUnit(unit, 'hslSet', level, hue, saturation));
    case Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE: return device.mesh?.perform(['sceneRecall', [255, 255, 255, 255], -1, sceneId]);
    default:
  }
}

function switchOff(device: Device, { to, action: { sceneId } }: Link): void {
  if (sceneId !== undefined && device.mesh) return endScene(device.mesh, sceneId);
  for (const unit of to.units) if (unit.isOn) tellUnit(unit, 'onoffSet', false);
}

/** Lamps that were switched off or dimmed further meanwhile stay as they are. The next time, all go on as bright as before. */
function dimFirst({ to }: Link, level: number): void {
  for (const unit of to.units) {
    const { level: now, restoreLevel } = unit.state;
    if (now <= level) continue;
    tellUnit(unit, 'levelSet', level);
    unit.state.restoreLevel = restoreLevel;
  }
}

/** Slot of a sensor that lights its room or recalls a scene. */
export const roomLink = ({ room, scene: sceneId }: Pick<SimDevice, 'room' | 'scene'>): number[] => customButton.make({
  button: 0,
  mode: Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES | SYNC_CONTROL,
  targets: [{
    type: Profile.CONTROL_MODE_TLV_TYPE_GROUP_AND_DATA,
    value: [room, ...linkAction.make({
      action: sceneId === undefined ? { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF, onOff: 1 } : { func: Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE, sceneId },
      step1Time: SENSOR_LIGHT_S, secondStep: [10, 32750],
    })],
  }],
});

export interface Movement {
  /** To be called when someone moves again: the room doesn't count as empty then. */
  goesOn(): void;
  /** Cancels all that would still follow. */
  forget(): void;
}

/**
 * The movement that lit each lamp last, or for which a sensor started its scene last. Only this one decides when they go off:
 * not an earlier one that another sensor noticed, nor a later one while it was too bright.
 */
const lastMovements = new WeakMap<Unit | Device, Movement>();

/** Someone walks past the sensor. */
export function sense(device: Device): Movement | undefined {
  const { mesh, units: [eye] } = device;
  if (!mesh || !sensing(eye, MOTION).onoff) return undefined;
  const { clock } = mesh;
  const tellMovement = (isThere: boolean) => {
    eye.turn(isThere);
    tellUnit(eye, 'sensorDataGet', MOTION);
  };
  /** In the normal mode, a limit holds the number of its action instead of an address: 1 for movement, 2 for none. */
  const isNormal = (device.state.settings.link as typeof sensorLink.unset | undefined)?.mode === NORMAL_MODE;
  const act = (slot: number) => {
    if (isNormal && !linksOf(device, slot) && isAllowed(eye, [0, 0, 0, 0, 0, 2 - slot], clock)) playKey(device, slot, 'release');
  };

  const { targetLux = 0, timeType = 0, startMinutes = 0, endMinutes = 0 } = (device.state.settings.constantIllumination ?? {}) as Partial<typeof constantIllumination.unset>;
  const keepsLight = targetLux > 0 && isNow({ type: timeType, startHour: 0, startMinute: startMinutes, endHour: 0, endMinute: endMinutes }, clock);

  tellMovement(true);
  act(SOMEBODY);
  if (keepsLight && !isNormal) playKey(device, LAMPS, 'release');
  const goesOn = clock.after(QUIET_S, () => {
    tellMovement(false);
    act(NOBODY);
  });
  const later = [goesOn];
  const movement = { goesOn, forget: () => later.forEach(callOff => callOff()) };
  if (!isAllowed(eye, device.addressBytes, clock)) return movement;
  const links = linksOf(device, 0) ?? callsOf(device);
  const isLast = (one: Unit | Device) => lastMovements.get(one) === movement;
  lastMovements.set(device, movement);
  for (const link of links) {
    const units = link.to.units = link.to.units.filter(unit => isAllowed(unit, device.addressBytes, clock));
    for (const unit of units) lastMovements.set(unit, movement);
    const left = () => ({ ...link, to: { ...link.to, units: units.filter(isLast) } });
    const [dimmedTime = 0, dimmedLevel = 0] = link.secondStep;
    switchOn(device, link);
    // Without a time the lamps stay on.
    if (!link.step1Time) continue;
    if (dimmedTime) later.push(clock.after(link.step1Time, () => dimFirst(left(), dimmedLevel)));
    later.push(clock.after(link.step1Time + dimmedTime, () => {
      if (link.action.sceneId === undefined || isLast(device)) switchOff(device, left());
    }));
  }
  return movement;
}
