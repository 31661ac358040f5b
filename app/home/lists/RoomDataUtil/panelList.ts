import { AppGlobals } from '../../../core/AppGlobals';
import { readHome, unitKey } from '../../../core/homeDocuments';
import type { DeviceUnit, GroupRecord } from '../../../core/types/cloud';
import { initAllDevicesByType } from '../../../mesh/devices/allDevices';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { type ScreenEntry, ScreenKind, ScreenRoomFrame, ScreenTarget } from '../../../mesh/frames/screenRoom';

/** A unit of the room, from the mesh or, while the mesh is silent about it, from the cloud. */
interface RoomUnit {
  bdAddr: string;
  unit: number;
  name: string;
  kind: string;
  group: readonly number[];
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
}

type Lamp = Pick<RoomUnit, 'kind' | 'isHsl' | 'isCtl' | 'isLevel'>;

function screenKind({ kind, isHsl, isCtl, isLevel }: Lamp): number {
  if (kind === AppGlobals.CURTAIN_TYPE) return ScreenKind.CURTAIN;
  if (kind === AppGlobals.AIR_HVAC_TYPE) return ScreenKind.HVAC;
  if (isHsl) return isCtl ? ScreenKind.HSL_CTL : ScreenKind.HSL;
  if (isCtl) return ScreenKind.CTL;
  return isLevel ? ScreenKind.LEVEL : ScreenKind.SWITCH;
}

const fromCloud = ({ bdAddr, unit, name, appearanceType, group = [], pid, cid }: DeviceUnit): RoomUnit => ({
  bdAddr, unit, name, kind: appearanceType, group,
  isHsl: DeviceFunctionByPidCidUtil.isHsl(pid, cid),
  isCtl: DeviceFunctionByPidCidUtil.isTemp(pid, cid),
  isLevel: DeviceFunctionByPidCidUtil.isLevel(pid, cid),
});

/** The visible units: first those that the mesh reports, then the others that the cloud has. */
function unitsOf(roomId: number, records: DeviceUnit[]): RoomUnit[] {
  const { LIGHT_TYPE, CURTAIN_TYPE, AIR_HVAC_TYPE } = AppGlobals;
  const shownKinds = [LIGHT_TYPE, CURTAIN_TYPE, AIR_HVAC_TYPE];
  const own = records.filter(({ appearanceType, group }) => shownKinds.includes(appearanceType) && group?.includes(roomId));
  const left = new Map(own.map(record => [unitKey(record), record]));
  const live = initAllDevicesByType([LIGHT_TYPE, CURTAIN_TYPE]).flatMap((view): RoomUnit[] => {
    const key = unitKey({ bdAddr: view.controlId, unit: view.index });
    const record = left.get(key);
    left.delete(key);
    const { name, group = [], visible } = record ?? { ...view, visible: true };
    if (!visible || !group.includes(roomId)) return [];
    const { controlId, index, apperanceType, isHsl, isCtl, isLevel } = view;
    return [{ bdAddr: controlId, unit: index, name, kind: apperanceType, group, isHsl, isCtl, isLevel }];
  });
  return [...live, ...[...left.values()].filter(({ visible }) => visible).map(fromCloud)];
}

/** Units that stand for themselves, then the groups that stand for the rest. */
function entriesOf(units: RoomUnit[], groups: GroupRecord[]): { entries: ScreenEntry[]; lightKinds: number[] } {
  const members = new Map<GroupRecord, RoomUnit[]>(groups.map(group => [group, []]));
  const single: RoomUnit[] = [];
  for (const unit of units) {
    const group = groups.find(({ groupId }) => unit.group.includes(groupId));
    (group ? members.get(group)! : single).push(unit);
  }
  const used = [...members].filter(([, own]) => own.length).map(([{ groupId, name }, own]) => ({
    groupId, name,
    kind: own[own.length - 1].kind,
    isHsl: own.some(unit => unit.isHsl),
    isCtl: own.some(unit => unit.isCtl),
    isLevel: own.some(unit => unit.isLevel),
  }));
  return {
    entries: [
      ...single.map((unit): ScreenEntry => ({ target: ScreenTarget.UNIT, kind: screenKind(unit), btAddr: unit.bdAddr, unit: unit.unit, name: unit.name })),
      ...used.map((group): ScreenEntry => ({ target: ScreenTarget.GROUP, kind: screenKind(group), groupId: group.groupId, name: group.name })),
    ],
    lightKinds: [...single, ...used].filter(({ kind }) => kind === AppGlobals.LIGHT_TYPE).map(screenKind),
  };
}

/** The bytes that tell a panel with a screen which scenes, units and groups the room has. */
export function getRoomDeviceAndScene(roomId: number, roomName: string): number[] {
  const scenes = (readHome('homeScene')?.scenes ?? [])
    .filter(({ groupId, sceneId }) => groupId === roomId && sceneId < AppGlobals.SCENE_ALL_ON)
    .map(({ sceneId, icon, name }): ScreenEntry => ({ target: ScreenTarget.SCENE, kind: ScreenKind.SCENE, sceneId, icon, name }));
  const groups = (readHome('homeGroup')?.groups ?? []).filter(({ groupType }) => groupType === AppGlobals.GROUP_TYPE_GROUP);
  const records = readHome('homeDeviceUnitGroups')?.deviceUnits;
  const { entries, lightKinds } = entriesOf(records ? unitsOf(roomId, records) : [], groups);

  const room = (id: number, kind: number): ScreenEntry => ({ target: ScreenTarget.ROOM, kind, roomId: id, name: roomName });
  const rooms = [room(roomId, Math.max(0, ...lightKinds))];
  if (roomId < AppGlobals.LIGHT_GROUP_NUM) rooms.push(room(roomId + AppGlobals.LIGHT_GROUP_NUM, ScreenKind.CURTAIN));
  return ScreenRoomFrame.make({ entries: [...scenes, ...entries, ...rooms] });
}
