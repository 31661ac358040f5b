import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { QxBleApi } from '../QxBleApi';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';

/** The way into a mesh. The bridge reports how it went as `onMeshStatus`. */

const JOIN_DELAY_MS = 500;

let pendingJoin: ReturnType<typeof setTimeout> | undefined;

export function cancelPendingJoin(): void {
  clearTimeout(pendingJoin);
}

/** Someone who taps through several networks joins only the last one. */
export function joinSoon(join: () => void): void {
  cancelPendingJoin();
  pendingJoin = setTimeout(join, JOIN_DELAY_MS);
}

export function joinMesh(meshId: string, password: string, name: string, byBluetooth: boolean): void {
  log('MeshUtil joinMesh:', meshId, name);
  RemoteUtil.setDataTransmitByBLE(byBluetooth);
  joinSoon(() => {
    QxBleApi.API_clear_list();
    RemoteUtil.setMultiGatewayMeshIDs([]);
    QxBleApi.switchNet(meshId, password, name, byBluetooth);
    QxBleApi.storageEnable(AppGlobals.UUID, true);
    Object.assign(AppGlobals, {
      MESH_ID: meshId,
      USING_NET: meshId,
      MESH_PWD: password,
      USING_PWD: password,
      USING_NAME: name,
      IS_FIRST_JOIN_SYNC_GATEWAY: true,
      ADD_ALL_ROOM_ID: -1,
      ADD_ALL_ROOM_NAME: '',
    } satisfies Partial<typeof AppGlobals>);
    PingUtil.IS_FIRST_JOIN_MESH = true;
    PingUtil.PING_STATUS = 0;
    RemoteUtil.IS_CONNECT_BY_BLE = true;
  });
}

/** How long the devices remember the phone. */
const PRESENCE_SECONDS = 120;

/** Tells every device that this phone is in the mesh. */
export function phoneInMesh(): void {
  QxBleApi.phoneInMesh(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, PRESENCE_SECONDS);
}

/** Writes the mesh's name into every device. */
export function updateMeshName(name: string | undefined): void {
  if (name) QxBleApi.meshNameSetAll(name);
}
