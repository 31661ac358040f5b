import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { atEndOf, perMesh } from '../../core/lifetimes';
import { MeshProfileConst } from '../profile';
import { QxBleApi } from '../QxBleApi';
import { hasLanBroker } from './road';

/** Large meshes would flood the link if all answered at once. */
const delays: readonly [upTo: number, delayMs: number][] = [[50, 0], [100, 2000], [150, 3000], [200, 5000], [Infinity, 6000]];

export interface ChangedProduct {
  btAddr: string;
  pid: number;
  /** The device has accepted the new product. */
  isFlag: boolean;
  /** The cloud's records of the device are being made anew. */
  remaking?: {
    /** The person's name for it. */
    name: string;
    group: number[];
    /** Where its units stand among the others, and on the home tab. */
    places: readonly { unit: number; sort: number; quick: boolean }[];
    /** The old records are gone. */
    isDeleted: boolean;
  };
}

export const PingUtil = perMesh(() => ({
  /** Last phase of the ping of all devices. */
  PING_STATUS: 0,
  /** The next paced ping is the first of this mesh, or of this road. */
  IS_FIRST_JOIN_MESH: false,
  IS_FIRST_JOIN_MESH_SHOW_PING_NUM: false,
  /** A device that was just added is being pinged by itself. */
  IS_PING_SINGLE: false,
  PING_SINGLE_BTADDR: '',
  IS_MQTT_PING: false,
  /** New firmware is being sent. */
  IS_OTAING: false,
  /** A person waits for an upgrade: the phone leaves the mesh for it, or loses it while devices restart. */
  IS_POWER_OTA: false,
  CHANGE_PID_MAC: [] as ChangedProduct[],
}), {
  // what `PING_STATUS` comes to
  /** Every device had its time to answer, and the list is on its way. */
  PING_STATUS_FINISH: 1,
  PING_FINISH: 2,

  /** A device that is not in the list is out of reach. Until then it may still answer. */
  isListFinal: (): boolean => PingUtil.PING_STATUS === PingUtil.PING_FINISH,

  /** The list lacks devices that may still answer. */
  awaitsDevices(): boolean {
    const { length } = AppGlobals.ALL_DEVICES;
    return !isDemo() && !PingUtil.isListFinal() && (!length || length < AppGlobals.ALL_DEVICES_NUM);
  },

  /** A scanning screen is open: coming back from the camera is no return to the app. */
  SCAN_QR_BY_BACK: false,

  /** For whoever pings because a count of devices has come: the first ping shows how far it is, and takes the longer delay too. */
  showFirstPing(): void {
    if (!PingUtil.IS_FIRST_JOIN_MESH) return;
    PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    PingUtil.IS_FIRST_JOIN_MESH = false;
  },

  /** Pings every device, later in a larger mesh. */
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

  /** Names the mesh that the next remote operations address; "" names none. */
  setDataTransmitMeshID(meshId: string): void {
    QxBleApi.setDataTransmitMeshID(meshId);
  },
});

// It would vouch for the devices of another mesh.
atEndOf('mesh', () => ConfigStore.putValue('fingerPrint', '0'));
