import { deviceIcon } from '../../../components/deviceIcons';
import type { TickItem, TickRoom } from '../../../components/RoomTicks';
import { AppGlobals } from '../../../core/AppGlobals';
import type { UnitView } from '../../../core/types/mesh';
import type { CloneSourceRow, CloneTarget } from '../../../home/cloning/sourceRows';
import type { Room } from '../../../home/lists/roomLists';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { keyOf } from '../../choice/targets';

/** A unit of this home that can do what a unit of the project does. */

export interface Candidate extends TickItem {
  target: CloneTarget;
}

function canBecome(unit: UnitView, source: CloneSourceRow): boolean {
  if (unit.apperanceType !== source.apperanceType) return false;
  const buttons = ({ pid, cid }: { pid: number; cid: number }) => SwitchLayoutConst.getSwitchButtons(pid, cid);
  switch (source.apperanceType) {
    case AppGlobals.LIGHT_TYPE: return unit.isHsl === source.isHsl && unit.isCtl === source.isCtl && unit.isLevel === source.isLevel;
    case AppGlobals.SWITCH_TYPE: return buttons(unit) === buttons(source);
    default: return unit.pid === source.pid && unit.cid === source.cid;
  }
}

const { CURTAIN_TYPE, LIGHT_GROUP_NUM } = AppGlobals;

const candidate = (unit: UnitView, roomId: number): Candidate => ({
  key: keyOf(unit), name: unit.name, icon: deviceIcon(unit), isOffline: unit.isLine === 0,
  target: {
    cloneControlId: unit.controlId, cloneIndex: unit.index, cloneName: unit.name, clonePid: unit.pid, cloneCid: unit.cid,
    // The scenes of a curtain belong to the room's group for lights.
    cloneRoomId: unit.apperanceType === CURTAIN_TYPE ? roomId - LIGHT_GROUP_NUM : roomId,
  },
});

/** A unit in two rooms is listed in both. */
export const candidateRooms = (units: readonly UnitView[], source: CloneSourceRow, rooms: readonly Room[]): TickRoom<Candidate>[] => {
  const able = units.filter(unit => canBecome(unit, source));
  return rooms
    .map(({ roomId, name }) => ({ key: String(roomId), name, isSingle: true, items: able.filter(({ group }) => group.includes(roomId)).map(unit => candidate(unit, roomId)) }))
    .filter(({ items }) => items.length);
};
