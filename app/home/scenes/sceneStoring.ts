import { KorrantUtil } from '../../commands/KorrantUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { events } from '../../core/events';
import { type HomeDocuments, readHome } from '../../core/homeDocuments';
import { log } from '../../core/log';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import type { DeviceUnitRecord, UnitState } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { areGiven, controlAddress, whole } from '../../mesh/control/addressing';
import { hSL, temperature } from '../../mesh/control/colour';
import { level, onOff } from '../../mesh/control/control';
import { OneCmdMultiDevicesUtil } from '../../mesh/control/OneCmdMultiDevicesUtil';
import { saturationOf, sceneDelay, sceneFunction, sceneParameter, type SceneFlags } from '../../mesh/control/scenePart';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { indexUnits, type UnitIndex } from '../../mesh/devices/unitIndex';
import { type Abilities, productAbilities } from '../../mesh/devices/unitRules';
import { unitsNow } from '../../mesh/devices/units';
import { wholeUnit } from '../../mesh/devices/wholeUnit';
import { MeshProfileConst } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';
import { loadHome } from '../data/loadHome';
import { noteJoining } from '../deletions/numbers';
import { sceneUtil } from './sceneUtil';

/** Stores, recalls and deletes scenes in the devices, and reports which scenes are active. */

/** The part of an item that the unit supports: a lamp without colour only uses the level of a coloured item. */
function withinAbilities(item: SceneFlags, abilities: Abilities): SceneFlags {
  if (abilities.isHsl) return item;
  const isColour = item.isHsl && item.hue !== -1;
  if (!abilities.isCtl) return { isHsl: false, isCtl: false, isLevel: abilities.isLevel && item.isLevel, hue: -1 };
  return { isHsl: false, isCtl: !isColour && (item.isHsl || item.isCtl), isLevel: isColour || item.isLevel, hue: -1 };
}

/** Stores a unit's part of a scene in one message. `isGroup`: the values come from an item for its whole group. */
export function sceneAddWithParameter(
  btAddr: string, unit: number, pid: number, cid: number, sceneId: number, isHsl: boolean, isCtl: boolean, isLevel: boolean,
  hue: number, percent: number, temperature: number, isOn: boolean, transitionTime = 0, delay = 0, isGroup = false,
  saturation?: number, ackType: number = AppGlobals.ACK_TYPE_NONE,
): void {
  log('MeshUtilsceneAddWithParameter:', btAddr, unit, pid, cid, sceneId, isHsl, isCtl, isLevel, hue, percent, temperature, isOn, transitionTime, delay, isGroup, saturation);
  if (!areGiven(sceneId)) return;
  const item = { isHsl, isCtl, isLevel, hue };
  const functionId = sceneFunction(isGroup ? withinAbilities(item, productAbilities(pid, cid)) : item);
  const parameter = sceneParameter(functionId, { onOff: isOn, level: percent, temperature, hue, saturation });
  QxBleApi.sceneAddWithParameter(
    controlAddress(btAddr), unit, sceneId, functionId, parameter, transitionTime, sceneDelay(delay), ackType,
  );
}

type Storing = Pick<UnitState, 'controlId' | 'index' | 'pid' | 'cid'>;

/** Which units get a unit's values. In the scenes that a music lamp has of its own, each of its units has an item. */
export function unitToSet(unit: Storing, sceneId: number): number {
  const whole = wholeUnit(unit);
  if (whole === unit.index) return whole;
  const items = readHome('homeScene')?.scenes.find(known => Number(known.sceneId) === sceneId)?.items;
  return items?.some(item => item.bdAddr === unit.controlId && Number(item.unit) !== unit.index) ? unit.index : whole;
}

/** Older firmware can't store given values: it is first set to the scene's state and then told to store it. */
export function sceneAddWithCommand(unit: Storing | undefined, sceneId: number, item: SceneItem | undefined): void {
  log('MeshUtilsceneAddWithCommand:', unit, sceneId, item);
  if (!unit || !item) return;
  const { controlId } = unit;
  const index = unitToSet(unit, sceneId);
  switch (sceneFunction(withinAbilities(item, productAbilities(unit.pid, unit.cid)))) {
    case AppGlobals.QX_PROFILE_FUNCTION_ID_HSL: hSL(controlId, index, item.level, item.hue, saturationOf(item), 1); break;
    case AppGlobals.QX_PROFILE_FUNCTION_ID_CTL:
      temperature(controlId, index, item.level, BleUtil.qxLevel2Percent(item.temperature), 1); break;
    case AppGlobals.QX_PROFILE_FUNCTION_ID_LEVEL: level(controlId, index, item.level, 1); break;
    default: onOff(controlId, index, item.onOff);
  }
  addScene(controlId, index, sceneId, item.transitionTime, item.delayTime);
}

/** Whether the lamp plays a mode of its own in the scene or follows the daylight; undefined for a fixed state. */
export function programmeOf({ rhythmType }: Pick<SceneItem, 'rhythmType'>): 'mode' | 'rhythm' | undefined {
  const functionId = BleUtil.rhythmStringToValue(rhythmType);
  if (functionId >= MeshProfileConst.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL) return 'rhythm';
  return functionId >= MeshProfileConst.QX_PROFILE_FUNCTION_ID_KORRANT_SCENE7 ? 'mode' : undefined;
}

/** Stores a scene item of any kind in a unit, without changing its present state. */
export function storeItem(unit: Storing & Omit<Abilities, 'isOnOff'>, sceneId: number, item: SceneItem, ackType: number = AppGlobals.ACK_TYPE_NONE): void {
  const { controlId, pid, cid } = unit;
  const index = unitToSet(unit, sceneId);
  const { transitionTime = 0, delayTime = 0 } = item;
  const functionId = BleUtil.rhythmStringToValue(item.rhythmType);
  noteJoining(AppGlobals.UUID, controlId, { sceneId });
  switch (programmeOf(item)) {
    case 'mode': KorrantUtil.sceneAddModeKorrant(false, controlId, index, 0, functionId, sceneId, transitionTime, delayTime); break;
    case 'rhythm': {
      // Values that the item leaves open come from the lamp: its last white, or its colour if it has no white.
      const now = unitsNow().unit(controlId, unit.index);
      const white = item.temperature < 0 ? now?.temperature ?? 0 : item.temperature;
      const { hue, saturation } = item.hue < 0 && now ? now : item;
      sceneUtil.sceneAddRhythm(
        controlId, index, sceneId, unit.isHsl, unit.isCtl, unit.isLevel, hue, item.level, white, item.onOff, item.deltaUV ?? 0,
        transitionTime, delayTime, functionId, ackType, saturation,
      );
      break;
    }
    default: sceneAddWithParameter(
      controlId, index, pid, cid, sceneId, item.isHsl, item.isCtl, item.isLevel, item.hue, item.level, item.temperature, item.onOff,
      transitionTime, delayTime, item.destType === 'group', item.saturation, ackType,
    );
  }
}

/** Like `storeItem`, for a unit whose state may change: older firmware takes no parameters, so it is set to the state that it has to store. */
export function storeOrDrive(unit: UnitState, sceneId: number, item: SceneItem, ackType?: number): void {
  if (unit.deviceFunction.includes(DeviceFunctionTable.SCENE_ADD_WITH_PARAMETERS)) storeItem(unit, sceneId, item, ackType);
  else sceneAddWithCommand(unit, sceneId, item);
}

/** The scene item that applies to a unit. One for the unit itself overrides those for its groups. */
export function itemFor(items: readonly SceneItem[], btAddr: string, unit: number, groups: readonly number[]): SceneItem | undefined {
  return items.find(item => item.destType === 'unit' && item.bdAddr === btAddr && Number(item.unit ?? 0) === unit)
    ?? items.findLast(({ destType, groupId }) => destType === 'group' && groups.includes(Number(groupId)));
}

/** The unit stores its present state. */
export function addScene(btAddr: string, unit: number, sceneId: number | string, transitionTime: number, delayTime: number): void {
  log('MeshUtiladdScene:', btAddr, unit, sceneId, transitionTime, delayTime);
  if (!areGiven(unit, sceneId)) return;
  noteJoining(AppGlobals.UUID, btAddr, { sceneId: whole(sceneId) });
  QxBleApi.sceneAdd(
    controlAddress(btAddr), whole(unit), whole(sceneId), whole(transitionTime ?? 0), sceneDelay(delayTime), AppGlobals.ACK_TYPE_REMOTE,
  );
}

function noteMembers(groupId: number, sceneId: number): void {
  for (const { controlId } of unitsNow().group(groupId)) noteJoining(AppGlobals.UUID, controlId, { sceneId });
}

/** Every member of the group stores its present state. */
export function addSceneGroup(groupId: number | string, sceneId: number | string, transitionTime: number, delay: number): void {
  log('MeshUtiladdSceneGroup:', groupId, sceneId, transitionTime, delay);
  if (!areGiven(groupId, sceneId)) return;
  noteMembers(whole(groupId), whole(sceneId));
  QxBleApi.sceneAddGroup(whole(groupId), whole(sceneId), whole(transitionTime ?? 0), sceneDelay(delay));
}

/** Every member of the group stores the item's mode. */
export function addModeGroup(groupId: number, sceneId: number, { rhythmType, transitionTime, delayTime }: SceneItem): void {
  noteMembers(groupId, sceneId);
  KorrantUtil.sceneAddModeKorrant(true, '', 0, groupId, BleUtil.rhythmStringToValue(rhythmType), sceneId, transitionTime, delayTime);
}

export function deleteDeviceScene(btAddr: string, sceneId: number | string, unit: number): void {
  log('MeshUtildeleteDeviceScene:', btAddr, sceneId, unit);
  if (!areGiven(sceneId, unit)) return;
  QxBleApi.sceneDel(controlAddress(btAddr), whole(unit), whole(sceneId), AppGlobals.ACK_TYPE_REMOTE);
}

/** For a unit whose groups have changed: stores the item that now applies to it or to its groups, or deletes the scene. */
export function renewPart(unit: UnitState, { sceneId, items = [] }: SceneRecord, groups: readonly number[]): void {
  const item = itemFor(items, unit.controlId, unit.index, groups);
  if (item) storeOrDrive(unit, sceneId, item);
  else deleteDeviceScene(unit.controlId, sceneId, wholeUnit(unit));
}

/** Deletes the scene from every unit. */
export function deleteScene(sceneId: number): void {
  log('MeshUtildeleteScene:', sceneId);
  if (areGiven(sceneId)) QxBleApi.sceneDel(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, sceneId, AppGlobals.ACK_TYPE_NONE);
}

export function deleteSceneGroup(sceneId: number, groupId: number): void {
  log('MeshUtildeleteSceneGroup:', sceneId, groupId);
  if (areGiven(sceneId, groupId)) QxBleApi.sceneDelGroup(sceneId, groupId);
}

export function scene(sceneId: number): void {
  log('MeshUtilscene:', sceneId);
  if (!areGiven(sceneId)) return;
  const { BROADCAST_ADDR, UNIT_MASK_ALL, TRANSITION_TIME, DELAY, ACK_TYPE_NONE } = AppGlobals;
  const groups = OneCmdMultiDevicesUtil.getGroupsByScene(sceneId);
  QxBleApi.sceneRecallWithGroups(BROADCAST_ADDR, UNIT_MASK_ALL, sceneId, TRANSITION_TIME, DELAY, ACK_TYPE_NONE, false, groups);
}

export function sceneToggle(sceneId: number): void {
  log('MeshUtilsceneToggle:', sceneId);
  if (!areGiven(sceneId)) return;
  const { BROADCAST_ADDR, UNIT_MASK_ALL, TRANSITION_TIME, DELAY, ACK_TYPE_NONE } = AppGlobals;
  QxBleApi.sceneToggle(BROADCAST_ADDR, UNIT_MASK_ALL, sceneId, TRANSITION_TIME, DELAY, ACK_TYPE_NONE);
}

/** Publishes which scenes match the present state of the units. */
export async function freshSceneStatus(units: readonly DeviceUnitRecord[]): Promise<void> {
  if (isVisitor()) return;
  const document = readHome('homeScene') ?? (await loadHome('homeScene'));
  if (document) tellScenesInForce(document, units);
}

const differ = (one: number, other: number): boolean => one > 0 && other > 0 && one !== other;

/** Hue and colour temperature are only compared if both sides have them. */
function matches(item: SceneItem, unit: DeviceUnitRecord): boolean {
  if (unit.onOff !== item.onOff) return false;
  if (!item.onOff) return true;
  if (unit.level !== item.level) return false;
  if (unit.isHsl) return !differ(Number(unit.hue), item.hue);
  return !unit.isCtl || !differ(Number(unit.temperature), item.temperature);
}

function itemUnits(item: SceneItem, index: UnitIndex): readonly DeviceUnitRecord[] {
  if (item.destType === 'group') return index.group(whole(item.groupId ?? -1));
  const unit = index.unit(item.bdAddr ?? '', item.unit ?? 0);
  return unit ? [unit] : [];
}

export function tellScenesInForce({ scenes }: HomeDocuments['homeScene'], units: readonly DeviceUnitRecord[]): void {
  const index = indexUnits(units);
  const shown = scenes.filter(({ items }) => {
    const compared = (items ?? []).map(item => ({ item, units: itemUnits(item, index) }));
    return compared.some(({ units }) => units.length > 0) && compared.every(({ item, units }) => units.every(unit => matches(item, unit)));
  });
  events.emit('execute_scenes', [...new Set(shown.map(({ sceneId }) => whole(sceneId)))]);
}
