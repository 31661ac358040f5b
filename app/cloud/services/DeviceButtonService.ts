import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceButtonCreateReqImpl, DeviceButtonUpdateReqImpl } from '../operations';
import { HomeApiV5Table } from './HomeApiV5Table';

/** Identifies a button record. */
export interface DeviceButtonUpdateReqParamsImpl {
  homeUid: string;
  bdAddr: string;
  index: number;
  action: string;
}

/** Names and commands of panel buttons; learnt events of RS-485 modules are kept the same way. */
export const DeviceButtonService = {
  createDeviceButton(bdAddr: string, button: DeviceButtonCreateReqImpl) {
    return HomeApiV5Table.deviceButtonCreate({ homeUid: AppGlobals.UUID, bdAddr }, button);
  },

  updateDeviceButton({ homeUid, bdAddr, index, action }: DeviceButtonUpdateReqParamsImpl, changes: DeviceButtonUpdateReqImpl) {
    return HomeApiV5Table.deviceButtonUpdate({ homeUid, bdAddr, index, action }, changes);
  },

  getDeviceButtonList(bdAddr: string, homeUid: string) {
    return HomeApiV5Table.deviceButtonList({ homeUid }, { bdAddr });
  },
};
