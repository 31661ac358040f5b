import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** The devices of the current home, one record for each node of its meshes, and the home's gateways. */
export const DeviceUtil = {
  createDevice(bdAddr: string, name: string, appId: number, pid: number, cid: number, units: number, version: string, meshId: string) {
    return HomeApiV5Table.deviceCreate({ homeUid: AppGlobals.UUID }, { bdAddr, name, pid, cid, appId, units, version, meshId });
  },

  updateDevice(bdAddr: string, changes: DeviceUpdateReqImpl) {
    return HomeApiV5Table.deviceUpdate({ homeUid: AppGlobals.UUID, bdAddr }, changes);
  },

  getDevices() {
    return HomeApiV5Table.deviceList({ homeUid: AppGlobals.UUID });
  },

  getMeshDevices(meshId: string) {
    return HomeApiV5Table.deviceList({ homeUid: AppGlobals.UUID }, { meshId });
  },

  deleteDevice(bdAddr: string) {
    return HomeApiV5Table.deviceDeleteByParam({ homeUid: AppGlobals.UUID, bdAddr });
  },

  getDevice(bdAddr: string) {
    return HomeApiV5Table.deviceGetByParam({ homeUid: AppGlobals.UUID, bdAddr });
  },

  /** Asks for any home; the query names the current one all the same, as the server expects. */
  getHomeGatewayList(homeUid: string) {
    return HomeApiV5Table.homeGatewayList({ homeUid }, { homeUid: AppGlobals.UUID });
  },
};
