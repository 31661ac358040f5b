import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import type { MeshRecord } from '../../core/types/cloud';
import { QxBleApi } from '../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../mesh/road/GatewayAppProtocol';
import { beginMesh, joinMesh, nameMesh } from '../../mesh/road/join';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { takeRoad } from '../../mesh/road/road';
import { syncGroupsVersion } from '../configuration/configurationGroups';
import { joinMeshSyncData } from '../data/homeDataSync';
import { HomeMeshService } from './HomeMeshService';
import { mqttStart } from './MultiMqttClientUtil/operations';

const BROKER_POLL_MS = 100;
const BROKER_POLLS = 40;

export const hasStoredHome = (): boolean => !isUnset(ConfigStore.getValue('homeUid')) && !isUnset(ConfigStore.getValue('using'));

export function forgetStoredHome(): void {
  ConfigStore.putValue('homeUid', '0');
  ConfigStore.putValue('using', '0');
}

/** Takes up the stored home and mesh, if the account's home list has them. */
export function adoptStoredHome(): boolean {
  const using = String(ConfigStore.getValue('using'));
  const home = hasStoredHome() ? AppGlobals.HOME_LIST.find(({ uuid }) => uuid === ConfigStore.getValue('homeUid')) : undefined;
  if (!home) return false;
  Object.assign(AppGlobals, { UUID: home.uuid, MESH_ID: using, USING_NAME: home.name, USING_HOME_NAME: home.name });
  const mesh = home.homes.find(({ meshId }) => String(meshId) === using);
  if (mesh) nameMesh(mesh.meshId, mesh.password);
  return true;
}

/** Goes into the current mesh of a home and loads the home's data. */
export async function enterHome(home: string): Promise<void> {
  const reply = await HomeMeshService.getHomeMeshList(home);
  // The person may have gone to another home or to the virtual one meanwhile.
  if (AppGlobals.UUID !== home || isDemo()) return;
  if (!reply.error) {
    if (reply.meshs?.length) enterMeshes(home, reply.meshs);
  } else if (reply.failure && AppGlobals.JOIN_MESH !== 1) {
    joinStoredMesh();
  }
}

/** Without the cloud's list of meshes: over Bluetooth into the one that the phone was in last. */
export function joinStoredMesh(): void {
  const { UUID: homeUid, MESH_ID, USING_PWD, USING_NAME, HOME_LIST } = AppGlobals;
  const meshes = HOME_LIST.find(({ uuid }) => uuid === homeUid)?.homes ?? [];
  // By these a gateway on the LAN is known as the home's own.
  AppGlobals.HOME_MESH_LIST = meshes.map(({ meshId, password, name }) => ({ homeUid, meshId, pwd: password, name, uid: '' }));
  void joinMeshSyncData();
  joinMesh(String(MESH_ID), USING_PWD, USING_NAME, true);
}

/** Of the home's meshes the phone takes the current one, or else the first. */
export function enterMeshes(home: string, meshs: MeshRecord[]): void {
  AppGlobals.HOME_MESH_LIST = meshs;
  const current = meshs.find(({ meshId }) => String(meshId) === String(AppGlobals.MESH_ID)) ?? meshs[0];
  nameMesh(current.meshId, current.pwd);
  AppGlobals.MESH_UID = current.uid;
  ConfigStore.putValue('using', String(current.meshId));
  void joinMeshSyncData();
  if (meshs.length === 1) joinMesh(String(current.meshId), current.pwd, AppGlobals.USING_NAME, true);
  else enterByGateway(current, home);
  void syncGroupsVersion(current.meshId);
  RemoteUtil.setMultiGatewayMeshIDs(meshs);
}

/** A home with several meshes is reached through its gateway; the phone joins none by Bluetooth. */
function enterByGateway({ meshId, pwd, name }: MeshRecord, home: string): void {
  beginMesh();
  findBroker(home, BROKER_POLLS);
  QxBleApi.API_set_mesh_info(String(meshId), pwd, name, true);
  // Until the gateway is found on the LAN.
  takeRoad('cloud');
}

let brokerSearch: ReturnType<typeof setTimeout> | undefined;

/** The search of the LAN may find the gateway a little later. Entering a home again begins this anew. */
function findBroker(home: string, polls: number): void {
  clearTimeout(brokerSearch);
  if (AppGlobals.UUID !== home || isDemo()) return;
  const gateway = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === home);
  if (gateway) mqttStart(`mqtt://${gateway.hostName}:${gateway.port}`);
  else if (polls > 1) brokerSearch = setTimeout(() => findBroker(home, polls - 1), BROKER_POLL_MS);
}

/** Notes the home's gateway. The start screen then looks whether the way through it is needed. */
export async function findHomeGateway(home: string, isWanted: () => boolean = () => true): Promise<void> {
  const reply = await DeviceUtil.getHomeGatewayList(home);
  if (reply.error || AppGlobals.UUID !== home || !isWanted()) return;
  const bdAddr = reply.homeGateways?.[0]?.bdAddr;
  if (bdAddr) {
    AppGlobals.HOMEKIT_BTADDR = bdAddr;
    ConfigStore.putValue(homeKey(home, 'homeKitBtAddr'), bdAddr);
  }
  events.emit('get_gate_way_btAddr', bdAddr ? 1 : 0);
}
