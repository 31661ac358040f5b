import { forgetReads } from '../../cloud/HttpUtil/attempt';
import { getLoginAuthority } from '../../cloud/HttpUtil/home';
import { newGet } from '../../cloud/HttpUtil/retrying';
import { checkCloudConnection, getMeshNum } from '../../cloud/MqttClientUtil/operations';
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
import { isNews, joinNow } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOnBluetooth, isOnCloud, isOwnLink, isReachedByCloud, setTransport } from '../../mesh/transport/transport';
import { network } from '../../platform/network';
import { ping } from '../../platform/ping';
import { getIpByServer } from '../data/ServerUtil/gateways';
import type { MeshPings } from './MeshPings';
import { isConnected as isLanConnected } from './MultiMqttClientUtil/operations';
import { ReplaceUtil } from './ReplaceUtil';
import { readHomeGateway } from './storedHome';
import type { TransportsPage } from './TransportsPage';

const SOON_MS = 600;
/** Time for the phone to join over Bluetooth first. */
const JOIN_MS = 3000;
const LAN_PING_MS = 3000;
const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 300_000;
/** Time for the mesh or the broker on the LAN to come back, for instance after a change of the Wi-Fi. */
const BACK_MS = 10_000;
/** By then the cloud has reported whether it reaches the gateway. */
const WITHOUT_GATEWAY_MS = 15_000;
const FIRST_LOOK_MS = 10_000;
const LONGEST_LOOK_MS = 60_000;

/** Visitors, and service providers without remote access, must be near the lamps. With an expired session, the user has to log in first. */
const mayRelay = (): boolean => (!isProvider() || RemoteUtil.IS_PROVIDER_REMOTE) && !isVisitor() && !isDemo() && !session.hasExpired;

/** The transports through the home's gateway, for a phone that isn't in the mesh itself. */
export class GatewayTransports {
  /** The home whose gateway the cloud was asked for last. */
  private sought = '';
  private isAsking = false;

  constructor(private readonly page: TransportsPage, private readonly pings: MeshPings) {}

  listen(): void {
    const { page } = this;
    page.on('mesh_status', status => (status === 1 ? this.reached() : this.brokerLost()));
    page.on('get_gate_way_btAddr', () => void this.checkGateway());
    page.addCleanup(QxBleApi.on('remote_relogin', value => value === 1 && void this.checkGateway()));
    page.on('gate_way_ip', () => void this.findOnLan());
    page.on('push_emitter', ({ resourceType, action }) => {
      if (resourceType !== 'Gateway' && resourceType !== 'MeshGateway') return;
      if (action === 'offline') return void this.proveGateway();
      // A gateway that was offline has not reported what the lamps did meanwhile.
      if (action === 'online' && isReachedByCloud()) void getMeshNum();
      // After a lost connection to the broker, the phone only receives an "update".
      else this.lookSoon();
    });
    page.on('gate_way_silent', () => page.after('lanPing', FIRST_PAUSE_MS, () => void this.findOnLan()));
    page.addCleanup(network.onChange(info => {
      ConfigStore.putValue('wifiStatus', info.type);
      if (info.isConnected) this.lookNow();
      void this.findOnLan();
    }));
  }

  /** Call this when the mesh is reached. */
  cancel(): void {
    for (const step of ['gatewayCheck', 'relay', 'nextLook', 'withoutGateway']) this.page.cancel(step);
  }

  /** True if the phone couldn't join over Bluetooth, and has not reached the home through the cloud yet. */
  get isSeeking(): boolean {
    return this.sought === AppGlobals.UUID && (this.isAsking || this.page.isPending('relay') || this.page.isPending('nextLook'));
  }

  /** Called after each failed attempt of the bridge or the broker on the LAN, which keep trying. One search is enough for all. */
  lost(): void {
    if (!this.isSeeking) void this.bleToRemote(BACK_MS);
  }

  /** Call this when the phone has woken up or has changed its network, as the gateway may be reachable again. */
  lookNow(): void {
    forgetReads();
    checkCloudConnection();
    this.lookSoon();
  }

  private lookSoon(): void {
    // While Bluetooth is off, the bridge reports no failure that would start the search if the cloud didn't answer before.
    const isUnsought = RemoteUtil.BLE_MANAGER_STATE === 'off' && AppGlobals.JOIN_MESH !== 1 && !this.isSeeking;
    if (isUnsought || this.page.isPending('nextLook')) this.lookAgain(AppGlobals.UUID, SOON_MS);
  }

  /**
   * Checks whether the cloud still reaches one of the home's gateways, each of which leads to the lamps. If not, the lamps are
   * reported as unreachable, which nothing else would notice.
   */
  private async proveGateway(): Promise<void> {
    const home = AppGlobals.UUID;
    const gateways = [AppGlobals.HOMEKIT_BTADDR, AppGlobals.WIFI_GATE_WAY_BTADDR].filter(address => address);
    if (!gateways.length || !isReachedByCloud()) return;
    const online = await Promise.all(gateways.map(address => this.isOnline(address, home)));
    // If the service fails, the lamps still count as reachable.
    if (online.some(is => is !== false) || AppGlobals.UUID !== home || !isReachedByCloud()) return;
    AppGlobals.JOIN_MESH = 0;
    this.lookAgain(home);
    events.emit('mesh_status', 0);
  }

  private reached(): void {
    if (AppGlobals.JOIN_MESH !== 1 && !this.page.state.isSplash && isNews()) {
      toastShort(MessageCatalog.t(hasLanBroker() ? 'mqtt_control_tips1' : 'remote_control_tips2'));
    }
    // Over a slow network, the cloud's answer may come after the phone has started to join over Bluetooth, which may fail.
    if (isOnBluetooth() && AppGlobals.JOIN_MESH !== 1 && !ReplaceUtil.isAway && !LinkUpgrade.current) setTransport('cloud');
    AppGlobals.JOIN_MESH = 1;
    AppGlobals.IS_SCAN_DEVICE = false;
    this.cancel();
    this.pings.keepPresent();
    if (!isOnCloud()) return;
    // Sets the clocks after the ping: the bridge counts no devices here, and nobody may have been at home since a power cut.
    this.pings.now.syncTimeAfterPing = true;
    // The gateway may have gone offline since the request, and the phone may have missed the event.
    void this.proveGateway();
  }

  /** Called when the connection to the broker is lost. A phone that has left the LAN still reaches the home through the cloud. */
  private brokerLost(): void {
    if (isOwnLink()) return;
    AppGlobals.JOIN_MESH = 0;
    // A firmware upgrade continues when the broker is back, and has a timeout of its own.
    if (MeshUpgrade.current) return;
    this.lost();
    if (!this.page.isPending('withoutGateway')) this.awaitGateway(AppGlobals.UUID, isOnCloud());
  }

  private awaitGateway(home: string, byCloud: boolean): void {
    this.page.after('withoutGateway', WITHOUT_GATEWAY_MS, () => {
      // The cloud may report a dead gateway as online, so it gets a timeout of its own.
      if (isOnCloud() && !byCloud) this.awaitGateway(home, true);
      else this.joinWithoutGateway(home);
    });
  }

  /** Joins over Bluetooth if the gateway can't be reached: it may have no power or network while the phone is near the lamps. */
  joinWithoutGateway(home: string): void {
    const { UUID, JOIN_MESH, HOME_MESH_LIST, MESH_ID, USING_PWD, USING_NAME } = AppGlobals;
    if (UUID !== home || JOIN_MESH === 1 || isOwnLink() || RemoteUtil.BLE_MANAGER_STATE === 'off') return;
    // If the home has only one mesh, the bridge keeps trying to join it automatically.
    if (isOnCloud() && HOME_MESH_LIST.length < 2) return;
    setTransport('bluetooth');
    joinNow(String(MESH_ID), USING_PWD, USING_NAME, true);
  }

  /** Does nothing if the phone has joined meanwhile, has left the home, or is linked to a device for a firmware upgrade. */
  private useGateway(home: string, nextLookMs = FIRST_LOOK_MS): void {
    if (AppGlobals.JOIN_MESH === 1 || AppGlobals.UUID !== home || LinkUpgrade.current) return;
    if (hasLanBroker() && isLanConnected()) return RemoteUtil.setDataTransmitByBLE(false);
    setTransport('cloud');
    // This also requests the device count, whose answer shows that the mesh is reached.
    MqttUtil.startRemoteTopic(home);
    // A gateway that was just switched on may miss the request.
    this.lookAgain(home, nextLookMs);
  }

  /** Undefined if the cloud doesn't answer. */
  private async isOnline(address: string, home: string): Promise<boolean | undefined> {
    if (AppGlobals.UUID !== home) return false;
    // The address comes from a record that any member may have written.
    const path = fillPath('mqtt/gateway/v1/gwBdAddr/:address', { address });
    if (!path) return false;
    const outcome = await newGet<{ exist?: boolean }>(AppGlobals.BASE_URL + path);
    return outcome.ok ? outcome.reply.exist === true && AppGlobals.UUID === home && !isDemo() : undefined;
  }

  /** Called after the home's gateway was looked up. Requests its address, and uses it while the phone can't join. */
  private async checkGateway(): Promise<void> {
    const home = AppGlobals.UUID;
    // The demo home has no gateway, and stays open.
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
    // The answer may be late, and the user may already be working in the mesh.
    if (AppGlobals.JOIN_MESH !== 1) AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
    const found = findGateway();
    // A phone that joins in time cancels this and stays on Bluetooth.
    this.page.after('gatewayCheck', RemoteUtil.IS_PROVIDER_REMOTE ? SOON_MS : JOIN_MS, () => {
      // A gateway that was just switched on may need that long, too.
      void found.then(isFound => isFound || findGateway()).then(isFound => (isFound ? this.useGateway(home) : this.lookAgain(home)));
    });
  }

  /** If the cloud reports the gateway as online, it is used after a delay, in which the phone may still join over Bluetooth. */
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

  /** Looks again later, as the gateway or the phone's internet may come back, for instance after a power cut. */
  private lookAgain(home: string, pauseMs = FIRST_LOOK_MS): void {
    if (AppGlobals.UUID !== home) return;
    this.page.after('nextLook', pauseMs, () => {
      if (AppGlobals.UUID === home && AppGlobals.JOIN_MESH !== 1) void this.bleToRemote(SOON_MS, Math.min(2 * pauseMs, LONGEST_LOOK_MS));
    });
  }

  /**
   * After one request without an answer, no others are sent over the LAN until the gateway answers a ping there. The pause between
   * pings grows.
   */
  private async findOnLan(pauseMs = FIRST_PAUSE_MS): Promise<void> {
    const address = AppGlobals.HOMEKIT_IP;
    const isThere = await ping(address, LAN_PING_MS);
    if (AppGlobals.HOMEKIT_IP !== address) return;
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isThere;
    if (isThere || !address) this.page.cancel('lanPing');
    else this.page.after('lanPing', pauseMs, () => void this.findOnLan(Math.min(2 * pauseMs, LONGEST_PAUSE_MS)));
  }
}
