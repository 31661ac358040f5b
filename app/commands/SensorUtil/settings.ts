import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { reversedAddress } from '../../mesh/control/addressing';
import { sendSetting } from '../../mesh/control/sendSetting';
import { ambrel24GSensor, identify, sensorRecord, septumSensor } from '../../mesh/frames/sensors';
import { QxBleApi } from '../../mesh/QxBleApi';

/** Settings of the sensors themselves. Answers come as app events. */

/** `property`: `SENSOR_PROPERTY_MOTION` or `SENSOR_PROPERTY_LUMINANCE`. */
export function sensorMotionSettingOnOff(btAddr: string, unitIndex: number, property: number, off: boolean): void {
  log('SensorUtilsensorMotionSettingOnOff:', btAddr, unitIndex, property, off);
  QxBleApi.sensorSettingOnoffSet(reversedAddress(btAddr), unitIndex, property, off ? 0 : 1, AppGlobals.ACK_TYPE_NONE);
}

/** Editors multiply by 10 or 100, which can result in a value just below the whole number. */
const whole = (value: number): number => Math.trunc(value + 1e-6);

/** The request contains `value` only if it is 0. */
const getFrame = (get: number[], value: number): number[] => (value === 0 ? [...get, 0] : get);

export function getSeptumSensor(btAddr: string, value: number): void {
  sendSetting(reversedAddress(btAddr), getFrame(septumSensor.get(), value));
}

/** Distances in centimetres, the filter time in tenths of a second, the departure delay in seconds. */
export function setSeptumSensor(
  btAddr: string, sensitivity: number, detectionRange: number, shieldingDistance: number, filterTime: number, departureDelaySetting: number,
  admissionSensitivity: number, entryDistanceIndentation: number,
): void {
  const frame = septumSensor.set({
    sensitivity: whole(sensitivity),
    detectionRange: whole(detectionRange),
    shieldingDistance: whole(shieldingDistance),
    filterTime: whole(filterTime),
    departureDelaySetting: whole(departureDelaySetting),
    admissionSensitivity: whole(admissionSensitivity),
    entryDistanceIndentation: whole(entryDistanceIndentation),
  });
  log('SensorUtilsetSeptumSensor:', btAddr, frame);
  sendSetting(reversedAddress(btAddr), frame);
}

export function getAmbrel24GSensor(btAddr: string, value: number): void {
  sendSetting(reversedAddress(btAddr), getFrame(ambrel24GSensor.get(), value));
}

/** The range in percent, the delay in seconds; the last three are 1 or 0. */
export function setAmbrel24GSensor(
  btAddr: string, detectionRange: number, delayTime: number, presence: number, motion: number, senseHighLow: number,
): void {
  const frame = ambrel24GSensor.set({ detectionRange: whole(detectionRange), delayTime: whole(delayTime), presence, motion, senseHighLow });
  log('SensorUtilsetAmbrel24GSensor:', btAddr, frame);
  sendSetting(reversedAddress(btAddr), frame);
}

export function getSensorRecord(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), sensorRecord.get());
}

/** The device shows where it is. */
export function identifyDevice(btAddr: string): void {
  sendSetting(btAddr, identify());
}
