import { getLoginAuthority } from '../../cloud/HttpUtil/home';
import { newGet } from '../../cloud/HttpUtil/retrying';
import { getMeshNum, mqttProve } from '../../cloud/MqttClientUtil/operations';
import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { fillPath } from '../../cloud/operations/operation';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { MeshUpgrade } from '../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID, isDemo, isProvider, isVisitor } from '../../core/conditions';
import { ConfigStore, homeKey, isUnset } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { session } from '../../core/session';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isNews, joinNow } from '../../mesh/road/join';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { hasLanBroker, isOnBluetooth, isOnCloud, isOwnLink, isReachedByCloud, takeRoad } from '../../mesh/road/road';
import { network } from '../../platform/network';
import { ping } from '../../platform/ping';
import { getIpByServer } from '../data/ServerUtil/gateways';
import type { MeshPings } from './MeshPings';
import { isConnected as isLanConnected } from './MultiMqttClientUtil/operations';
import { ReplaceUtil } from './ReplaceUtil';
import type { RoadsPage } from './RoadsPage';
import { readHomeGateway } from './storedHome';

const SOON_MS = 600;
/** The phone may join by itself in time. */
const JOIN_MS = 3000;
const LAN_PING_MS = 3000;
const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 300_000;
/** The mesh may come back, or the broker on the LAN, as after a change of the Wi-Fi. */
const BACK_MS = 10_000;
/** By then the cloud has told whether it leads to the gateway. */
const WITHOUT_GATEWAY_MS = 15_000;
const FIRST_LOOK_MS = 10_000;
const LONGEST_LOOK_MS = 60_000;

/** A visitor, or a service provider whom nobody has let in from afar, has to be beside the lamps. Whose session is over first logs in, which leads home anew. */
const mayRelay = (): boolean => (!isProvider() || RemoteUtil.IS_PROVIDER_REMOTE) && !isVisitor() && !isDemo() && !session.hasExpired;

/** The roads through the home's gateway, for a phone that is not in the mesh itself. */
export class GatewayRoads {
  /** The home whose gateway the cloud was asked for last. */
  private sought = '';
  private isAsking = false;

  constructor(private readonly page: RoadsPage, private readonly pings: MeshPings) {}

  listen(): void {
    const { page } = this;
    page.on('mesh_status', status => (status === 1 ? this.reached() : this.brokerLost()));
    page.on('get_gate_way_btAddr', () => void this.checkGateway());
    page.endWith(QxBleApi.on('remote_relogin', value => value === 1 && void this.checkGateway()));
    page.on('gate_way_ip', () => void this.findOnLan());
    page.on('push_emitter', ({ resourceType, action }) => {
      if (resourceType !== 'Gateway' && resourceType !== 'MeshGateway') return;
      if (action === 'offline') return void this.proveGateway();
      // One that was away has not told what the lamps did meanwhile.
      if (action === 'online' && isReachedByCloud()) void getMeshNum();
      // Whoever had lost the broker hears of an update only.
      else this.lookSoon();
    });
    page.on('gate_way_silent', () => page.after('lanPing', FIRST_PAUSE_MS, () => void this.findOnLan()));
    page.endWith(network.onChange(info => {
      ConfigStore.putValue('wifiStatus', info.type);
      if (info.isConnected) this.lookNow();
      void this.findOnLan();
    }));
  }

  /** The mesh is reached. */
  cancel(): void {
    for (const step of ['gatewayCheck', 'relay', 'nextLook', 'withoutGateway']) this.page.cancel(step);
  }

  /** The phone could not join by itself, and the cloud has not led home yet. */
  get isSeeking(): boolean {
    return this.sought === AppGlobals.UUID && (this.isAsking || this.page.isPending('relay') || this.page.isPending('nextLook'));
  }

  /** The bridge, and the broker on the LAN, go on trying and tell of each vain attempt: one question answers them all. */
  lost(): void {
    if (!this.isSeeking) void this.bleToRemote(BACK_MS);
  }

  /** The phone has woken up, or is on another network: what was out of reach may be there. */
  lookNow(): void {
    mqttProve();
    this.lookSoon();
  }

  private lookSoon(): void {
    if (this.page.isPending('nextLook')) this.lookAgain(AppGlobals.UUID, SOON_MS);
  }

  /** A home may have several, and each leads to the lamps. Where the cloud has no other way, nobody else tells that they are out of reach. */
  private async proveGateway(): Promise<void> {
    const home = AppGlobals.UUID;
    const gateways = [AppGlobals.HOMEKIT_BTADDR, AppGlobals.WIFI_GATE_WAY_BTADDR].filter(address => address);
    if (!gateways.length || !isReachedByCloud()) return;
    const online = await Promise.all(gateways.map(address => this.isOnline(address, home)));
    // A service that fails takes no lamp out of reach.
    if (online.some(is => is !== false) || AppGlobals.UUID !== home || !isReachedByCloud()) return;
    AppGlobals.JOIN_MESH = 0;
    this.lookAgain(home);
    events.emit('mesh_status', 0);
  }

  private reached(): void {
    if (AppGlobals.JOIN_MESH !== 1 && !this.page.state.isSplash && isNews()) {
      toastShort(MessageCatalog.t(hasLanBroker() ? 'mqtt_control_tips1' : 'remote_control_tips2'));
    }
    // Over a slow network its answer comes after the phone has begun to join by itself, perhaps in vain.
    if (isOnBluetooth() && AppGlobals.JOIN_MESH !== 1 && !ReplaceUtil.isAway && !LinkUpgrade.current) takeRoad('cloud');
    AppGlobals.JOIN_MESH = 1;
    AppGlobals.IS_SCAN_DEVICE = false;
    this.cancel();
    this.pings.keepPresent();
    if (!isOnCloud()) return;
    // The bridge counts no devices there, and nobody may have been at home since a power cut.
    this.pings.now.syncTimeAfterPing = true;
    // It may have gone since the phone asked for it, and been told while nobody listened.
    void this.proveGateway();
  }

  /** Whoever has left the LAN still reaches the home through the cloud. */
  private brokerLost(): void {
    if (isOwnLink()) return;
    AppGlobals.JOIN_MESH = 0;
    // New firmware goes on when the broker is back, and gives up by itself.
    if (MeshUpgrade.current) return;
    this.lost();
    if (!this.page.isPending('withoutGateway')) this.awaitGateway(AppGlobals.UUID, isOnCloud());
  }

  private awaitGateway(home: string, byCloud: boolean): void {
    this.page.after('withoutGateway', WITHOUT_GATEWAY_MS, () => {
      // The cloud, which may take a dead gateway for online, has its own time.
      if (isOnCloud() && !byCloud) this.awaitGateway(home, true);
      else this.joinWithoutGateway(home);
    });
  }

  /** Its power or the home's network may have failed, and the phone be right beside the lamps. */
  joinWithoutGateway(home: string): void {
    const { UUID, JOIN_MESH, HOME_MESH_LIST, MESH_ID, USING_PWD, USING_NAME } = AppGlobals;
    if (UUID !== home || JOIN_MESH === 1 || isOwnLink() || RemoteUtil.BLE_MANAGER_STATE === 'off') return;
    // Into the only mesh of a home the bridge goes on trying by itself.
    if (isOnCloud() && HOME_MESH_LIST.length < 2) return;
    takeRoad('bluetooth');
    joinNow(String(MESH_ID), USING_PWD, USING_NAME, true);
  }

  /** Nothing changes for a phone that has joined meanwhile, has gone to another home, or is out for a device that gets new firmware. */
  private useGateway(home: string, nextLookMs = FIRST_LOOK_MS): void {
    if (AppGlobals.JOIN_MESH === 1 || AppGlobals.UUID !== home || LinkUpgrade.current) return;
    if (hasLanBroker() && isLanConnected()) return RemoteUtil.setDataTransmitByBLE(false);
    takeRoad('cloud');
    // The answer to the count that is asked for with it says that the mesh is reached.
    MqttUtil.startRemoteTopic(home);
    // One that was just switched on may not hear the question.
    this.lookAgain(home, nextLookMs);
  }

  /** Undefined while the cloud does not tell. */
  private async isOnline(address: string, home: string): Promise<boolean | undefined> {
    if (AppGlobals.UUID !== home) return false;
    // The address comes from a record that any member may have written.
    const path = fillPath('mqtt/gateway/v1/gwBdAddr/:address', { address });
    if (!path) return false;
    const outcome = await newGet<{ exist?: boolean }>(AppGlobals.BASE_URL + path);
    return outcome.ok ? outcome.reply.exist === true && AppGlobals.UUID === home && !isDemo() : undefined;
  }

  /** Follows a new look-up of the home's gateway: learns its address, and relays while the phone cannot join. */
  private async checkGateway(): Promise<void> {
    const home = AppGlobals.UUID;
    // The virtual home has none, and stays.
    if (home === DEMO_HOME_UID) return;
    AppGlobals.MESH_DEMO = 0;
    const address = AppGlobals.HOMEKIT_BTADDR || AppGlobals.WIFI_GATE_WAY_BTADDR;
    const findGateway = async () => {
      if (!address || !mayRelay() || !(await this.isOnline(address, home))) return false;
      void getIpByServer(address);
      return true;
    };
    void getLoginAuthority();
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') {
      if (await findGateway()) this.page.after('joinMesh', SOON_MS, () => this.useGateway(home));
      else {
        events.emit('ble_modal', 1);
        this.lookAgain(home);
      }
      return;
    }
    // The answer may have taken long, and the person be at work in the mesh.
    if (AppGlobals.JOIN_MESH !== 1) AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
    const found = findGateway();
    // A phone that joins in time cancels this and stays on Bluetooth.
    this.page.after('gatewayCheck', RemoteUtil.IS_PROVIDER_REMOTE ? SOON_MS : JOIN_MS, () => {
      // A gateway that was just switched on may need that long, too.
      void found.then(isFound => isFound || findGateway()).then(isFound => (isFound ? this.useGateway(home) : this.lookAgain(home)));
    });
  }

  /** Once the cloud says that the gateway is there, the phone has the delay to join by itself. */
  async bleToRemote(delayMs: number, nextLookMs = FIRST_LOOK_MS): Promise<void> {
    const home = AppGlobals.UUID;
    if (!mayRelay() || isUnset(home)) return;
    const stored = (suffix: 'homeKitBtAddr' | 'wifiBtAddr') => {
      const address = ConfigStore.getValue(homeKey(home, suffix));
      return isUnset(address) ? undefined : String(address);
    };
    AppGlobals.HOMEKIT_BTADDR = stored('homeKitBtAddr') ?? AppGlobals.HOMEKIT_BTADDR;
    AppGlobals.WIFI_GATE_WAY_BTADDR = stored('wifiBtAddr') ?? AppGlobals.WIFI_GATE_WAY_BTADDR;
    this.sought = home;
    this.isAsking = true;
    // The cloud may have been out of reach when the phone came into the home.
    const address = AppGlobals.HOMEKIT_BTADDR || AppGlobals.WIFI_GATE_WAY_BTADDR || (await readHomeGateway(home));
    const isOnline = address && (await this.isOnline(address, home));
    this.isAsking = false;
    if (isOnline) this.page.after('relay', delayMs, () => this.useGateway(home, nextLookMs));
    else this.lookAgain(home, nextLookMs);
  }

  /** The gateway, or the phone's way to the cloud, comes back after a while, as after a power cut. */
  private lookAgain(home: string, pauseMs = FIRST_LOOK_MS): void {
    if (AppGlobals.UUID !== home) return;
    this.page.after('nextLook', pauseMs, () => {
      if (AppGlobals.UUID === home && AppGlobals.JOIN_MESH !== 1) void this.bleToRemote(SOON_MS, Math.min(2 * pauseMs, LONGEST_LOOK_MS));
    });
  }

  /** One request without an answer closes the LAN to all others. It opens again once the gateway answers there, for which it is asked after ever longer pauses. */
  private async findOnLan(pauseMs = FIRST_PAUSE_MS): Promise<void> {
    const address = AppGlobals.HOMEKIT_IP;
    const isThere = await ping(address, LAN_PING_MS);
    if (AppGlobals.HOMEKIT_IP !== address) return;
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isThere;
    if (isThere || !address) this.page.cancel('lanPing');
    else this.page.after('lanPing', pauseMs, () => void this.findOnLan(Math.min(2 * pauseMs, LONGEST_PAUSE_MS)));
  }
}
