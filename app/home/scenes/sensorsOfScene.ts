import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { stillHere } from '../../core/conditions';
import type { DeviceSensor, SceneItem } from '../../core/types/cloud';
import { sensorOf } from '../sensors/actionRecords';
import { inPace, memberOf } from '../sensors/lampSteps';
import { teachWork } from '../sensors/lampWork';
import { setLimit } from '../sensors/limits';
import { firstActions, renewCalls, setsTimes } from '../sensors/calls';

/** The sensor's own settings first, then those of the scene's members. */
const stepsFor = (action: DeviceSensor, items: readonly SceneItem[]): (() => void)[] => [
  () => setLimit(sensorOf(action), action),
  ...items.map(memberOf).map(member => () => teachWork(action, member)),
];

/** Tells units that were just added to a scene how the motion sensors that recall it work. */
export async function tellSensorSettings(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const isHere = stillHere();
  const { error, sensors = [] } = await DeviceSensorService.getSensorList();
  if (error) return;
  const actions = firstActions(sensors.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId));
  await inPace(actions.flatMap(action => stepsFor(action, items)), isHere);
  const newer = actions.findLast(setsTimes);
  if (newer) await renewCalls(items.map(memberOf), newer.offDuration, isHere);
}
