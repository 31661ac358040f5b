import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { sensorMotionActiveLimitAdd, sensorMotionActiveLimitDel, sensorMotionActiveLimitGroupAdd, sensorMotionActiveLimitGroupDel } from '../../mesh/control/sensors';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';
import { wholeUnit } from '../../mesh/devices/wholeUnit';

/**
 * The hours in which a sensor acts, and up to which brightness. The sensor stores this itself; older lamps, and lamps of older
 * sensors, store it as well.
 */

export const TimeType = { ALL_DAY: 0, HOURS: 1, DAY: 2, NIGHT: 3 } as const;

/** True if lamps and sensor have to know the times of sunrise and sunset. */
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
  /** Index on the mesh. */
  unitIndex: number;
  /** True if the sensor only accepts one target after the other, and stores no hours of its own. */
  isOlder?: boolean;
}

type Target = Pick<ButtonDeviceTarget, 'controlId' | 'index' | 'isGroup'>;

/** Target that stands for the lamps of any scene. */
export const everyLamp: Target = { controlId: 0, index: 0, isGroup: true };
const itself = ({ btAddr, unitIndex }: SensorUnit): Target => ({ controlId: btAddr, index: unitIndex, isGroup: false });

const OWN_LIMITS = 1;

function keepsLimits({ btAddr, isOlder }: SensorUnit, { controlId, isGroup }: Target): boolean {
  if (isOlder || controlId === btAddr || ProfileVerUtil.getProfileVer(btAddr) < OWN_LIMITS) return true;
  return (isGroup ? ProfileVerUtil.getGroupMinProfileVer(controlId) : ProfileVerUtil.getProfileVer(String(controlId))) < OWN_LIMITS;
}

const idOf = ({ unitIndex }: SensorUnit, timeType: number): number => 16 * unitIndex + timeType;

/**
 * Deletes the limits for all kinds of time, as any of them may be set. Newer lamps may have one, too: the version of a sleeping
 * sensor was unknown, or its firmware was older.
 */
export function dropLimit(sensor: SensorUnit, target: Target = itself(sensor)): void {
  const { controlId, isGroup } = target;
  for (const timeType of Object.values(TimeType)) {
    if (isGroup) sensorMotionActiveLimitGroupDel(controlId, sensor.btAddr, idOf(sensor, timeType));
    else sensorMotionActiveLimitDel(String(controlId), wholeUnit(target), sensor.btAddr, idOf(sensor, timeType));
  }
}

/** Replaces the previous limit. Without a target, sets the sensor's own. */
export function setLimit(sensor: SensorUnit, limit: Limit, target: Target = itself(sensor)): void {
  dropLimit(sensor, target);
  if (keepsLimits(sensor, target)) addLimit(sensor, limit, target);
}

/** For use where there is no limit yet. */
export function addLimit(sensor: SensorUnit, { timeType, luxLimit, ...hours }: Limit, target: Target = itself(sensor)): void {
  const { startHour, startMinute, endHour, endMinute } = timeType === TimeType.HOURS ? hours : ALWAYS;
  const limit = [idOf(sensor, timeType), luxLimit, sensor.btAddr, startHour, startMinute, endHour, endMinute] as const;
  if (target.isGroup) sensorMotionActiveLimitGroupAdd(target.controlId, ...limit);
  else sensorMotionActiveLimitAdd(String(target.controlId), wholeUnit(target), ...limit);
}
