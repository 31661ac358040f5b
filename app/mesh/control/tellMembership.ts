import type { UnitState } from '../../core/types/mesh';
import { QxBleApi } from '../QxBleApi';
import { sendToAll, type Sending } from './sendToAll';

export type Member = Pick<UnitState, 'controlId' | 'index'>;

export interface MembershipChange<Unit> extends Omit<Sending<Unit>, 'listen'> {
  /** Whether the groups that the unit reports show that it has applied the change. */
  isTaken(groups: readonly number[], unit: Unit): boolean;
}

/** Interval for polling the groups of all units. Shorter than the wait before a retry, so that a lost report is noticed first. */
const ASKING_MS = 2000;

/**
 * Tells units which groups they belong to, and retries until each one confirms. Resolves with the units that never did.
 * `groupsOf` collects the groups that the units report.
 */
export function tellMembership<Unit extends Member>(
  units: readonly Unit[], { isTaken, ...sending }: MembershipChange<Unit>, groupsOf = new Map<Unit, number[]>(),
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
            // Some devices report fewer units than they have.
            const told = unitInfoList[unit.index] ? [unitInfoList[unit.index]] : unitInfoList;
            for (const { groupList } of told) tell(unit, groupList);
          }
        }),
        // Fallback in case the unit's own report was lost.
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
