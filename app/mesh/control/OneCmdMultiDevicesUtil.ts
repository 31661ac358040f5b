import { AppGlobals } from '../../core/AppGlobals';
import { readHome } from '../../core/homeDocuments';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';

/**
 * Groups affected by a command, each followed by its resulting state: [group id, 1 or 0, …].
 * Panels and lamps get this list with the command, so that they needn't query every member.
 */
type GroupStates = number[];

type Target = Pick<ButtonDeviceTarget, 'isGroup' | 'controlId' | 'index' | 'onOff'>;

/** A frame has room for nine groups. */
const FRAME_GROUPS = 9;

const isLight = (unit: DeviceUnitRecord) => unit.apperanceType === AppGlobals.LIGHT_TYPE;
const unitKey = (controlId: string | number, index: number) => `${controlId} ${index}`;

function findUnit(controlId: string, index: number): DeviceUnitRecord | undefined {
  return AppGlobals.ALL_DEVICES_UNITS.find(unit => unit.controlId === controlId && unit.index === index);
}

function groupsOf(units: Iterable<DeviceUnitRecord>): Set<number> {
  const groups = new Set<number>();
  for (const unit of units) for (const group of unit.group) groups.add(group);
  return groups;
}

const withState = (groups: Iterable<number>, onOff: boolean): GroupStates => [...groups].flatMap(group => [group, onOff ? 1 : 0]);

/** The targeted lights with their final state. A target for a unit itself overrides those for its groups. */
function touchedLights(targets: readonly Target[]): Map<DeviceUnitRecord, boolean> {
  const lights = AppGlobals.ALL_DEVICES_UNITS.filter(isLight);
  const groupTargets = targets.filter(target => target.isGroup);
  const unitTargets = new Map<string, Target>();
  for (const target of targets) {
    const key = unitKey(target.controlId, target.index);
    if (!target.isGroup && !unitTargets.has(key)) unitTargets.set(key, target);
  }
  const touched = new Map<DeviceUnitRecord, boolean>();
  for (const unit of lights) {
    for (const target of groupTargets) if (unit.group.includes(Number(target.controlId))) touched.set(unit, !!target.onOff);
  }
  for (const unit of lights) {
    const target = unitTargets.get(unitKey(unit.controlId, unit.index));
    if (target) touched.set(unit, !!target.onOff);
  }
  return touched;
}

/** A group counts as on if any of its affected lights is on. */
function mixedStates(touched: Map<DeviceUnitRecord, boolean>): GroupStates {
  const groupsOn = groupsOf([...touched.keys()].filter(unit => touched.get(unit)));
  return [...groupsOf(touched.keys())].slice(0, FRAME_GROUPS).flatMap(group => [group, groupsOn.has(group) ? 1 : 0]);
}

function getGroupsOnOff(controlId: string, index: number, onOff: boolean): GroupStates {
  const unit = findUnit(controlId, index);
  return unit ? withState(groupsOf([unit]), onOff) : [];
}

function getGroupsOnOffGroup(groupId: number | string, onOff: boolean): GroupStates {
  const members = AppGlobals.ALL_DEVICES_UNITS.filter(unit => isLight(unit) && unit.group.includes(Number(groupId)));
  return withState(groupsOf(members), onOff);
}

/** A unit that is not in the mesh counts as a light. */
function getAppearanceType(controlId: string, index: number): string {
  return findUnit(controlId, index)?.apperanceType ?? AppGlobals.LIGHT_TYPE;
}

function getGroupsByScene(sceneId: number): GroupStates {
  const scene = readHome('homeScene')?.scenes.find(candidate => candidate.sceneId === sceneId);
  return mixedStates(touchedLights((scene?.items ?? []).map(({ destType, groupId, bdAddr, unit, onOff }) => (
    destType === 'group'
      ? { isGroup: true, controlId: groupId ?? -1, index: 0, onOff: !!onOff }
      : { isGroup: false, controlId: bdAddr ?? '', index: unit ?? 0, onOff: !!onOff }
  ))));
}

function getGroupsSwitchButton(func: number, targets: readonly (Target | ButtonTargetItem)[]): GroupStates {
  const { BTN_FUNC_ON, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_RHYTHM_MODE } = AppGlobals;
  const touched = touchedLights(targets.filter((target): target is Target => 'controlId' in target));
  if (func === AppGlobals.BTN_FUNC_CUSTOM) return mixedStates(touched);
  const switchesOn = [BTN_FUNC_ON, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_RHYTHM_MODE].includes(func);
  if (!switchesOn && func !== AppGlobals.BTN_FUNC_OFF) return [];
  return withState([...groupsOf(touched.keys())].slice(0, FRAME_GROUPS), switchesOn);
}

export const OneCmdMultiDevicesUtil = {
  getGroupsOnOff,
  getGroupsOnOffGroup,
  getAppearanceType,
  getGroupsByScene,
  getGroupsSwitchButton,
};
