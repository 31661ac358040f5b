import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorSetGroupTimeAndLevelNew, sensorSetTimeAndLevelNew } from '../../commands/SensorUtil/steps';
import { stillHere } from '../../core/conditions';
import { unitKey } from '../../core/homeDocuments';
import type { DeviceSensor, SceneItem } from '../../core/types/cloud';
import { sensorMotionActiveLimitAdd, sensorMotionActiveLimitGroupAdd } from '../../mesh/control/sensors';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';

const PAUSE_MS = 30;
/** From this profile on sensor and lamps keep the hours among themselves. */
const NEW_PROFILE = 1;
const BY_HOURS = 1;

/** What the scene's members keep of a motion sensor that recalls it. */
function stepsFor({ bdAddr, unit, sensorMode, step1Time, step1Para1, offDuration, timeType, ...window }: DeviceSensor, items: readonly SceneItem[]): (() => void)[] {
  const mode = sensorMode === SensorModeConst.SENSOR_MODE_EXIT_SERVER ? SensorModeConst.SENSOR_MODE_EXIT : SensorModeConst.SENSOR_MODE_NO_ONE;
  const { startHour, startMinute, endHour, endMinute } = timeType === BY_HOURS ? window : { startHour: 0, startMinute: 0, endHour: 0, endMinute: 0 };
  const limit = [16 * unit + timeType, 0, bdAddr, startHour, startMinute, endHour, endMinute] as const;
  const isNew = ProfileVerUtil.getProfileVer(bdAddr) >= NEW_PROFILE;
  return [
    () => sensorMotionActiveLimitAdd(bdAddr, unit, ...limit),
    ...items.map(item => () => {
      if (item.destType === 'group') {
        const groupId = Number(item.groupId);
        if (!isNew || ProfileVerUtil.getGroupMinProfileVer(groupId) < NEW_PROFILE) sensorMotionActiveLimitGroupAdd(groupId, ...limit);
        return sensorSetGroupTimeAndLevelNew(groupId, mode, step1Time, step1Para1, offDuration);
      }
      const { bdAddr: member = '', unit: index = 0 } = item;
      sensorSetTimeAndLevelNew(member, index, mode, step1Time, step1Para1, offDuration);
      if (!isNew || ProfileVerUtil.getProfileVer(member) < NEW_PROFILE) sensorMotionActiveLimitAdd(member, index, ...limit);
    }),
  ];
}

/** Members that have just joined a scene learn how the motion sensors that recall it work. */
export async function tellSensorSettings(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const isHere = stillHere();
  const { error, sensors = [] } = await DeviceSensorService.getSensorList();
  if (error) return;
  // Of each sensor the first action for the scene counts.
  const actions = new Map(sensors.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId).reverse().map(action => [unitKey(action), action]));
  for (const step of [...actions.values()].flatMap(action => stepsFor(action, items))) {
    if (!isHere()) return;
    step();
    await new Promise(resolve => setTimeout(resolve, PAUSE_MS));
  }
}
