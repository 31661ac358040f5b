import { AppGlobals } from '../../core/AppGlobals';
import { isIos } from '../../platform/os';
import { QxBleApi } from '../QxBleApi';
import { GatewayAppProtocol } from './GatewayAppProtocol';
import { PingUtil } from './PingUtil';

/** The road to the mesh: the phone's own Bluetooth, the cloud broker, or the LAN broker of the home's gateways. */
export const RemoteUtil = {
  /** False while a LAN broker is connected and carries the mesh traffic; true on the cloud road too. */
  IS_CONNECT_BY_BLE: true,
  /** False only on the cloud road. */
  SET_DATA_TRANSMIT_BY_BLE: true,
  /** With a LAN broker connected: false while the broker carries the data. */
  MQTT_SET_DATA_TRANSMIT_BY_BLE: true,
  /** The home gateway answers on the LAN. */
  GET_ADVANCE_SCHEDULE_BY_GATEWAY: false,
  /** A service provider manages a customer's home from afar. */
  IS_PROVIDER_REMOTE: false,
  /** "on" or "off". */
  BLE_MANAGER_STATE: 'on',
  SEND_DATA_BY_MAC: true,

  /** False: the bridge hands its frames to the app, which sends them through a broker. */
  setDataTransmitByBLE(byBluetooth: boolean): void {
    const isOnLan = !RemoteUtil.IS_CONNECT_BY_BLE;
    RemoteUtil.SET_DATA_TRANSMIT_BY_BLE = isOnLan || byBluetooth;
    if (isOnLan) RemoteUtil.MQTT_SET_DATA_TRANSMIT_BY_BLE = byBluetooth;
    if (isOnLan && !byBluetooth) QxBleApi.exitNet();
    if (!byBluetooth) QxBleApi.setPhoneVAddr([0, 0, 0, 0]);
    QxBleApi.setDataTransmitByBLE(byBluetooth);
    if (isOnLan && !byBluetooth) pingWaitingMeshes();
  },

  /** Hands a frame that came from far away to the bridge. */
  appLayerRecvData(frame: number[]): void {
    QxBleApi.appLayerRecvData(frame);
  },

  appLayerRecvDataByMeshId(frame: number[], meshId: string): void {
    QxBleApi.appLayerRecvDataMeshId(frame, meshId);
  },

  setDevicesNum(count: number): void {
    QxBleApi.setDeviceNum(count);
  },

  /** Only the iOS bridge wants to know. */
  setMultiGatewayMeshIDs(meshes: readonly { meshId: string }[]): void {
    if (isIos) QxBleApi.setMultiGatewayMeshID(meshes.map(({ meshId }) => meshId));
  },
};

function pingWaitingMeshes(): void {
  for (const meshId of GatewayAppProtocol.REPING_MESH) {
    PingUtil.setDataTransmitMeshID(meshId);
    PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM);
    PingUtil.setDataTransmitMeshID('');
  }
  GatewayAppProtocol.REPING_MESH = [];
}
