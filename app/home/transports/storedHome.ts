import { getLoginAuthority, knownRole } from '../../cloud/HttpUtil/home';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import type { MeshRecord } from '../../core/types/cloud';
import { withTimeout } from '../../core/withTimeout';
import { QxBleApi } from '../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { beginMesh, joinMesh, joinNow, joinUnlessReached, nameMesh } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { setTransport } from '../../mesh/transport/transport';
import { syncGroupsVersion } from '../configuration/configurationGroups';
import { joinMeshSyncData } from '../data/homeDataSync';
import { HomeMeshService } from './HomeMeshService';
import { mqttStart } from './MultiMqttClientUtil/operations';

/** Timeout for loading a home's meshes. */
const LIST_MS = 1000;
const BROKER_POLL_MS = 100;
const BROKER_POLLS = 40;
/** Timeout for the home's gateway, on the LAN or through the cloud. */
const GATEWAY_MS = 8000;

export const hasStoredHome = (): boolean => !isUnset(ConfigStore.getValue('homeUid')) && !isUnset(ConfigStore.getValue('using'));

/** Without a device there is no mesh that the phone could join. */
export const isWithoutDevices = (): boolean => readHome('homeDevice')?.devices.length === 0;

export function forgetStoredHome(): void {
  ConfigStore.putValue('homeUid', '0');
  ConfigStore.putValue('using', '0');
}

/** Takes up the stored home and mesh, if the account's home list has them. */
export function adoptStoredHome(): boolean {
  const using = String(ConfigStore.getValue('using'));
  const home = hasStoredHome() ? AppGlobals.HOME_LIST.find(({ uuid }) => uuid === ConfigStore.getValue('homeUid')) : undefined;
  if (!home) return false;
  Object.assign(AppGlobals, { UUID: home.uuid, MESH_ID: using, USING_NAME: home.name, USING_HOME_NAME: home.name, AUTHORITY: knownRole(home.uuid) });
  const mesh = home.homes.find(({ meshId }) => String(meshId) === using);
  if (mesh) nameMesh(mesh.meshId, mesh.password);
  return true;
}

/** The meshes from the account's list of homes. That lacks their ids on the server, which the records of their devices have. */
function knownMeshes(homeUid: string): MeshRecord[] {
  const meshes = AppGlobals.HOME_LIST.find(({ uuid }) => uuid === homeUid)?.homes ?? [];
  const uids = new Map(readHome('homeDevice', homeUid)?.devices.map(({ meshId, homeMeshUid }) => [String(meshId), homeMeshUid]));
  return meshes.map(({ meshId, password, name }) => ({ homeUid, meshId: String(meshId), pwd: password, name, uid: uids.get(String(meshId)) ?? '' }));
}

const keysOf = (meshs: MeshRecord[]): string => meshs.map(({ meshId, pwd }) => `${meshId} ${pwd}`).sort().join();

/** Joins the current mesh of a home and loads the home's data. If the meshes are known, the phone joins without waiting for the server. */
export async function enterHome(home: string): Promise<void> {
  // Until the role is known, the user can't change anything.
  if (AppGlobals.AUTHORITY === AppGlobals.OTHER) void getLoginAuthority();
  const known = knownMeshes(home);
  if (known.length) enterMeshes(home, known);
  const { error, meshs } = await HomeMeshService.getHomeMeshList(home);
  // The user may have gone to another home or to the demo home meanwhile.
  if (error || !meshs?.length || AppGlobals.UUID !== home || isDemo()) return;
  if (keysOf(meshs) === keysOf(known)) noteMeshes(meshs);
  else enterMeshes(home, meshs);
}

/**
 * Finds the meshes of a home that the user wants to enter. If the phone is in no home that it could stay in, or if the server fails
 * or is slow, the known ones are used. If it refuses, its error is returned.
 */
export async function findMeshes(home: string): Promise<{ error?: string | null; meshs?: MeshRecord[] }> {
  const known = knownMeshes(home);
  if (known.length && isUnset(AppGlobals.UUID)) return { meshs: known };
  const asked = HomeMeshService.getHomeMeshList(home);
  if (!known.length) return asked;
  const reply = await withTimeout(LIST_MS, asked);
  const isRefused = reply?.error && !reply.failure;
  return isRefused || reply?.meshs?.length ? reply : { meshs: known };
}

/** For use without the cloud. Joins the last mesh over Bluetooth; a gateway on the LAN may take over. */
export function joinStoredMesh(): void {
  const { UUID, MESH_ID, USING_PWD, USING_NAME } = AppGlobals;
  // Needed to recognise the gateway as the home's own.
  AppGlobals.HOME_MESH_LIST = knownMeshes(UUID);
  void joinMeshSyncData();
  joinMesh(String(MESH_ID), USING_PWD, USING_NAME, true);
}

/** Stores the home's meshes. Returns the current one, or else the first. */
function noteMeshes(meshs: HomeMesh[]): HomeMesh {
  AppGlobals.HOME_MESH_LIST = meshs;
  const current = meshs.find(({ meshId }) => String(meshId) === String(AppGlobals.MESH_ID)) ?? meshs[0];
  AppGlobals.MESH_UID = current.uid;
  return current;
}

/** Enters the current one of the home's meshes, or else the first. With `broker`, only the gateway at that address is used. */
export function enterMeshes(home: string, meshs: HomeMesh[], broker?: string): void {
  const current = noteMeshes(meshs);
  nameMesh(current.meshId, current.pwd);
  ConfigStore.putValue('using', String(current.meshId));
  void joinMeshSyncData();
  if (meshs.length === 1) joinMesh(String(current.meshId), current.pwd, AppGlobals.USING_NAME, true);
  else enterByGateway(current, home, broker);
  void syncGroupsVersion(current.meshId);
  RemoteUtil.setMultiGatewayMeshIDs(meshs);
}

/** A home with several meshes is reached through its gateway. The phone joins one by Bluetooth only where no gateway answers. */
function enterByGateway({ meshId, pwd, name }: HomeMesh, home: string, broker?: string): void {
  beginMesh();
  if (broker) {
    mqttStart(broker);
  } else {
    joinUnlessReached(GATEWAY_MS, () => {
      if (RemoteUtil.BLE_MANAGER_STATE === 'off' || isDemo()) return;
      setTransport('bluetooth');
      // Without delay, so that a gateway that answers right after this isn't lost again.
      joinNow(String(meshId), pwd, AppGlobals.USING_NAME, true);
    });
    findBroker(home, BROKER_POLLS);
  }
  QxBleApi.API_set_mesh_info(String(meshId), pwd, name, true);
  // Until the gateway is found on the LAN.
  setTransport('cloud');
}

/** The address of the home's own broker, once the search of the LAN has found it. */
export function brokerOnLan(home: string): string | undefined {
  const gateway = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === home);
  return gateway && `mqtt://${gateway.hostName}:${gateway.port}`;
}

let brokerSearch: ReturnType<typeof setTimeout> | undefined;

/** Polls, as the search of the LAN may find the gateway a little later. Entering a home again restarts this. */
function findBroker(home: string, polls: number): void {
  clearTimeout(brokerSearch);
  if (AppGlobals.UUID !== home || isDemo()) return;
  const broker = brokerOnLan(home);
  if (broker) mqttStart(broker);
  else if (polls > 1) brokerSearch = setTimeout(() => findBroker(home, polls - 1), BROKER_POLL_MS);
}

/**
 * Stores the address of the home's gateway. `asked`: a request that was sent before. Empty if there is no gateway, undefined if the
 * cloud doesn't answer.
 */
export async function readHomeGateway(home: string, asked = DeviceUtil.getHomeGatewayList(home)): Promise<string | undefined> {
  const reply = await asked;
  if (reply.error || AppGlobals.UUID !== home) return undefined;
  const { bdAddr = '' } = reply.homeGateways?.[0] ?? {};
  if (bdAddr) {
    AppGlobals.HOMEKIT_BTADDR = bdAddr;
    ConfigStore.putValue(homeKey(home, 'homeKitBtAddr'), bdAddr);
  }
  return bdAddr;
}

/** Finds the home's gateway. The start screen then checks whether the phone has to use it. */
export async function findHomeGateway(home: string, asked?: ReturnType<typeof DeviceUtil.getHomeGatewayList>): Promise<void> {
  const address = await readHomeGateway(home, asked);
  if (address !== undefined) events.emit('get_gate_way_btAddr', address ? 1 : 0);
}
