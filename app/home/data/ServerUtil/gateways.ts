import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { gateWayGet } from '../../../cloud/HttpUtil/gateway';
import { newGet as httpNewGet } from '../../../cloud/HttpUtil/retrying';
import { fillPath } from '../../../cloud/operations/operation';
import { reply } from '../../../cloud/replies';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { sameMeshCheck } from '../../../core/conditions';
import { ConfigStore, homeKey } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { readHome } from '../../../core/homeDocuments';
import { atEndOf } from '../../../core/lifetimes';
import { key, list, maybe, record, text } from '../../../core/shape';
import type { DeviceRecord, HomeGateway } from '../../../core/types/cloud';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { ControlUtil } from '../../../mesh/transport/gatewayFirmware';
import { loadAreas } from '../../lists/RoomDataUtil/rooms';
import { AdvanceSceneUtil } from '../../scenes/AdvanceSceneUtil';
import { loadHomeDevices } from './lists';

/** Finds the gateway that serves the home, and its address on the LAN. */

/** `ip` is dotted text, empty while the gateway has reported none. */
const addresses = reply({ gatewayS: list(record<{ bdAddr: string; ip?: string; version: string }>({ bdAddr: key, ip: maybe(text), version: text })) });

const withHome = (address: string, homeUid = AppGlobals.UUID, meshId = AppGlobals.MESH_ID) =>
  `${address}?homeUid=${encodeURIComponent(homeUid)}&meshId=${encodeURIComponent(meshId)}`;

const readAddresses = (homeUid?: string, meshId?: string) => httpNewGet(withHome(`${AppGlobals.BASE_URL}skyfern-api/v1/gatewayS`, homeUid, meshId), addresses);

/** LAN address of the gateway of another home, as the cloud knows it. */
export async function findGatewayIp(homeUid: string, meshId: string): Promise<string | undefined> {
  const outcome = await readAddresses(homeUid, meshId);
  return outcome.ok ? outcome.reply.gatewayS?.find(({ ip }) => ip)?.ip : undefined;
}

/** The gateway's system version from the cloud, for phones that can't reach the gateway itself. */
export async function findGatewayVersion(address: string): Promise<string> {
  const outcome = await readAddresses();
  return (outcome.ok && outcome.reply.gatewayS?.find(({ bdAddr, ip }) => bdAddr === address && ip)?.version) || '';
}

type Gateways = ReturnType<typeof DeviceUtil.getHomeGatewayList>;

let early: { home: string; asked: Gateways } | undefined;
atEndOf('home', () => {
  early = undefined;
});

/** Called while the user enters a home, before its data is loaded. Loading then uses the same response. */
export function askHomeGateway(home: string): Gateways {
  early = { home, asked: DeviceUtil.getHomeGatewayList(home) };
  return early.asked;
}

export const askedHomeGateway = (home: string): Gateways | undefined => (early?.home === home ? early.asked : undefined);

export async function getIpByServerByProvider(asked = DeviceUtil.getHomeGatewayList(AppGlobals.UUID)): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const reply = await asked;
  if (reply.error || !reply.homeGateways?.length || !isSameMesh()) return;
  await getIpByServer(...reply.homeGateways.map(({ bdAddr }) => bdAddr));
}

/** Uses the first gateway with a known IP address. The one that already serves the home comes first, so that both its addresses match. */
export async function getIpByServer(...gateways: string[]): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const outcome = await readAddresses();
  if (!outcome.ok || !isSameMesh()) return;
  const known = [AppGlobals.HOMEKIT_BTADDR, ...gateways].flatMap(address => outcome.reply.gatewayS?.find(({ bdAddr, ip }) => bdAddr === address && ip) ?? []);
  if (!known.length) return;
  const [{ bdAddr: address, ip = '' }] = known;
  AppGlobals.HOMEKIT_IP = ip;
  AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = address;
  AdvanceSceneConstants.IS_DYNAMIC_SCENE_BLE = true;
  void loadAreas();
  void readGatewayVersion(address);
  events.emit('gate_way_ip', 1);
  void AdvanceSceneUtil.getOldData();
}

async function readGatewayVersion(btAddr: string): Promise<void> {
  const document = readHome('homeDevice') ?? (await loadHomeDevices());
  if (document) ControlUtil.getGatewayVersion(document, btAddr);
}

type Bound = 'yes' | 'no' | 'unknown';

/** 'unknown' if the server doesn't answer or the user has left the home; the search then ends. */
async function isBound(address: string, isSameMesh: () => boolean): Promise<Bound> {
  const outcome = await httpNewGet(`${withHome(AppGlobals.BIND_GATEWAY)}&gwBdAddr=${encodeURIComponent(address)}`);
  if (!isSameMesh() || (!outcome.ok && outcome.reply === undefined && outcome.status === undefined)) return 'unknown';
  return outcome.ok ? 'yes' : 'no';
}

/** Takes the address of the first gateway that is bound to the home and known to the broker. */
export async function getHomeKitBtAddrByProvider(gateways: HomeGateway[], start: number): Promise<void> {
  const isSameMesh = sameMeshCheck();
  for (const { bdAddr } of gateways.slice(start)) {
    const bound = await isBound(bdAddr, isSameMesh);
    if (bound === 'unknown') return;
    if (bound === 'no') continue;
    const path = fillPath('mqtt/gateway/v1/gwBdAddr/:bdAddr', { bdAddr });
    const registered = path && (await httpNewGet<{ exist: boolean }>(AppGlobals.BASE_URL + path));
    if (!isSameMesh()) return;
    if (registered && registered.ok && registered.reply.exist === true) return getIpByServer(bdAddr);
  }
}

/** Notes the first gateway that is bound to the home, as its HomeKit or its Wi-Fi gateway. */
export async function getGateWayBtAddr(gateways: DeviceRecord[], start: number): Promise<void> {
  const isSameMesh = sameMeshCheck();
  for (const { bdAddr, pid, cid } of gateways.slice(start)) {
    const bound = await isBound(bdAddr, isSameMesh);
    if (bound === 'unknown') return;
    if (bound === 'no') continue;
    if (DeviceFunctionByPidCidUtil.isHomekitGateway(pid, cid)) {
      AppGlobals.HOMEKIT_BTADDR = bdAddr;
      ConfigStore.putValue(homeKey(AppGlobals.UUID, 'homeKitBtAddr'), bdAddr);
    } else if (AppGlobals.GATE_WAY_WIFI_PID.includes(pid)) {
      AppGlobals.WIFI_GATE_WAY_BTADDR = bdAddr;
      ConfigStore.putValue(homeKey(AppGlobals.UUID, 'wifiBtAddr'), bdAddr);
    }
    return events.emit('get_gate_way_btAddr', 1);
  }
  events.emit('get_gate_way_btAddr', 0);
}

/** Asks a gateway found on the LAN which home it serves, and takes it when it is this one. */
export async function getGateWayHomeUid(ip: string): Promise<void> {
  const outcome = await gateWayGet<{ homeUid?: string }>(`http://${ip}:8070/uart/v2/HomeUid`);
  if (outcome.ok && outcome.reply.homeUid && outcome.reply.homeUid === AppGlobals.UUID) AppGlobals.HOMEKIT_IP = ip;
}
