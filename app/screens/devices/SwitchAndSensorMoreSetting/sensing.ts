import { SensorModeConst } from '../../../commands/SensorModeConst';
import { SensorUtil } from '../../../commands/SensorUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { MeshUtil } from '../../../home/MeshUtil';
import { askSensing, type Sensing } from '../../../home/sensors/askSensing';
import { keepInDemo, keptInDemo } from '../../../mesh/control/ask';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import type { Access } from '../../LiveSettings';

const IN_DEMO = 'sensing';
const { SENSOR_PROPERTY_MOTION: MOTION, SENSOR_PROPERTY_LUMINANCE: LUMINANCE, UNIT0 } = AppGlobals;

interface Sensor {
  btAddr: string;
  pid: number;
  cid: number;
  mode?: number;
}

/** Whether a sensor acts on what it measures. In normal mode this is its unit's state, otherwise a setting of the measured property. */
export function sensing({ btAddr, pid, cid, mode }: Sensor): Access<Sensing> {
  const hasLoad = DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid);
  const isNormal = mode === SensorModeConst.SENSOR_MODE_NORMAL;
  const property = mode === SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION ? LUMINANCE : MOTION;
  return {
    async read() {
      if (isDemo()) return keptInDemo<Sensing>(btAddr, IN_DEMO) ?? { isOn: true };
      if (!isNormal) return askSensing(btAddr, property);
      const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
      return unit && { isOn: !!(hasLoad ? unit.motionOnOff : unit.onOff) };
    },
    async write({ isOn }) {
      if (isDemo()) {
        keepInDemo(btAddr, IN_DEMO, { isOn });
        return true;
      }
      MeshUtil.ambrelSensorOnOff(btAddr, hasLoad ? 1 : UNIT0, isOn);
      for (const measured of [LUMINANCE, MOTION]) SensorUtil.sensorMotionSettingOnOff(btAddr, UNIT0, measured, !isOn);
      return !!(await askSensing(btAddr, property, now => now === isOn));
    },
  };
}
