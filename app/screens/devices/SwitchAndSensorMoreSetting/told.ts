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
import { type Access, keptBy, toldBy } from '../../LiveSettings';
import { sensing } from './sensing';

interface Device {
  btAddr: string;
  pid: number;
  cid: number;
  mode?: number;
}

/** All values that one of the products reports. The table of rows says which product has which. */
export function toldValues(device: Device) {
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
    vibration: keptBy(btAddr, panelVibration),
    backlightSensing: keptBy(btAddr, panelMotionDuration),
    indicator: keptBy(btAddr, indicatorLed),
    sensing: sensing(device),
    recognition,
    slats: defaultAngle(device),
    slatCalibration: toldBy(() => ask(btAddr, slatCalibration)),
    frequency: toldBy(() => ask(btAddr, lightFrequency)),
    zones: toldBy(() => ask(btAddr, zoneColours)),
    keyColour: toldBy(() => ask(btAddr, keyColour)),
    controller: toldBy(async () => {
      const told = await ask(btAddr, controllerVersion);
      return told && { version: BleUtil.convertByteArrayToUtf8(told.text) };
    }),
    battery: toldBy(() => firstAnswer<{ batteryPercent: number }>(
      hear => QxBleApi.on('onBatteryStatus', reply => hear(mayBeFrom(reply, btAddr) ? { batteryPercent: reply.batteryPercent } : undefined)),
      () => SwitchUtil.getBattery(btAddr),
    )),
    running: toldBy(() => vendorAnswerOf(
      btAddr, operatingStatus.operation, () => LowPowerUtil.getLowPowerOperatingStatus(btAddr), data => operatingStatus.read(data)?.value,
    )),
  };
}

type Told = ReturnType<typeof toldValues>;
export type ToldValues = { [Name in keyof Told]: Told[Name] extends Access<infer Value> ? Value : never };
