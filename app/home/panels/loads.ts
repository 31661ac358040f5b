import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorSetTimeAndLevel, sensorSetTimeAndLevelNew } from '../../commands/SensorUtil/steps';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { unitsNow } from '../../mesh/devices/units';
import { loadHome } from '../data/loadHome';
import type { Steps } from '../data/Steps';
import { isItemOf } from '../scenes/sceneRows';
import { takeOutOfScene } from '../scenes/takeOutOfScene';
import { firstActions, onlyTriggersLamps } from '../sensors/triggers';

/** What else drives the loads of a panel: scenes and motion sensors. */

interface Load {
  unit: number;
  isHidden: boolean;
}

/** Removes hidden loads from all scenes. */
export async function leaveScenes(btAddr: string, loads: readonly Load[], steps: Steps): Promise<void> {
  const rows = loads.filter(({ isHidden }) => isHidden).flatMap(({ unit }) => unitsNow().unit(btAddr, unit) ?? []).map(unit => ({ ...unit, isGroup: false as const }));
  if (!rows.length) return;
  const document = await loadHome('homeScene');
  await steps.accepted(!!document);
  for (const { sceneId, items = [] } of document!.scenes) {
    const members = rows.filter(row => items.some(item => isItemOf(row, item)));
    if (!members.length || !steps.isSameMesh()) continue;
    const { failed, refusal } = await takeOutOfScene(sceneId, members, all => [...all], steps.isSameMesh);
    await steps.attempt(() => steps.accepted(!refusal && !failed.length, refusal));
  }
}

const NOTHING = { mode: 0, step1Time: 0, function: 0, step1Level: 0, step1Para1: 0, step1Para2: 0, offDuration: 0 };

/** Deletes what a sensor does with hidden loads from the panel, and sends it again for the others. */
export async function tellSensorSteps(btAddr: string, loads: readonly Load[], steps: Steps): Promise<void> {
  const { sensors } = await steps.needed(DeviceSensorService.getSensorList());
  const { SENSOR_MODE_EXIT, SENSOR_MODE_EXIT_SERVER, SENSOR_MODE_NO_ONE } = SensorModeConst;
  const isNew = DeviceFunctionTable.getDeviceFunctions(btAddr).includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES);
  for (const { unit, isHidden } of loads) {
    const actions = firstActions(sensors.filter(({ destType, destBdAddr, destUnit }) => destType === 'unit' && destBdAddr === btAddr && Number(destUnit) === unit));
    // Prefers the action of an older sensor, as newer ones send the command themselves each time.
    const action = actions.find(onlyTriggersLamps) ?? actions[0];
    if (!action) continue;
    const told = isHidden ? NOTHING : { ...action, mode: action.sensorMode === SENSOR_MODE_EXIT_SERVER ? SENSOR_MODE_EXIT : SENSOR_MODE_NO_ONE };
    const { mode, step1Time, function: func, step1Level, step1Para1, step1Para2, offDuration } = told;
    if (isNew && !onlyTriggersLamps(action)) sensorSetTimeAndLevelNew(btAddr, unit, mode, step1Time, step1Para2, offDuration);
    else sensorSetTimeAndLevel(btAddr, unit, mode, step1Time, func, step1Level, step1Para1, step1Para2, offDuration);
  }
}
