import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { awaited } from '../../core/feedback';
import { oneByOne } from '../../core/oneByOne';
import { sensorSetSensitivity } from '../../mesh/control/sensors';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { updateDeviceName } from '../configuration/configurationDevices';
import { saveUnitGroups } from '../configuration/saveUnitGroups';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { Steps } from '../data/Steps';
import { recordedIndex } from './actionRecords';

/** What a person has made of a sensor. What is missing stays as it is. */
interface SensorChanges {
  btAddr: string;
  /** As the mesh counts it. */
  unitIndex: number;
  pid: number;
  cid: number;
  name?: string;
  /** By its sensor face; 0 for none. */
  roomId?: number;
  /** Raw. */
  sensitivity?: number;
}

const { isPowerSensor, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

const inTurn = oneByOne();

/** Goes on after the page has closed, and the person hears of a failure. */
export function saveSensor(changes: SensorChanges): Promise<void> {
  const { btAddr, unitIndex, pid, cid, name, roomId, sensitivity } = changes;
  const steps = new Steps();
  const unit = recordedIndex(changes);
  // A battery sensor sleeps, and of a panel's sensor the panel has name and groups.
  const isOwnUnit = !isPowerSensor(pid, cid) && !isSwitchSensorChangePid(pid, cid);
  if (sensitivity !== undefined) sensorSetSensitivity(btAddr, unitIndex, pid, sensitivity, cid);
  if (name && isOwnUnit) updateDeviceName(btAddr, name);
  // A slow answer to one of them keeps the other from nobody.
  return awaited(inTurn(async () => {
    await Promise.all([
      (name !== undefined || sensitivity !== undefined) && steps.attempt(() => saveRecord(changes, unit, steps)),
      roomId !== undefined && steps.attempt(() => {
        const group = [AppGlobals.CURTAIN_GROUP_NUM, ...(roomId ? [roomId] : [])];
        return saveUnitGroups({ btAddr, unit, meshUnit: isOwnUnit ? unitIndex : undefined }, group, steps);
      }),
    ]);
    steps.tellSuccess();
  }));
}

async function saveRecord({ btAddr, name, sensitivity }: SensorChanges, unit: number, steps: Steps): Promise<void> {
  // The server replaces the attributes whole.
  const { attr } = sensitivity === undefined ? {} : await steps.needed(DeviceUnitService.getDeviceUnit(btAddr, unit));
  await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, unit, {
    ...(name !== undefined && { name }),
    ...(sensitivity !== undefined && { attr: { ...attr, sensor: { ...attr?.sensor, sensitivity } } }),
  }));
  if (name === undefined) return;
  SaveLocalUtil.saveDeviceName(btAddr, unit, name);
  events.emit('home_device_unit_group', { action: 'update' });
}
