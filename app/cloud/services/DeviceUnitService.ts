import { AppGlobals } from '../../core/AppGlobals';
import type {
  DeviceUnitCreateReqImpl, DeviceUnitGroupListReqParamsImpl, DeviceUnitListReqParamsImpl, DeviceUnitsDeleteReqImpl, DeviceUnitUpdateReqImpl,
} from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** The units of the current home's devices and the groups that each belongs to. */
export const DeviceUnitService = {
  createDeviceUnit(bdAddr: string, unit: DeviceUnitCreateReqImpl) {
    return HomeApiV5Table.deviceUnitCreate({ homeUid: AppGlobals.UUID, bdAddr }, unit);
  },

  /** `attr` is replaced whole: read the unit first to change one of its settings. */
  updateDeviceUnit(bdAddr: string, unit: number, changes: DeviceUnitUpdateReqImpl) {
    return HomeApiV5Table.deviceUnitUpdate({ homeUid: AppGlobals.UUID, bdAddr, unit }, changes);
  },

  getDeviceUnit(bdAddr: string, unit: number) {
    return HomeApiV5Table.deviceUnitGetByParam({ homeUid: AppGlobals.UUID, bdAddr, unit });
  },

  getDeviceUnitList(query: DeviceUnitListReqParamsImpl) {
    return HomeApiV5Table.deviceUnitList({ homeUid: query.homeUid }, query);
  },

  createDeviceUnitGroup(bdAddr: string, unit: number, groupId: number) {
    return HomeApiV5Table.deviceUnitGroupCreate({ homeUid: AppGlobals.UUID, bdAddr, unit }, { groupId });
  },

  /** The unit belongs to these groups and no others from now on. */
  updateDeviceUnitGroups(bdAddr: string, unit: number, groupIds: number[]) {
    return HomeApiV5Table.deviceUnitGroupUpdate({ homeUid: AppGlobals.UUID, bdAddr, unit }, { groupIds });
  },

  getDeviceUnitGroupList(query: DeviceUnitGroupListReqParamsImpl) {
    return HomeApiV5Table.deviceUnitGroupList({ homeUid: query.homeUid }, query);
  },

  deleteDeviceUnits(units: DeviceUnitsDeleteReqImpl) {
    return HomeApiV5Table.deviceUnitsDelete({ homeUid: AppGlobals.UUID }, units);
  },
};
