import type { RouteName } from '../../core/routes';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { unitsNow } from '../../mesh/devices/units';

interface Sensor {
  controlId: string;
  index: number;
  pid: number;
  cid: number;
}

/** The page of a sensor. If the mesh has not reported it, it counts as a newer one, unless it runs on a battery. */
export function sensorRoute({ controlId, index, pid, cid }: Sensor): RouteName {
  const unit = unitsNow().unit(controlId, index);
  const isNew = unit ? unit.deviceFunction.includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES) : !DeviceFunctionByPidCidUtil.isPower(pid, cid);
  return isNew ? 'EditSensorNew' : 'EditSensor';
}
