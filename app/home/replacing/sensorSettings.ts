import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceSensor } from '../../core/types/cloud';
import {
  sensorControlSet, sensorMotionActiveLimitAdd, sensorMotionActiveLimitGroupTime, sensorMotionActiveLimitTime, sensorSetGroupTimeAndLevel, sensorSetSensitivity,
  sensorSetTimeAndLevel,
} from '../../mesh/control/sensors';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { makeGroupsTarget, makeUnitTarget } from '../../mesh/frames/buttonTable';
import type { Setting } from './oldSettings';

/** A panel counts its sensors behind its loads, and the mesh counts them alone. */
const FIRST_SENSOR = 2;
const OWN_HOURS = 1;

/** What a target does when the sensor calls it. */
function callTarget({ destType, destGroup = 0, destBdAddr = '', destUnit = 0, function: func, step1Time, step1Level, step1Para1, step1Para2, offDuration }: DeviceSensor): void {
  const step = [step1Time, func, step1Level, step1Para1, step1Para2, offDuration] as const;
  if (destType === 'group') {
    sensorSetGroupTimeAndLevel(destGroup, ...step);
    sensorMotionActiveLimitGroupTime(destGroup, ...sunTimesOfYear());
  } else {
    sensorSetTimeAndLevel(destBdAddr, destUnit, ...step);
    sensorMotionActiveLimitTime(destBdAddr, destUnit, ...sunTimesOfYear());
  }
}

/** The sensor that is built into a panel. */
export const builtInSensor: Setting = ({ btAddr, unit, record, pid, cid }, { actions }) => {
  const place = unit - FIRST_SENSOR;
  const sensitivity = record.attr?.sensor?.sensitivity;
  const own = actions.filter(action => action.bdAddr === btAddr && Number(action.unit) === unit && action.destType !== 'scene');
  const groups = own.filter(({ destType }) => destType === 'group');
  const [first] = groups.length ? groups : own;
  const target = groups.length ? makeGroupsTarget(groups.map(({ destGroup = 0 }) => destGroup)) : first && makeUnitTarget(first.destBdAddr!, first.destUnit ?? 0);
  const { CLIENT_CONTROL_TARGET_MULTI, CLIENT_CONTROL_TARGET_SINGLE } = AppGlobals;
  const limit = () => {
    const { timeType, luxLimit, startHour, startMinute, endHour, endMinute } = first;
    const hours = timeType === OWN_HOURS ? [startHour, startMinute, endHour, endMinute] as const : [0, 0, 0, 0] as const;
    sensorMotionActiveLimitAdd(btAddr, place, (place << 4) | timeType, luxLimit, btAddr, ...hours);
  };
  return [
    ...own.map(action => () => callTarget(action)),
    ...(sensitivity ? [() => sensorSetSensitivity(btAddr, place, pid, sensitivity, cid)] : []),
    ...(target ? [() => sensorControlSet(btAddr, place, pid, target, groups.length ? CLIENT_CONTROL_TARGET_MULTI : CLIENT_CONTROL_TARGET_SINGLE, cid), limit] : []),
  ];
};
