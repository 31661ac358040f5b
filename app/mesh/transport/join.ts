import { AppGlobals } from '../../core/AppGlobals';
import { isUnset } from '../../core/ConfigStore';
import { forgetMesh } from '../../core/lifetimes';
import { log } from '../../core/log';
import { QxBleApi } from '../QxBleApi';
import { MeshState } from '../QxBleApi/meshState';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { isOnLan, setTransport } from './transport';

/** Joining a mesh. The bridge reports the result as `onMeshStatus`. */

const JOIN_DELAY_MS = 500;

let pendingJoin: ReturnType<typeof setTimeout> | undefined;
let awaitsGateway = false;
/** Whether the bridge was asked to join the mesh that was selected last. It isn't if a broker reaches that mesh. */
let isAsked = false;

let hasLeft = false;

/** Until the phone starts to join another mesh, reports of the bridge are still about the one that it has left. */
export const isBehind = (status: number): boolean => hasLeft && isUnset(AppGlobals.MESH_ID) && status === MeshState.JOINED;

/** Also cancels a join in progress. */
export function leaveMesh(): void {
  cancelPendingJoin();
  hasLeft = true;
  QxBleApi.exitNet();
  QxBleApi.API_clear_list();
}

/** When the phone returns to its previous mesh, no message is shown. */
let isComingBack = false;

export function comeBack(): void {
  isComingBack = true;
}

/** Whether to tell the user that the mesh is connected. */
export function isNews(): boolean {
  const isSo = !isComingBack;
  isComingBack = false;
  return isSo;
}

export function cancelPendingJoin(): void {
  clearTimeout(pendingJoin);
  pendingJoin = undefined;
  awaitsGateway = false;
  isAsked = false;
  isComingBack = false;
}

/**
 * Calls `ended` when joining the mesh that was selected last has succeeded or failed. Earlier reports of the bridge are
 * about the previous mesh; only a phone that waits for a gateway may get connected unasked.
 */
export const onJoinEnd = (ended: (status: number) => void): (() => void) => QxBleApi.on('onMeshStatus', status => {
  const { JOINED, JOIN_FAILED, WRONG_PASSWORD } = MeshState;
  const isAbout = isAsked || (status === JOINED && (!pendingJoin || awaitsGateway));
  if (isAbout && ([JOINED, JOIN_FAILED, WRONG_PASSWORD] as number[]).includes(status)) ended(status);
});

function joinAfter(delayMs: number, join: () => void): void {
  cancelPendingJoin();
  pendingJoin = setTimeout(() => {
    hasLeft = false;
    pendingJoin = undefined;
    awaitsGateway = false;
    join();
  }, delayMs);
}

/**
 * Debounced: a user who taps through several networks joins only the last one. A gateway's LAN broker may have connected meanwhile.
 * `staysOnLan`: the phone then doesn't join.
 */
export function joinSoon(join: () => void, staysOnLan = false): void {
  joinAfter(JOIN_DELAY_MS, () => {
    if (isOnLan() && staysOnLan) return;
    if (isOnLan()) setTransport('bluetooth');
    join();
  });
}

/** Fallback for a phone that waits for a gateway. Any other join cancels it. */
export function joinUnlessReached(withinMs: number, join: () => void): void {
  joinAfter(withinMs, () => AppGlobals.JOIN_MESH !== 1 && join());
  awaitsGateway = true;
}

/** Makes this the current mesh. Id and password are always set together. */
export function nameMesh(meshId: string | number, password: string): void {
  const id = String(meshId);
  Object.assign(AppGlobals, { MESH_ID: id, USING_NET: id, MESH_PWD: password, USING_PWD: password } satisfies Partial<typeof AppGlobals>);
}

/** Discards the state of the previous mesh; the first ping in the new one shows its progress. */
export function beginMesh(): void {
  hasLeft = false;
  forgetMesh();
  PingUtil.IS_FIRST_JOIN_MESH = true;
  AppGlobals.IS_FIRST_JOIN_SYNC_GATEWAY = true;
}

export function joinMesh(meshId: string, password: string, name: string, byBluetooth: boolean): void {
  log('MeshUtil joinMesh:', meshId, name);
  setTransport(byBluetooth ? 'bluetooth' : 'cloud');
  joinSoon(() => joinNow(meshId, password, name, byBluetooth));
}

/** For a join that the user didn't start with a tap. The caller has already selected the transport. */
export function joinNow(meshId: string, password: string, name: string, byBluetooth: boolean): void {
  isAsked = true;
  beginMesh();
  nameMesh(meshId, password);
  AppGlobals.USING_NAME = name;
  QxBleApi.API_clear_list();
  RemoteUtil.setMultiGatewayMeshIDs([]);
  QxBleApi.switchNet(meshId, password, name, byBluetooth);
  QxBleApi.storageEnable(AppGlobals.UUID, true);
}

/** How long devices remember the phone. */
const PRESENCE_SECONDS = 120;

/** Tells every device that this phone is in the mesh. */
export function phoneInMesh(): void {
  QxBleApi.phoneInMesh(AppGlobals.BROADCAST_ADDR, AppGlobals.UNIT_MASK_ALL, PRESENCE_SECONDS);
}

/** Writes the mesh's name into every device. */
export function updateMeshName(name: string | undefined): void {
  if (name) QxBleApi.meshNameSetAll(name);
}
