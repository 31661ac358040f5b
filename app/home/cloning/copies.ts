import { SensorModeConst } from '../../commands/SensorModeConst';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonCMDImpl, DeviceButtonRecord, DeviceSensor, SceneItem, SceneRecord } from '../../core/types/cloud';
import type { ButtonTargetItem } from '../../core/types/vendor';
import { buttonAt, targetOf, targetsOf } from '../configuration/buttonRecord';
import type { SceneHead } from '../scenes/editPlainScene';
import { isUnit } from '../scenes/sceneCleaning';
import { hasSlats, SLATS, type SceneUnitRow } from '../scenes/sceneRows';
import { targetOf as actionTarget } from '../sensors/actionRecords';
import { isScene } from '../sensors/formerTargets';
import type { SensorSettings } from '../sensors/sensorSettings';
import type { ChosenRow } from './sourceRows';

/** Converts the project's records into settings for this home. Anything without a chosen target is left out, groups included. */

export interface SceneCloneRecord {
  /** In the project. */
  sceneId: number;
  head: SceneHead;
  rows: SceneUnitRow[];
  /** In this home, once its devices have it. */
  cloneSceneId?: number;
  /** The error message of the last attempt. */
  refusal?: string;
}

function rowFor(light: ChosenRow, items: readonly SceneItem[]): SceneUnitRow[] {
  const item = items.find(isUnit(light.controlId, light.unitIndex));
  if (!item) return [];
  const { cloneControlId: controlId, cloneIndex: index, cloneName: name, clonePid: pid, cloneCid: cid } = light;
  const { appearanceType: apperanceType, isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, transitionTime, delayTime, rhythmType } = item;
  const angle = hasSlats({ isGroup: false, pid, cid }) ? items.find(isUnit(light.controlId, SLATS))?.level : undefined;
  return [{
    isGroup: false, controlId, index, name, apperanceType, group: [], pid, cid, isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, angle, transitionTime, delayTime, rhythmType,
  }];
}

/** Of two lights with the same target the later one counts. */
const eachOnce = <Target extends { controlId: string | number; index: number }>(targets: readonly Target[]): Target[] =>
  [...new Map(targets.map(target => [`${target.controlId} ${target.index}`, target])).values()];

/** The scenes in which one of these lights takes part. */
export function sceneCopies(scenes: readonly SceneRecord[], lights: readonly ChosenRow[], groupId: number): SceneCloneRecord[] {
  return scenes
    .map(({ sceneId, name, icon, quick, items = [] }) => ({ sceneId, head: { name, icon, quick, groupId }, rows: eachOnce(lights.flatMap(light => rowFor(light, items))) }))
    .filter(({ rows }) => rows.length);
}

/** What keys and sensors can control in this home. */
export interface Copied {
  lights: readonly ChosenRow[];
  scenes: readonly SceneCloneRecord[];
}

const lightFor = ({ lights }: Copied, bdAddr?: string, unit: number | string = 0): ChosenRow | undefined =>
  lights.find(({ controlId, unitIndex }) => controlId === bdAddr && unitIndex === Number(unit));

const copyOfScene = ({ scenes }: Copied, id?: number): number | undefined => scenes.find(({ sceneId }) => sceneId === Number(id))?.cloneSceneId;

/** The first of these scenes that is to be copied but isn't in this home yet. */
export const awaitedScene = ({ scenes }: Copied, ids: readonly (number | undefined)[]): SceneCloneRecord | undefined =>
  scenes.find(({ sceneId, cloneSceneId }) => cloneSceneId === undefined && ids.some(id => Number(id) === sceneId));

interface ButtonCopy {
  /** Counted from 0. */
  button: number;
  func: number;
  targets: ButtonTargetItem[];
  /** The scene, or the function's value. */
  para: number;
  sceneAuto: boolean;
}

function targetFor(copied: Copied, dest: ButtonCmdDest) {
  const light = dest.destType === 'unit' && lightFor(copied, dest.bdAddr, dest.unit);
  if (!light) return [];
  const { cloneControlId: controlId, cloneIndex: index, clonePid: pid, cloneCid: cid, apperanceType } = light;
  return [{ ...targetOf(dest), controlId, index, apperanceType, pid, cid }];
}

function commandCopy(copied: Copied, { function: func, dests }: DeviceButtonCMDImpl): Omit<ButtonCopy, 'button'> | undefined {
  const { destType, sceneId, notAuto } = dests[0];
  if (destType !== 'scene') {
    const targets = eachOnce(dests.flatMap(dest => targetFor(copied, dest)));
    return targets.length ? { func, targets, para: dests.at(-1)!.percent, sceneAuto: true } : undefined;
  }
  if (func === AppGlobals.BTN_FUNC_CUSTOM) {
    const scenes = dests.map(dest => ({ ...dest, sceneId: copyOfScene(copied, dest.sceneId) })).filter(dest => dest.sceneId !== undefined);
    return scenes.length ? { func, targets: targetsOf(scenes), para: 0, sceneAuto: true } : undefined;
  }
  const para = copyOfScene(copied, sceneId);
  return para === undefined ? undefined : { func, targets: [], para, sceneAuto: !notAuto };
}

/** What the keys of this panel shall do. */
export const buttonCopies = (buttons: readonly DeviceButtonRecord[], copied: Copied, { clonePid, cloneCid }: Pick<ChosenRow, 'clonePid' | 'cloneCid'>): ButtonCopy[] =>
  buttons.flatMap(({ index, cmds }) => {
    const button = buttonAt(Number(index), clonePid, cloneCid);
    return cmds.filter(({ dests }) => dests.length).flatMap(command => {
      const copy = commandCopy(copied, command);
      return copy && button !== undefined ? [{ ...copy, button }] : [];
    });
  });

function actionCopy(copied: Copied, action: DeviceSensor): DeviceSensor | undefined {
  const destScene = action.destType === 'scene' ? copyOfScene(copied, action.destScene) : undefined;
  if (destScene !== undefined) return { ...action, destScene };
  const light = action.destType === 'unit' && lightFor(copied, action.destBdAddr, action.destUnit);
  return light ? { ...action, destBdAddr: light.cloneControlId, destUnit: light.cloneIndex } : undefined;
}

/** The settings for this sensor, with lamps or one scene as targets; undefined if there are none. */
export function sensorCopy(actions: readonly DeviceSensor[], copied: Copied): { mode: number; work: SensorSettings } | undefined {
  const targets = eachOnce(actions.flatMap(action => actionCopy(copied, action) ?? []).map(actionTarget));
  if (!targets.length) return undefined;
  const { SENSOR_MODE_EXIT, SENSOR_MODE_EXIT_SERVER, SENSOR_MODE_NO_ONE } = SensorModeConst;
  // All actions of a sensor have the same times.
  const { sensorMode, step1Time: offTime, offDuration: interval, timeType, luxLimit, startHour, startMinute, endHour, endMinute } = actions.at(-1)!;
  return {
    mode: sensorMode === SENSOR_MODE_EXIT_SERVER ? SENSOR_MODE_EXIT : SENSOR_MODE_NO_ONE,
    work: {
      targets: isScene(targets[0]) ? targets.slice(0, 1) : targets.filter(target => !isScene(target)),
      offTime, interval, limit: { timeType, luxLimit, startHour, startMinute, endHour, endMinute },
    },
  };
}
