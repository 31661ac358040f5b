import { AppGlobals } from '../../core/AppGlobals';
import type { SortsUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

export const SortSyncService = {
  /** Writes the new places of many units, groups or scenes at once. */
  deviceGroupSceneSort(order: SortsUpdateReqImpl) {
    return HomeApiV5Table.sortsUpdate({ homeUid: AppGlobals.UUID }, order);
  },
};
