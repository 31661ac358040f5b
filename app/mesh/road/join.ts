import { AppGlobals } from '../../core/AppGlobals';
import { isUnset } from '../../core/ConfigStore';
import { forgetMesh } from '../../core/lifetimes';
import { log } from '../../core/log';
import { QxBleApi } from '../QxBleApi';
import { MeshState } from '../QxBleApi/meshState';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { isOnLan, takeRoad } from './road';

/** The way into a mesh. The bridge reports how it went as `onMeshStatus`. */

const JOIN_DELAY_MS = 500;

let pendingJoin: ReturnType<typeof setTimeout> | undefined;
let awaitsGateway = false;
/** The bridge, for the mesh that was chosen last. Where a broker leads there it is not. */
let isAsked = false;

let hasLeft = false;

/** Until the phone is on its way into another mesh, the bridge can only tell of the one that it has left. */
export const isBehind = (status: number): boolean => hasLeft && isUnset(AppGlobals.MESH_ID) && status === MeshState.JOINED;

/** Also one that is still being joined. */
export function leaveMesh(): void {
  cancelPendingJoin();
  hasLeft = true;
  QxBleApi.exitNet();
  QxBleApi.API_clear_list();
}

/** Being back where one was is no news. */
let isComingBack = false;

export function comeBack(): void {
  isComingBack = true;
}

/** Whether the person shall read that the mesh is reached now. */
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
 * How the way into the mesh that was chosen last ends. What the bridge tells before it is asked for that one is about
 * the mesh before; only a phone that waits for a gateway may get in by itself.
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

/** Someone who taps through several networks joins only the last one. */
export function joinSoon(join: () => void): void {
  joinAfter(JOIN_DELAY_MS, () => {
    // A gateway's broker may have connected meanwhile.
    if (isOnLan()) takeRoad('bluetooth');
    join();
  });
}

/** The last resort of a phone that waits for a gateway. Any other way into a mesh ends the wait. */
export function joinUnlessReached(withinMs: number, join: () => void): void {
  joinAfter(withinMs, () => AppGlobals.JOIN_MESH !== 1 && join());
  awaitsGateway = true;
}

/** Makes it the current mesh: its id and password always belong together. */
export function nameMesh(meshId: string | number, password: string): void {
  const id = String(meshId);
  Object.assign(AppGlobals, { MESH_ID: id, USING_NET: id, MESH_PWD: password, USING_PWD: password } satisfies Partial<typeof AppGlobals>);
}

/** Nothing of the mesh before counts in this one, and its first ping shows how far it is. */
export function beginMesh(): void {
  hasLeft = false;
  forgetMesh();
  PingUtil.IS_FIRST_JOIN_MESH = true;
  AppGlobals.IS_FIRST_JOIN_SYNC_GATEWAY = true;
}

export function joinMesh(meshId: string, password: string, name: string, byBluetooth: boolean): void {
  log('MeshUtil joinMesh:', meshId, name);
  takeRoad(byBluetooth ? 'bluetooth' : 'cloud');
  joinSoon(() => joinNow(meshId, password, name, byBluetooth));
}

/** For a way that nobody chooses by a tap. The caller has taken the road. */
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
