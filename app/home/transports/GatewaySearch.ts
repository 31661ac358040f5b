import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOnLan } from '../../mesh/transport/transport';
import { discovery, type LanService } from '../../platform/discovery';
import { isAndroid } from '../../platform/os';
import type { GatewayTransports } from './GatewayTransports';
import { HomeMeshService } from './HomeMeshService';
import { isChosen, isConnected } from './MultiMqttClientUtil/operations';
import { brokerOnLan } from './storedHome';
import type { TransportsPage } from './TransportsPage';

const RESTART_MS = 20_000;
const NEW_GATEWAY_MS = 5000;
const BROKER_PORT = 1883;

/** Finds the brokers of gateways on the LAN; each is named after the home that it serves. */
export class GatewaySearch {
  private stopSearch = () => {};
  private isFollowing = false;

  constructor(private readonly page: TransportsPage, private readonly gateway: GatewayTransports) {}

  listen(): void {
    this.page.on('mesh_status', status => status !== 1 && isOnLan() && void this.follow());
    this.page.on('search_dnssd', () => this.searchDnssd());
    this.page.on('add_homeKit', value => {
      if (value !== 1) return;
      this.searchDnssd();
      this.page.after('newGateway', NEW_GATEWAY_MS, () => this.connectMqtt());
    });
    this.page.addCleanup(() => this.stopSearch());
  }

  searchDnssd(): void {
    if (isAndroid && isUnset(ConfigStore.getValue('firstUsing'))) return;
    this.stopSearch();
    this.stopSearch = discovery.search(service => this.found(service));
    this.page.after('search', RESTART_MS, () => {
      if (!hasLanBroker()) this.searchDnssd();
    });
  }

  private found(service: LanService): void {
    if (service.hostName.includes(':')) return;
    const known = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === service.name);
    // A gateway with a cable and Wi-Fi has two addresses. The phone only changes to the new one if the old one doesn't answer.
    const isMoved = !!known && !isConnected() && (known.hostName !== service.hostName || known.port !== service.port);
    if (known) {
      this.page.cancel('newGateway');
      Object.assign(known, service);
    } else {
      GatewayAppProtocol.SCAN_GATEWAY_IPS.push({ ...service });
    }
    const isOurs = service.name === AppGlobals.UUID && service.name === ConfigStore.getValue('homeUid');
    // If the phone is joining over Bluetooth, it finishes that first.
    const isOnOtherTransport = !hasLanBroker() && (AppGlobals.JOIN_MESH === 1 || RemoteUtil.BLE_MANAGER_STATE === 'off' || this.gateway.isSeeking);
    if (isOurs && (isMoved || isOnOtherTransport)) void HomeMeshService.getMeshNum(service.hostName, String(service.port));
  }

  /** Connects to the last known address of the home's gateway. Called after each failed attempt of the broker. */
  private async follow(): Promise<void> {
    const known = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === AppGlobals.UUID);
    if (!known || this.isFollowing || isChosen(brokerOnLan(AppGlobals.UUID))) return;
    this.isFollowing = true;
    await HomeMeshService.getMeshNum(known.hostName, String(known.port));
    this.isFollowing = false;
  }

  /** A gateway that was just added may not have announced itself. */
  private connectMqtt(): void {
    if (hasLanBroker() || AppGlobals.JOIN_MESH !== 1) return;
    const known = GatewayAppProtocol.SCAN_GATEWAY_IPS.find(({ name }) => name === AppGlobals.UUID);
    const host = known?.hostName ?? AppGlobals.HOMEKIT_IP;
    if (host) void HomeMeshService.getMeshNum(host, String(known?.port ?? BROKER_PORT));
  }
}
