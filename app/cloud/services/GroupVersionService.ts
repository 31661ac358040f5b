import { AppGlobals } from '../../core/AppGlobals';
import { HomeApiV5Table } from './HomeApiV5Table';

/** The cloud's copy of the version that devices keep beside each group's name. */
export const GroupVersionService = {
  createGroupVersion(groupId: number, ver: number, homeUid = AppGlobals.UUID) {
    return HomeApiV5Table.groupVersionCreate({ homeUid, groupId }, { ver });
  },

  getGroupVersion(groupId: number) {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.groupVersionGetByParam({ homeUid, groupId }, { homeUid, groupId });
  },

  updateGroupVersion(groupId: number, ver: number) {
    return HomeApiV5Table.groupVersionUpdate({ homeUid: AppGlobals.UUID, groupId }, { ver });
  },

  /** The entry at position i belongs to group i. */
  getGroupVersionList() {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.groupVersionList({ homeUid }, { homeUid });
  },
};
