import { AppGlobals } from '../../core/AppGlobals';
import type { UnitState } from '../../core/types/mesh';
import { sendToAll, type Sending } from '../../mesh/control/sendToAll';
import { QxBleApi } from '../../mesh/QxBleApi';
import { saveMembership } from '../data/FreshUIUtil';
import { noteJoining } from '../forgetting/numbers';
import { leftGroups, toForget } from '../forgetting/toForget';

type Member = Pick<UnitState, 'controlId' | 'index'>;

interface Change<Unit> extends Omit<Sending<Unit>, 'listen'> {
  /** The unit tells these groups: it has taken the change. */
  isTaken(groups: readonly number[], unit: Unit): boolean;
}

/** So often, and so at least once before a silent unit is sent to again, the bridge says where all units belong. */
const ASKING_MS = 2000;

/**
 * Changes the groups of many units, each until it tells that it has them. Ends with those that never did; the
 * records of the others are on the way to the server then.
 */
export async function changeMembership<Unit extends Member>(units: readonly Unit[], change: Change<Unit>): Promise<Unit[]> {
  const groupsOf = new Map<Unit, number[]>();
  const failed = await tellMembership(units, change, groupsOf);
  const taken = units.filter(unit => !failed.includes(unit));
  saveMembership(taken.map(unit => ({ bdAddr: unit.controlId, unit: unit.index, group: withoutLeft(unit, groupsOf.get(unit)!, change.isTaken) })));
  return failed;
}

/** A unit may still name a group that was deleted while it was off. If it is the one that it has just joined, it belongs there. */
function withoutLeft<Unit extends Member>(unit: Unit, groups: readonly number[], isTaken: Change<Unit>['isTaken']): number[] {
  const hasLeft = leftGroups();
  return groups.filter(id => {
    const isMeant = !isTaken(groups.filter(other => other !== id), unit);
    if (isMeant) {
      noteJoining(AppGlobals.UUID, unit.controlId, { groupId: id });
      toForget.settle(AppGlobals.UUID, { bdAddr: unit.controlId, groupId: id });
    }
    return isMeant || !hasLeft(unit.controlId, id);
  });
}

/** The same without records. `groupsOf` is filled with what the units tell. */
export function tellMembership<Unit extends Member>(
  units: readonly Unit[], { isTaken, ...sending }: Change<Unit>, groupsOf = new Map<Unit, number[]>(),
): Promise<Unit[]> {
  return sendToAll(units, {
    ...sending,
    listen: take => {
      const tell = (unit: Unit, groups: number[]) => {
        if (!isTaken(groups, unit)) return;
        groupsOf.set(unit, groups);
        take(unit.controlId, true, unit.index);
      };
      const asking = setInterval(() => QxBleApi.allDevicesGroup(), ASKING_MS);
      const endings = [
        QxBleApi.on('onGroupStatus', ({ status, deviceBean }) => {
          if (status !== 0 || !deviceBean) return;
          const { btAddrStr, unitInfoList } = deviceBean;
          for (const unit of units.filter(({ controlId }) => controlId === btAddrStr)) {
            // Some devices tell of fewer units than they have.
            const told = unitInfoList[unit.index] ? [unitInfoList[unit.index]] : unitInfoList;
            for (const { groupList } of told) tell(unit, groupList);
          }
        }),
        // The unit's own report may have been lost.
        QxBleApi.on('allDevicesGroup', report => {
          for (const unit of units) {
            const known = report[unit.controlId]?.find(({ unit: index }) => index === unit.index);
            if (known) tell(unit, known.groups);
          }
        }),
        () => clearInterval(asking),
      ];
      return () => endings.forEach(end => end());
    },
  });
}
