import { events } from '../../core/events';
import { withProgress } from '../../core/feedback';
import type { DeviceUnit } from '../../core/types/cloud';
import { Steps } from '../data/Steps';
import { leaveScenes, tellSensorSteps } from './loads';
import { saveOutputs } from './saveParts';

interface DriverLoad {
  record: DeviceUnit;
  isHidden: boolean;
}

/**
 * Shows or hides the loads of a driver. A visible load is a light in the driver's room, a hidden one is in no room, scene or sensor.
 * Resolves with true if all were saved. Scenes and sensors are updated afterwards.
 */
export async function saveDriverLoads(btAddr: string, roomId: number, wanted: readonly DriverLoad[]): Promise<boolean> {
  const steps = new Steps();
  const saved = await withProgress(saveOutputs(btAddr, roomId, wanted, steps));
  const loads = wanted.filter(({ record }) => saved.includes(record)).map(({ record, isHidden }) => ({ unit: Number(record.unit), isHidden }));
  if (loads.length && steps.isSameMesh()) {
    events.emit('home_device_unit_group', { action: 'update' });
    void steps.attempt(() => leaveScenes(btAddr, loads, steps));
    void steps.attempt(() => tellSensorSteps(btAddr, loads, steps));
  }
  return loads.length === wanted.length;
}
