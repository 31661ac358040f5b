import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { atEndOf, perMesh } from '../../core/lifetimes';
import { MeshProfileConst } from '../profile';
import { QxBleApi } from '../QxBleApi';
import { hasLanBroker } from './transport';

/** Delay of a ping by number of devices: a large mesh would flood the link if all answered at once. */
const delays: readonly [upTo: number, delayMs: number][] = [[50, 0], [100, 2000], [150, 3000], [200, 5000], [Infinity, 6000]];

export interface ChangedProduct {
  btAddr: string;
  pid: number;
  /** The device has accepted the new product. */
  isFlag: boolean;
  /** Set while the device's cloud records are being recreated. */
  remaking?: {
    /** Name given by the user. */
    name: string;
    group: number[];
    /** Sort order of its units, and whether they are on the home tab. */
    places: readonly { unit: number; sort: number; quick: boolean }[];
    /** The old records have been deleted. */
    isDeleted: boolean;
  };
}

export const PingUtil = perMesh(() => ({
  /** Last phase of the ping of all devices. */
  PING_STATUS: 0,
  /** The next delayed ping is the first for this mesh or transport. */
  IS_FIRST_JOIN_MESH: false,
  IS_FIRST_JOIN_MESH_SHOW_PING_NUM: false,
  /** A newly added device is being pinged individually. */
  IS_PING_SINGLE: false,
  PING_SINGLE_BTADDR: '',
  IS_MQTT_PING: false,
  /** A firmware update is being sent. */
  IS_OTAING: false,
  /** The user is waiting for a firmware update. The phone leaves the mesh for it, or loses it while devices restart. */
  IS_POWER_OTA: false,
  CHANGE_PID_MAC: [] as ChangedProduct[],
}), {
  // final values of `PING_STATUS`
  /** Every device had time to answer, and the list is about to arrive. */
  PING_STATUS_FINISH: 1,
  PING_FINISH: 2,

  /** Whether a device missing from the list is out of reach. Until then it may still answer. */
  isListFinal: (): boolean => PingUtil.PING_STATUS === PingUtil.PING_FINISH,

  /** Whether the list lacks devices that may still answer. */
  awaitsDevices(): boolean {
    const { length } = AppGlobals.ALL_DEVICES;
    return !isDemo() && !PingUtil.isListFinal() && (!length || length < AppGlobals.ALL_DEVICES_NUM);
  },

  /** A scanning screen is open, so coming back from the camera doesn't count as returning to the app. */
  SCAN_QR_BY_BACK: false,

  /** Call this before a ping that follows a device count: the first ping then shows its progress, and also takes the longer delay. */
  showFirstPing(): void {
    if (!PingUtil.IS_FIRST_JOIN_MESH) return;
    PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    PingUtil.IS_FIRST_JOIN_MESH = false;
  },

  /** Pings every device, with a longer delay in a larger mesh. */
  pingDataDelay(deviceCount: number): void {
    if (PingUtil.IS_OTAING) return;
    const [, base] = delays.find(([upTo]) => deviceCount <= upTo)!;
    const delayMs = PingUtil.IS_FIRST_JOIN_MESH ? base : 2 * base;
    PingUtil.IS_FIRST_JOIN_MESH = false;
    if (!hasLanBroker() || AppGlobals.REPLACE_BTADDR) QxBleApi.API_clear_list();
    QxBleApi.pingDelay(AppGlobals.BROADCAST_ADDR, isVisitor() ? MeshProfileConst.PING_TYPE_NORMAL : MeshProfileConst.PING_TYPE_SHORT, delayMs);
    PingUtil.IS_MQTT_PING = true;
    PingUtil.getFingerPrint();
  },

  getFingerPrint(): void {
    QxBleApi.apiGetFingerPrint();
  },

  /** Selects the mesh for the next remote operations; "" selects none. */
  setDataTransmitMeshID(meshId: string): void {
    QxBleApi.setDataTransmitMeshID(meshId);
  },
});

// The fingerprint is only valid for the devices of one mesh.
atEndOf('mesh', () => ConfigStore.putValue('fingerPrint', '0'));
