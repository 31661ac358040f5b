import { acceptNextReport } from '../devices/unitStates';
import { QxBleApi } from '../QxBleApi';

/** Updates the bridge's cache after a scene, a rhythm or a sensor has changed a unit. */
export function setDevice(
  isHsl: boolean, isCtl: boolean, isLevel: boolean, btAddr: string, unit: number,
  level: number, temperature: number, hue: number, saturation: number, onOff: number, deltaUV = 0,
): void {
  if (isHsl && hue > -1) QxBleApi.setDeviceHsl(btAddr, unit, level, hue, saturation);
  else if (isHsl || isCtl) QxBleApi.setDeviceCtl(btAddr, unit, level, temperature, deltaUV);
  else if (isLevel) QxBleApi.setDeviceLevel(btAddr, unit, level);
  else QxBleApi.setDeviceOnOff(btAddr, unit, onOff);
  acceptNextReport(btAddr, unit);
}
