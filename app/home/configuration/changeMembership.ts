import type { DeviceUnitRecord } from '../../core/types/mesh';
import { sendToAll, type Sending } from '../../mesh/control/sendToAll';
import { QxBleApi } from '../../mesh/QxBleApi';

type Member = Pick<DeviceUnitRecord, 'controlId' | 'index'>;

interface Change<Unit> extends Omit<Sending<Unit>, 'listen'> {
  /** The unit tells these groups: it has taken the change. */
  isTaken(groups: readonly number[], unit: Unit): boolean;
}

/** Changes the groups of many units, each until it tells that it has them. Ends with those that never did. */
export function changeMembership<Unit extends Member>(units: readonly Unit[], { isTaken, ...sending }: Change<Unit>): Promise<Unit[]> {
  return sendToAll(units, {
    ...sending,
    listen: take => QxBleApi.on('onGroupStatus', ({ status, deviceBean }) => {
      if (status !== 0 || !deviceBean) return;
      const { btAddrStr, unitInfoList } = deviceBean;
      for (const unit of units.filter(({ controlId }) => controlId === btAddrStr)) {
        // Some devices tell of fewer units than they have.
        const told = unitInfoList[unit.index] ? [unitInfoList[unit.index]] : unitInfoList;
        if (told.some(({ groupList }) => isTaken(groupList, unit))) take(btAddrStr, true, unit.index);
      }
    }),
  });
}
