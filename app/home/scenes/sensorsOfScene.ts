import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { stillHere } from '../../core/conditions';
import type { DeviceSensor, SceneItem } from '../../core/types/cloud';
import { inPace, memberOf, setSteps } from '../sensors/lampSteps';
import { setLimit } from '../sensors/limits';
import { firstActions } from '../sensors/olderSensor';

/** What the scene's members keep of a motion sensor that recalls it. */
function stepsFor({ bdAddr: btAddr, unit: unitIndex, sensorMode, step1Time: offTime, offDuration: interval, ...limit }: DeviceSensor, items: readonly SceneItem[]): (() => void)[] {
  const mode = sensorMode === SensorModeConst.SENSOR_MODE_EXIT_SERVER ? SensorModeConst.SENSOR_MODE_EXIT : SensorModeConst.SENSOR_MODE_NO_ONE;
  const sensor = { btAddr, unitIndex };
  return [
    () => setLimit(sensor, limit),
    ...items.map(memberOf).map(member => () => {
      setLimit(sensor, limit, member);
      setSteps(member, mode, { offTime, interval });
    }),
  ];
}

/** Members that have just joined a scene learn how the motion sensors that recall it work. */
export async function tellSensorSettings(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const isHere = stillHere();
  const { error, sensors = [] } = await DeviceSensorService.getSensorList();
  if (error) return;
  const actions = firstActions(sensors.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId));
  await inPace(actions.flatMap(action => stepsFor(action, items)), isHere);
}
