import { AppGlobals } from '../../../core/AppGlobals';
import { controlledKinds, traitsOf, type DeviceKind } from '../../../core/deviceKinds';
import { readHome, unitKey } from '../../../core/homeDocuments';
import type { DeviceUnit, GroupRecord, SceneRecord } from '../../../core/types/cloud';
import type { UnitView } from '../../../core/types/mesh';
import { initAllDevicesByType } from '../../../mesh/devices/allDevices';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { fitsScreen, type ScreenEntry, ScreenKind, ScreenRoomFrame, ScreenTarget } from '../../../mesh/frames/screenRoom';

type Lamp = Pick<UnitView, 'apperanceType' | 'isHsl' | 'isCtl' | 'isLevel'>;

/** A unit from the mesh, or from the cloud if the mesh doesn't report it. */
type Unit = Lamp & Pick<UnitView, 'controlId' | 'index' | 'name' | 'group'>;

type Offered = Lamp & { name: string } & ({ isGroup: true; controlId: number } | { isGroup: false; controlId: string; index: number });

export function screenKind({ apperanceType, isHsl, isCtl, isLevel }: Lamp): number {
  if (apperanceType === AppGlobals.CURTAIN_TYPE) return ScreenKind.CURTAIN;
  if (apperanceType === AppGlobals.AIR_HVAC_TYPE) return ScreenKind.HVAC;
  if (isHsl) return isCtl ? ScreenKind.HSL_CTL : ScreenKind.HSL;
  if (isCtl) return ScreenKind.CTL;
  return isLevel ? ScreenKind.LEVEL : ScreenKind.SWITCH;
}

export function screenEntry(offered: Offered): ScreenEntry {
  const common = { kind: screenKind(offered), name: offered.name };
  return offered.isGroup
    ? { ...common, target: ScreenTarget.GROUP, groupId: offered.controlId }
    : { ...common, target: ScreenTarget.UNIT, btAddr: offered.controlId, unit: offered.index };
}

export const sceneEntry = ({ sceneId, icon, name }: Pick<SceneRecord, 'sceneId' | 'icon' | 'name'>): ScreenEntry =>
  ({ target: ScreenTarget.SCENE, kind: ScreenKind.SCENE, sceneId, icon, name });

/** The last entries of the list: the room with the abilities of its most capable lamp, and the room's curtain face. */
export function roomEntries(roomId: number, name: string, lampKinds: readonly number[]): ScreenEntry[] {
  const room = (id: number, kind: number): ScreenEntry => ({ target: ScreenTarget.ROOM, kind, roomId: id, name });
  const rooms = [room(roomId, Math.max(0, ...lampKinds))];
  if (roomId < AppGlobals.LIGHT_GROUP_NUM) rooms.push(room(roomId + AppGlobals.LIGHT_GROUP_NUM, ScreenKind.CURTAIN));
  return rooms;
}

const fromCloud = ({ bdAddr, unit, name, appearanceType, group = [], pid, cid }: DeviceUnit): Unit => ({
  controlId: bdAddr, index: unit, name, apperanceType: appearanceType, group: [...group],
  isHsl: DeviceFunctionByPidCidUtil.isHsl(pid, cid),
  isCtl: DeviceFunctionByPidCidUtil.isTemp(pid, cid),
  isLevel: DeviceFunctionByPidCidUtil.isLevel(pid, cid),
});

/** The visible units: first those that the mesh reports, then the others that the cloud has. */
function unitsOf(roomId: number, records: DeviceUnit[]): Unit[] {
  const isShown = (kind: DeviceKind) => traitsOf(kind).isControlled || kind === AppGlobals.AIR_HVAC_TYPE;
  const own = records.filter(({ appearanceType, group }) => isShown(appearanceType) && group?.includes(roomId));
  const left = new Map(own.map(record => [unitKey(record), record]));
  const live = initAllDevicesByType(controlledKinds).flatMap((view): Unit[] => {
    const key = unitKey({ bdAddr: view.controlId, unit: view.index });
    const record = left.get(key);
    left.delete(key);
    const { name, group = [], visible } = record ?? { ...view, visible: true };
    if (!visible || !group.includes(roomId)) return [];
    return [{ ...view, name, group: [...group] }];
  });
  return [...live, ...[...left.values()].filter(({ visible }) => visible).map(fromCloud)];
}

/** Entries for the units that are in no group, then one for each group. */
function entriesOf(units: Unit[], groups: GroupRecord[]): { entries: ScreenEntry[]; lampKinds: number[] } {
  const members = new Map<GroupRecord, Unit[]>(groups.map(group => [group, []]));
  const single: Unit[] = [];
  for (const unit of units) {
    const group = groups.find(({ groupId }) => unit.group.includes(groupId));
    (group ? members.get(group)! : single).push(unit);
  }
  const used = [...members].filter(([, own]) => own.length).map(([{ groupId, name }, own]) => ({
    isGroup: true as const, controlId: groupId, name,
    apperanceType: own[own.length - 1].apperanceType,
    isHsl: own.some(unit => unit.isHsl),
    isCtl: own.some(unit => unit.isCtl),
    isLevel: own.some(unit => unit.isLevel),
  }));
  return {
    entries: [...single.map(unit => screenEntry({ ...unit, isGroup: false })), ...used.map(screenEntry)],
    lampKinds: [...single, ...used].filter(({ apperanceType }) => apperanceType === AppGlobals.LIGHT_TYPE).map(screenKind),
  };
}

/** The bytes that tell a panel with a screen which scenes, units and groups the room has. */
export function getRoomDeviceAndScene(roomId: number, roomName: string): number[] {
  const scenes = (readHome('homeScene')?.scenes ?? [])
    .filter(({ groupId, sceneId }) => groupId === roomId && fitsScreen(sceneId))
    .map(sceneEntry);
  const groups = (readHome('homeGroup')?.groups ?? []).filter(({ groupId, groupType }) => groupType === AppGlobals.GROUP_TYPE_GROUP && fitsScreen(groupId));
  const records = readHome('homeDeviceUnitGroups')?.deviceUnits;
  const { entries, lampKinds } = entriesOf(records ? unitsOf(roomId, records) : [], groups);

  return ScreenRoomFrame.make({ entries: [...scenes, ...entries, ...roomEntries(roomId, roomName, lampKinds)] });
}
