import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { BleUtil } from '../mesh/BleUtil';
import { areGiven, isAddressText, reversedAddress } from '../mesh/control/addressing';
import { sendLevel } from '../mesh/control/control';
import { sendSetting } from '../mesh/control/sendSetting';
import { korrantLux } from '../mesh/frames/partnerDevices';
import { QxBleApi } from '../mesh/QxBleApi';

/** A desk lamp that senses light and motion by itself. */

const TRANSITION_MS = 100;
/** Time for which the lamp stays at half its level before the last step. */
const SECOND_STEP_SECONDS = 10;

const levelOf = (percent: number): number => BleUtil.percent2Level(Math.trunc(percent));

export const RuverizUtil = {
  /** The answer is the app event `ruveriz_korrant_lux`. */
  getKorrantLux(btAddr: string): void {
    sendSetting(btAddr, korrantLux.get());
  },

  setKorrantLux(btAddr: string): void {
    log('RuverizUtilsetKorrantLux:', btAddr);
    sendSetting(btAddr, korrantLux.set({}));
  },

  /** Times in seconds; levels and `step1Para`, the colour temperature, in percent. */
  sensorSetTimeAndLevelByKorrant(
    btAddr: string, unitIndex: number, motionOn: boolean, step1Time: number, step1Function: number, step1Level: number, step1Para: number,
    finalLevel: number, offDuration: number,
  ): void {
    log('RuverizUtilsensorSetTimeAndLevelByKorrant:', btAddr, unitIndex, motionOn, step1Time, step1Function, step1Level, step1Para, finalLevel, offDuration);
    QxBleApi.sensorMotionStepSettingSet(
      reversedAddress(btAddr), Math.trunc(unitIndex), motionOn ? 1 : 0,
      Math.trunc(step1Time), step1Function, levelOf(step1Level), levelOf(step1Para), 0,
      SECOND_STEP_SECONDS, levelOf(step1Level / 2), levelOf(finalLevel), Math.trunc(offDuration), AppGlobals.ACK_TYPE_NONE,
    );
  },

  setKorrantlevel(btAddr: string, unitIndex: number, percent: number): void {
    log('RuverizUtilsetKorrantlevel:', btAddr, unitIndex, percent);
    if (!isAddressText(btAddr) || !areGiven(unitIndex, percent)) return;
    AppGlobals.SLIDER_IS_MOVE = false;
    sendLevel(btAddr, unitIndex, percent, { ack: AppGlobals.ACK_TYPE_ALL, transition: TRANSITION_MS, isReleased: true });
  },

  /** `property`: `SENSOR_PROPERTY_MOTION` or `SENSOR_PROPERTY_LUMINANCE`. The lamp confirms with the bridge's `onSensorSettingChanged`. */
  sensorSettingOnOffByKorrant(btAddr: string, unitIndex: number, onOff: boolean, property: number): void {
    log('RuverizUtilsensorSettingOnOffByKorrant:', btAddr, unitIndex, onOff, property);
    QxBleApi.sensorSettingOnoffSet(reversedAddress(btAddr), unitIndex, property, onOff ? 1 : 0, AppGlobals.ACK_TYPE_NONE);
  },

  sensorGetOnOffByKorrant(btAddr: string, unitIndex: number, property: number): void {
    QxBleApi.sensorSettingGet(reversedAddress(btAddr), unitIndex, property);
  },
};
