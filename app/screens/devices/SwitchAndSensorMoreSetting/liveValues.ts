import { SwitchUtil } from '../../../commands/SwitchUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { LowPowerUtil } from '../../../home/configuration/LowPowerUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import type { Sensing } from '../../../home/sensors/askSensing';
import { BleUtil } from '../../../mesh/BleUtil';
import { ask, firstAnswer, vendorAnswerOf } from '../../../mesh/control/ask';
import { mayBeFrom } from '../../../mesh/control/sender';
import { unitsNow } from '../../../mesh/devices/units';
import { slatCalibration } from '../../../mesh/frames/curtains';
import { lightFrequency } from '../../../mesh/frames/lamps';
import { operatingStatus } from '../../../mesh/frames/lowPower';
import { controllerVersion, keyColour, panelMotionDuration, panelVibration, zoneColours } from '../../../mesh/frames/panels';
import { indicatorLed } from '../../../mesh/frames/sensors';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { defaultAngle } from '../../curtains/defaultAngle';
import { type Access, readOnlySetting, writableSetting } from '../../LiveSettings';
import { sensing } from './sensing';

interface Device {
  btAddr: string;
  pid: number;
  cid: number;
  mode?: number;
}

/** All values that one of the products reports. The table of rows says which product has which. */
export function liveValues(device: Device) {
  const { btAddr } = device;
  const recognition: Access<Sensing> = {
    async read() {
      const unit = unitsNow().device(btAddr);
      return unit && { isOn: !!unit.onOff };
    },
    async write({ isOn }) {
      MeshUtil.ambrelSensorOnOff(btAddr, AppGlobals.UNIT0, isOn);
      return true;
    },
  };
  return {
    vibration: writableSetting(btAddr, panelVibration),
    backlightSensing: writableSetting(btAddr, panelMotionDuration),
    indicator: writableSetting(btAddr, indicatorLed),
    sensing: sensing(device),
    recognition,
    slats: defaultAngle(device),
    slatCalibration: readOnlySetting(() => ask(btAddr, slatCalibration)),
    frequency: readOnlySetting(() => ask(btAddr, lightFrequency)),
    zones: readOnlySetting(() => ask(btAddr, zoneColours)),
    keyColour: readOnlySetting(() => ask(btAddr, keyColour)),
    controller: readOnlySetting(async () => {
      const reported = await ask(btAddr, controllerVersion);
      return reported && { version: BleUtil.convertByteArrayToUtf8(reported.text) };
    }),
    battery: readOnlySetting(() => firstAnswer<{ batteryPercent: number }>(
      hear => QxBleApi.on('onBatteryStatus', reply => hear(mayBeFrom(reply, btAddr) ? { batteryPercent: reply.batteryPercent } : undefined)),
      () => SwitchUtil.getBattery(btAddr),
    )),
    running: readOnlySetting(() => vendorAnswerOf(
      btAddr, operatingStatus.operation, () => LowPowerUtil.getLowPowerOperatingStatus(btAddr), data => operatingStatus.read(data)?.value,
    )),
  };
}

type Told = ReturnType<typeof liveValues>;
export type LiveValues = { [Name in keyof Told]: Told[Name] extends Access<infer Value> ? Value : never };
