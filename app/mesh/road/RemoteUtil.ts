import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { perHome } from '../../core/lifetimes';
import { isIos } from '../../platform/os';
import { QxBleApi } from '../QxBleApi';
import { GatewayAppProtocol } from './GatewayAppProtocol';
import { PingUtil } from './PingUtil';
import { hasLanBroker, isOnCloud, isOnLan, takeRoad } from './road';

/** What screens ask and tell of the road to the mesh. */
export const RemoteUtil = perHome(() => ({
  /** The home gateway answers on the LAN. */
  GET_ADVANCE_SCHEDULE_BY_GATEWAY: false,
}), {
  /** No broker on the LAN is connected: true on the cloud road too. */
  get IS_CONNECT_BY_BLE(): boolean {
    return !hasLanBroker();
  },
  /** False only on the cloud road. */
  get SET_DATA_TRANSMIT_BY_BLE(): boolean {
    return !isOnCloud();
  },
  /** False only while the broker on the LAN carries the frames. */
  get MQTT_SET_DATA_TRANSMIT_BY_BLE(): boolean {
    return !isOnLan();
  },

  /** A service provider manages a customer's home from afar. */
  IS_PROVIDER_REMOTE: false,
  /** "on" or "off". */
  BLE_MANAGER_STATE: 'on',
  /** Never changes: devices go by their Bluetooth address. */
  SEND_DATA_BY_MAC: true as const,

  /** Has the phone send by itself, or the broker that is there: the one on the LAN, else the cloud's. */
  setDataTransmitByBLE(byBluetooth: boolean): void {
    if (!hasLanBroker()) return takeRoad(byBluetooth ? 'bluetooth' : 'cloud');
    takeRoad(byBluetooth ? 'bluetoothBesideLan' : 'lan');
    if (byBluetooth) return;
    // The phone may have lost its own link by now, which no longer matters.
    if (AppGlobals.JOIN_MESH !== 1) events.emit('mesh_status', 1);
    pingWaitingMeshes();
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
});

function pingWaitingMeshes(): void {
  for (const meshId of GatewayAppProtocol.REPING_MESH) {
    PingUtil.setDataTransmitMeshID(meshId);
    PingUtil.pingDataDelay(AppGlobals.ALL_DEVICES_NUM);
    PingUtil.setDataTransmitMeshID('');
  }
  GatewayAppProtocol.REPING_MESH = [];
}
