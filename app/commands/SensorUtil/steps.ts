import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { areGiven, reversedAddress, whole } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';

/** How long and how bright lamps are on, and when the sensor may switch them. */

/** After the first step the lamps stay at half for ten seconds. */
export const SECOND_STEP = { time: 10, level: 32750 };
const FINAL_LEVEL = 0;

export function sensorSetTimeAndLevel(
  btAddr: string, unitIndex: number, mode: number, step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number,
  offDuration: number,
): void {
  log('SensorUtilsensorSetTimeAndLevel:', btAddr, unitIndex, mode, step1Time, func, step1Level, step1Para1, step1Para2, offDuration);
  QxBleApi.sensorMotionStepSettingSet(
    reversedAddress(btAddr), unitIndex, mode, whole(step1Time), whole(func), whole(step1Level), whole(step1Para1), whole(step1Para2),
    SECOND_STEP.time, SECOND_STEP.level, FINAL_LEVEL, whole(offDuration), AppGlobals.ACK_TYPE_REMOTE,
  );
}

/** For firmware that takes function and level with the link. */
export function sensorSetTimeAndLevelNew(
  btAddr: string, unitIndex: number, mode: number, step1Time: number, step1Para2: number, offDuration: number,
): void {
  log('SensorUtilsensorSetTimeAndLevelNew:', btAddr, unitIndex, mode, step1Time, step1Para2, offDuration);
  QxBleApi.sensorMotionStepSettingSet(
    reversedAddress(btAddr), unitIndex, mode, whole(step1Time), 0, 0, 0, whole(step1Para2),
    SECOND_STEP.time, SECOND_STEP.level, FINAL_LEVEL, whole(offDuration), AppGlobals.ACK_TYPE_NONE,
  );
}

export function sensorSetGroupTimeAndLevelNew(
  groupId: number | string, mode: number, step1Time: number, step1Para2: number, offDuration: number,
): void {
  log('SensorUtilsensorSetGroupTimeAndLevelNew:', groupId, mode, step1Time, step1Para2, offDuration);
  if (!areGiven(groupId)) return;
  QxBleApi.sensorMotionStepSettingSetGroup(
    whole(groupId), mode, whole(step1Time), 0, 0, 0, whole(step1Para2),
    SECOND_STEP.time, SECOND_STEP.level, FINAL_LEVEL, whole(offDuration), AppGlobals.ACK_TYPE_NONE,
  );
}

/** In the normal mode `sensorMac` is no address: its last byte selects the action for presence (1) or absence (2). */
export function sensorMotionActiveLimitAddNormal(
  btAddr: string, unitIndex: number, type: number, luxLimit: number, sensorMac: number[],
  startHour: number, startMinute: number, endHour: number, endMinute: number,
): void {
  log('SensorUtilsensorMotionActiveLimitAddNormal:', btAddr, unitIndex, type, luxLimit, sensorMac, startHour, startMinute, endHour, endMinute);
  if (!areGiven(sensorMac)) return;
  QxBleApi.sensorMotionActiveLimitAdd(
    reversedAddress(btAddr), unitIndex, whole(type), whole(luxLimit), sensorMac,
    whole(startHour), whole(startMinute), whole(endHour), whole(endMinute), AppGlobals.ACK_TYPE_NONE,
  );
}
