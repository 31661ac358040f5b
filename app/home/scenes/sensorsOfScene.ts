import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { sameMeshCheck } from '../../core/conditions';
import type { DeviceSensor, SceneItem } from '../../core/types/cloud';
import { sensorOf } from '../sensors/actionRecords';
import { memberOf, runWithPauses } from '../sensors/lampSteps';
import { sendRecordedSettings } from '../sensors/sensorSettings';
import { setLimit } from '../sensors/limits';
import { firstActions, restoreTriggers, setsTimes } from '../sensors/triggers';

/** The sensor's own settings first, then those of the scene's members. */
const stepsFor = (action: DeviceSensor, items: readonly SceneItem[]): (() => void)[] => [
  () => setLimit(sensorOf(action), action),
  ...items.map(memberOf).map(member => () => sendRecordedSettings(action, member)),
];

/** Tells units that were just added to a scene how the motion sensors that recall it work. */
export async function tellSensorSettings(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const { error, sensors = [] } = await DeviceSensorService.getSensorList();
  if (error) return;
  const actions = firstActions(sensors.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId));
  await runWithPauses(actions.flatMap(action => stepsFor(action, items)), isSameMesh);
  const newer = actions.findLast(setsTimes);
  if (newer) await restoreTriggers(items.map(memberOf), newer.offDuration, isSameMesh);
}
