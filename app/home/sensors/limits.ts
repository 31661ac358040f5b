import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { sensorMotionActiveLimitAdd, sensorMotionActiveLimitDel, sensorMotionActiveLimitGroupAdd, sensorMotionActiveLimitGroupDel } from '../../mesh/control/sensors';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';

/** In which hours and up to which brightness a sensor acts. It keeps that itself; older lamps, and those of older sensors, keep it too. */

export const TimeType = { ALL_DAY: 0, HOURS: 1, DAY: 2, NIGHT: 3 } as const;

/** Then lamps and sensor have to know when the sun rises. */
export const goesByTheSun = ({ timeType }: { timeType: number }): boolean => timeType === TimeType.DAY || timeType === TimeType.NIGHT;

/** The hours count for `TimeType.HOURS`. */
export interface EffectivePeriod {
  timeType: number;
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
}

export const ALWAYS: EffectivePeriod = { timeType: TimeType.ALL_DAY, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 };

export interface Limit extends EffectivePeriod {
  /** Lux; 0 for none. */
  luxLimit: number;
}

export interface SensorUnit {
  btAddr: string;
  /** As the mesh counts it. */
  unitIndex: number;
  /** It takes one target after the other, and no hours of its own. */
  isOlder?: boolean;
}

type Target = Pick<ButtonDeviceTarget, 'controlId' | 'index' | 'isGroup'>;

/** Of a scene, whichever lamps it has. */
export const everyLamp: Target = { controlId: 0, index: 0, isGroup: true };
const itself = ({ btAddr, unitIndex }: SensorUnit): Target => ({ controlId: btAddr, index: unitIndex, isGroup: false });

const OWN_LIMITS = 1;

function keepsLimits({ btAddr, isOlder }: SensorUnit, { controlId, isGroup }: Target): boolean {
  if (isOlder || controlId === btAddr || ProfileVerUtil.getProfileVer(btAddr) < OWN_LIMITS) return true;
  return (isGroup ? ProfileVerUtil.getGroupMinProfileVer(controlId) : ProfileVerUtil.getProfileVer(String(controlId))) < OWN_LIMITS;
}

const idOf = ({ unitIndex }: SensorUnit, timeType: number): number => 16 * unitIndex + timeType;

/**
 * A limit is known by its kind of time: whichever was in force goes. Newer lamps may have one, too: of a sensor that slept
 * nobody knew the version, or its firmware was older.
 */
export function dropLimit(sensor: SensorUnit, target: Target = itself(sensor)): void {
  const { controlId, index, isGroup } = target;
  for (const timeType of Object.values(TimeType)) {
    if (isGroup) sensorMotionActiveLimitGroupDel(controlId, sensor.btAddr, idOf(sensor, timeType));
    else sensorMotionActiveLimitDel(String(controlId), index, sensor.btAddr, idOf(sensor, timeType));
  }
}

/** In place of the one before. Without a target it is the sensor's own. */
export function setLimit(sensor: SensorUnit, limit: Limit, target: Target = itself(sensor)): void {
  dropLimit(sensor, target);
  if (keepsLimits(sensor, target)) addLimit(sensor, limit, target);
}

/** Where there is none yet. */
export function addLimit(sensor: SensorUnit, { timeType, luxLimit, ...hours }: Limit, target: Target = itself(sensor)): void {
  const { startHour, startMinute, endHour, endMinute } = timeType === TimeType.HOURS ? hours : ALWAYS;
  const limit = [idOf(sensor, timeType), luxLimit, sensor.btAddr, startHour, startMinute, endHour, endMinute] as const;
  if (target.isGroup) sensorMotionActiveLimitGroupAdd(target.controlId, ...limit);
  else sensorMotionActiveLimitAdd(String(target.controlId), target.index, ...limit);
}
