import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceSensorCreateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** What each sensor does to its targets, one record for each sensor unit and target. */
export const DeviceSensorService = {
  createDeviceSensor(bdAddr: string, action: DeviceSensorCreateReqImpl) {
    return HomeApiV5Table.deviceSensorCreate({ homeUid: AppGlobals.UUID, bdAddr }, action);
  },

  getDeviceSensorList(bdAddr: string, unit: number, homeUid: string) {
    return HomeApiV5Table.deviceSensorList({ homeUid }, { bdAddr, unit });
  },

  deleteDeviceSensor(uid: string) {
    return HomeApiV5Table.sensorDelete({ uid });
  },

  /** The actions of every sensor of the home. */
  getSensorList() {
    return HomeApiV5Table.deviceSensorList({ homeUid: AppGlobals.UUID });
  },
};
