import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import { firstAnswer } from '../../mesh/control/ask';
import { getSensitivity, sensorSetSensitivity } from '../../mesh/control/sensors';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { updateDeviceName } from '../configuration/configurationDevices';
import { saveUnitGroups } from '../configuration/saveUnitGroups';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { Steps } from '../data/Steps';
import { recordedIndex } from './actionRecords';

/** The user's changes to a sensor. Missing fields stay unchanged. */
interface SensorChanges {
  btAddr: string;
  /** Index on the mesh. */
  unitIndex: number;
  pid: number;
  cid: number;
  name?: string;
  /** Id of the room's sensor face; 0 for none. */
  roomId?: number;
  /** Raw. */
  sensitivity?: number;
}

const { isPowerSensor, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

const enqueue = createQueue();

/** Continues after the page has closed. The user is told of errors. */
export function saveSensor(changes: SensorChanges): Promise<void> {
  const { btAddr, unitIndex, pid, cid, name, roomId, sensitivity } = changes;
  const steps = new Steps();
  const unit = recordedIndex(changes);
  // Battery sensors sleep, and the name and groups of a panel's sensor are those of the panel.
  const isOwnUnit = !isPowerSensor(pid, cid) && !isSwitchSensorChangePid(pid, cid);
  const answer = sensitivity !== undefined && setSensitivity(changes, sensitivity);
  if (name && isOwnUnit) updateDeviceName(btAddr, name);
  const saveRecord = async () => {
    if (name !== undefined) await steps.attempt(() => saveName(btAddr, unit, name, steps));
    if (sensitivity !== undefined) await steps.attempt(async () => {
      await steps.accepted(answer);
      await saveSensitivity(btAddr, unit, sensitivity, steps);
    });
  };
  // In parallel, so that a slow response to one doesn't delay the other.
  return withProgress(enqueue(async () => {
    await Promise.all([
      saveRecord(),
      roomId !== undefined && steps.attempt(() => {
        const group = [AppGlobals.CURTAIN_GROUP_NUM, ...(roomId ? [roomId] : [])];
        return saveUnitGroups({ btAddr, unit, meshUnit: isOwnUnit ? unitIndex : undefined }, group, steps);
      }),
    ]);
    steps.tellSuccess();
  }));
}

/**
 * Resolves with whether the sensor answers. The report has no sender, so the first one counts. Its value isn't compared, as
 * sensors may report any other value for a high sensitivity.
 */
const setSensitivity = async ({ btAddr, unitIndex, pid, cid }: SensorChanges, sensitivity: number): Promise<boolean> => await firstAnswer<true>(
  hear => QxBleApi.on('onSensorSettingChanged', ({ sensorProperty }) => hear(sensorProperty === AppGlobals.SENSOR_PROPERTY_MOTION || undefined)),
  () => {
    sensorSetSensitivity(btAddr, unitIndex, pid, sensitivity, cid);
    getSensitivity(btAddr, unitIndex);
  },
) ?? false;

async function saveName(btAddr: string, unit: number, name: string, steps: Steps): Promise<void> {
  await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, unit, { name }));
  SaveLocalUtil.saveDeviceName(btAddr, unit, name);
  events.emit('home_device_unit_group', { action: 'update' });
}

async function saveSensitivity(btAddr: string, unit: number, sensitivity: number, steps: Steps): Promise<void> {
  // The server replaces all attributes at once.
  const { attr } = await steps.needed(DeviceUnitService.getDeviceUnit(btAddr, unit));
  await steps.needed(DeviceUnitService.updateDeviceUnit(btAddr, unit, { attr: { ...attr, sensor: { ...attr?.sensor, sensitivity } } }));
}
