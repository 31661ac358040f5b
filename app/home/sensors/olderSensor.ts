import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceSensor } from '../../core/types/cloud';
import type { SensorTarget } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { sensorControlSet, sensorLinkScene, sensorMotionActiveLimitGroupTime, sensorSetTimeAndLevel } from '../../mesh/control/sensors';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { makeGroupsTarget, makeUnitTarget, NO_TARGET } from '../../mesh/frames/buttonTable';
import { actionRecord, targetOf, type ActionRecord, type Sensor } from './actionRecords';
import { isSameTarget, isScene } from './formerTargets';
import { dropLimit, everyLamp, goesByTheSun, setLimit } from './limits';
import { tellGroups, type SensorSettings } from './sensorSettings';
import { setTriggerAction } from './triggers';

/**
 * A sensor with older firmware knows only whom it calls: one unit, up to six groups, or a scene. What a lamp
 * does then, for how long and in which hours, each lamp keeps itself.
 */

/** The light that a lamp shows when it is called. */
export type CalledLight = Pick<DeviceSensor, 'function' | 'step1Level' | 'step1Para1' | 'step1Para2'>;

const {
  CLIENT_CONTROL_TARGET_MULTI, CLIENT_CONTROL_TARGET_SINGLE,
  QX_PROFILE_FUNCTION_ID_ONOFF: ONOFF, QX_PROFILE_FUNCTION_ID_LEVEL: LEVEL, QX_PROFILE_FUNCTION_ID_CTL: CTL,
  QX_PROFILE_FUNCTION_ID_HSL: HSL, QX_PROFILE_FUNCTION_ID_HSL1: HSL1,
} = AppGlobals;
const FULL = 100;

/** `hue` is -1 if the colour temperature counts. Without either, the lamp keeps its last light. */
export function calledLight({ isHsl, isCtl, isLevel, level = FULL, temperature, hue, saturation = 0 }: SensorTarget): CalledLight {
  const step1Level = BleUtil.percent2Level(level);
  if (isHsl && hue !== undefined && hue !== -1) return { function: HSL, step1Level, step1Para1: hue, step1Para2: saturation };
  const hasWhite = isHsl || isCtl;
  if (hasWhite && temperature !== undefined && temperature !== -1) return { function: CTL, step1Level, step1Para1: temperature, step1Para2: 0 };
  return { function: hasWhite || isLevel ? LEVEL : ONOFF, step1Level, step1Para1: 0, step1Para2: 0 };
}

/** The reverse of `calledLight`. */
export function lightOfCall({ function: func, step1Level, step1Para1, step1Para2 }: CalledLight): Pick<SensorTarget, 'level' | 'temperature' | 'hue' | 'saturation'> {
  const level = BleUtil.qxLevel2Percent(step1Level & 0xffff);
  if (func === HSL || func === HSL1) return { level, hue: step1Para1, saturation: step1Para2, temperature: -1 };
  return { level, hue: func === CTL ? -1 : undefined, temperature: func === CTL ? step1Para1 : undefined };
}

/** Converts the sensor's settings to the home's records. */
export const recordsOf = ({ targets, offTime: step1Time, interval: offDuration, limit }: SensorSettings): ActionRecord[] => targets.map(target => ({
  ...actionRecord(target, limit, { ...(isScene(target) ? {} : calledLight(target)), step1Time, offDuration }),
  ...(!isScene(target) && { onOff: true, saturation: 65535 }),
}));

/** The targets that the sensor calls. A scene is called through its link, which every lamp listens to. */
export function controlTarget(actions: readonly ActionRecord[]): [target: number[], type: number] {
  const groups = actions.filter(({ destType }) => destType !== 'unit').map(({ destGroup = 0 }) => destGroup);
  if (groups.length) return [makeGroupsTarget(groups) ?? NO_TARGET, CLIENT_CONTROL_TARGET_MULTI];
  const [unit] = actions.map(targetOf);
  return [unit ? makeUnitTarget(String(unit.controlId), wholeUnit(unit)) : NO_TARGET, CLIENT_CONTROL_TARGET_SINGLE];
}

/** Replaces what the sensor has done before. `former`: its previous targets. */
export function programOlderSensor(sensor: Sensor, actions: readonly ActionRecord[], former: readonly SensorTarget[]): void {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const keeper = { btAddr, unitIndex, isOlder: true };
  const targets = actions.map(targetOf);
  // A later change of its scene may have given the sensor hours of its own, which no page shows.
  dropLimit(keeper);
  for (const target of former) {
    if (!targets.some(one => isSameTarget(one, target))) dropLimit(keeper, isScene(target) ? everyLamp : target);
  }
  const scene = targets.find(isScene);
  const formerScene = former.find(isScene);
  if (formerScene && !scene) sensorLinkScene(btAddr, Number(formerScene.controlId), 0);
  if (!scene) tellGroups(sensor, targets);

  actions.forEach((action, i) => {
    const target = targets[i];
    setLimit(keeper, action, target === scene ? everyLamp : target);
    if (target === scene) {
      if (goesByTheSun(action)) sensorMotionActiveLimitGroupTime(everyLamp.controlId, ...sunTimesOfYear());
      return sensorLinkScene(btAddr, Number(scene.controlId), 1);
    }
    setTriggerAction(action);
    const { step1Time, function: func, step1Level, step1Para1, step1Para2, offDuration } = action;
    if (DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(pid, cid)) sensorSetTimeAndLevel(btAddr, 0, step1Time, func, step1Level, step1Para1, step1Para2, offDuration);
  });
  const [bytes, type] = controlTarget(actions);
  sensorControlSet(btAddr, unitIndex, pid, bytes, type, cid);
}
