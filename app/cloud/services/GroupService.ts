import { AppGlobals } from '../../core/AppGlobals';
import type { GroupCreateReqImpl, GroupGroupCreateReqImpl, GroupListReqParamsImpl, GroupUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** Rooms, their base groups and the user groups inside them. */
export const GroupService = {
  /** Without `groupId` the server gives the new room its id. */
  createGroup(group: GroupCreateReqImpl) {
    return HomeApiV5Table.groupCreate({ homeUid: AppGlobals.UUID }, group);
  },

  updateGroup(groupId: number, changes: GroupUpdateReqImpl) {
    return HomeApiV5Table.groupUpdate({ homeUid: AppGlobals.UUID, groupId }, changes);
  },

  getGroupList(query: GroupListReqParamsImpl) {
    return HomeApiV5Table.groupList({ homeUid: query.homeUid }, query);
  },

  deleteGroup(groupId: number) {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.groupDeleteByParam({ homeUid, groupId }, { homeUid, groupId });
  },

  getGroup(groupId: number) {
    const homeUid = AppGlobals.UUID;
    return HomeApiV5Table.groupGetByParam({ homeUid, groupId }, { homeUid, groupId });
  },

  /** A user group inside the room `parentGroupId`. */
  createParentGroup(group: GroupGroupCreateReqImpl) {
    return HomeApiV5Table.groupGroupCreate({ homeUid: AppGlobals.UUID }, group);
  },
};
