import { RemoteUtil } from '../../mesh/road/RemoteUtil';

/** The phone's own link is the road to the mesh. */
export const isOnBluetooth = (): boolean => RemoteUtil.IS_CONNECT_BY_BLE && RemoteUtil.SET_DATA_TRANSMIT_BY_BLE;
