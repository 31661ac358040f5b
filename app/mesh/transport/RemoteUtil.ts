import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { perHome } from '../../core/lifetimes';
import { isIos } from '../../platform/os';
import { QxBleApi } from '../QxBleApi';
import { GatewayAppProtocol } from './GatewayAppProtocol';
import { PingUtil } from './PingUtil';
import { hasLanBroker, isOnCloud, isOnLan, setTransport } from './transport';

/** The screens' access to the transport between phone and mesh. */
export const RemoteUtil = perHome(() => ({
  /** The home gateway can be reached on the LAN. */
  GET_ADVANCE_SCHEDULE_BY_GATEWAY: false,
}), {
  /** True if no LAN broker is connected, so also when the cloud is the transport. */
  get IS_CONNECT_BY_BLE(): boolean {
    return !hasLanBroker();
  },
  /** False only when the cloud is the transport. */
  get SET_DATA_TRANSMIT_BY_BLE(): boolean {
    return !isOnCloud();
  },
  /** False only while the LAN broker carries the frames. */
  get MQTT_SET_DATA_TRANSMIT_BY_BLE(): boolean {
    return !isOnLan();
  },

  /** A service provider is managing a customer's home remotely. */
  IS_PROVIDER_REMOTE: false,
  /** "on" or "off". */
  BLE_MANAGER_STATE: 'on',
  /** Always true: devices are addressed by their Bluetooth address. */
  SEND_DATA_BY_MAC: true as const,

  /** Selects whether the phone sends over Bluetooth or through a broker: the one on the LAN if connected, else the cloud's. */
  setDataTransmitByBLE(byBluetooth: boolean): void {
    if (!hasLanBroker()) return setTransport(byBluetooth ? 'bluetooth' : 'cloud');
    setTransport(byBluetooth ? 'bluetoothBesideLan' : 'lan');
    if (byBluetooth) return;
    // The phone may have lost its Bluetooth connection to the mesh by now, which no longer matters.
    if (AppGlobals.JOIN_MESH !== 1) events.emit('mesh_status', 1);
    pingWaitingMeshes();
  },

  /** Passes a frame that was received remotely to the bridge. */
  appLayerRecvData(frame: number[]): void {
    QxBleApi.appLayerRecvData(frame);
  },

  appLayerRecvDataByMeshId(frame: number[], meshId: string): void {
    QxBleApi.appLayerRecvDataMeshId(frame, meshId);
  },

  setDevicesNum(count: number): void {
    QxBleApi.setDeviceNum(count);
  },

  /** Only the iOS bridge needs this. */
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
