import { AppGlobals, type HomeMesh } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { MainTab } from '../../../core/mainFrame';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { findGatewayIp } from '../../../home/data/ServerUtil/gateways';
import { changeHome, rememberCurrentHome, type HomeRef } from '../../../home/transports/changeHome';
import { brokerOnLan, enterMeshes, findMeshes, isWithoutDevices } from '../../../home/transports/storedHome';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { onJoinEnd } from '../../../mesh/transport/join';
import { network } from '../../../platform/network';
import { meshOf, type HomeListMesh } from '../homeList';
import { isHost } from './isHost';

type SwitchQuestion = 'noWifi' | 'areas' | 'noGateway' | 'failed' | 'address';

type SwitchPage = Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel' | 'isMounted' | 'navigation'>;

interface Target {
  home: HomeRef;
  /** All meshes of the home. */
  meshs: HomeMesh[];
  /** The meshes that the phone may join itself. */
  near: readonly HomeListMesh[];
}

const RETRY_MS = 5000;
const BROKER_MS = 6000;
const BROKER_PORT = 1883;
/** Connection types without a LAN, and so without a gateway on it. If the type is unknown, there may be one. */
const withoutLan = ['CELLULAR', 'NONE'];

/**
 * Makes another home the current one: over Bluetooth when it has one mesh, through the gateway on the LAN when it
 * has several. The user stays in the old home until a way is chosen, and gets back there when it leads nowhere.
 */
export class HomeSwitch {
  readonly state = observable<{ question?: SwitchQuestion; areas: readonly HomeListMesh[] }>({ areas: [] });
  private target?: Target;
  private isUnderWay = false;
  private entered?: string;
  private back?: () => void;

  constructor(private readonly page: SwitchPage, private readonly arrived: () => void) {}

  listen(): void {
    this.page.addCleanup(onJoinEnd(status => (status === MeshState.JOINED ? this.end() : this.failed(status))));
    this.page.on('mesh_status', status => status === 1 && this.end());
    // Leaving the page cancels the switch too, unless the user has opened another home.
    this.page.addCleanup(() => this.entered === AppGlobals.UUID && this.cancel());
  }

  async start(home: HomeRef, near: readonly HomeListMesh[]): Promise<void> {
    const target: Target = { home, meshs: [], near };
    this.target = target;
    const [{ error, meshs = [] }, { type }] = await withProgress(Promise.all([findMeshes(home.uuid), network.state()]));
    // Another row was touched meanwhile, or the list is closed.
    if (this.target !== target || !this.page.isMounted) return;
    if (error) return toastShort(error);
    target.meshs = meshs.length ? meshs : near.slice(0, 1).map(meshOf);
    if (!target.meshs.length) return void refuse('toast5');
    if (target.meshs.length > 1 && withoutLan.includes(type.toUpperCase())) return this.ask('noWifi');
    if (target.meshs.length > 1 && !brokerOnLan(home.uuid)) return this.ask('noGateway');
    this.enter(target);
  }

  ask(question?: SwitchQuestion): void {
    const near = this.target?.near ?? [];
    const areas = near.length ? near : (this.target?.meshs ?? []).map(mesh => ({ ...mesh, ...this.target!.home, meshName: mesh.name }));
    this.state.set({ question, areas });
  }

  private enter({ home, meshs }: Target, broker?: string): void {
    this.ask();
    QxBleApi.stopScanNet(1);
    this.back ??= rememberCurrentHome();
    changeHome(home, () => enterMeshes(home.uuid, meshs, broker));
    this.entered = home.uuid;
    this.isUnderWay = true;
    events.emit('add_mesh', 1);
    if (isWithoutDevices()) this.end();
  }

  byBluetooth(area: HomeListMesh): void {
    if (this.target) this.enter({ ...this.target, meshs: [meshOf(area)] });
  }

  /** The gateway may need a moment to be found, and its broker another to answer. */
  retry(): void {
    const { target } = this;
    if (!target) return;
    this.ask();
    events.emit('loading', LoadingKind.CONNECT_GATEWAY);
    events.emit('search_dnssd', 1);
    const { uuid } = target.home;
    let ip: string | undefined;
    void findGatewayIp(uuid, target.meshs[0].meshId).then(found => (ip = found));
    this.page.after('retry', RETRY_MS, () => this.byBroker(target, brokerOnLan(uuid) ?? (ip && `mqtt://${ip}:${BROKER_PORT}`)));
  }

  byAddress(host: string): void {
    if (!isHost(host)) return void refuse('system_not_found_tips5');
    if (this.target) this.byBroker(this.target, `mqtt://${host}:${BROKER_PORT}`);
  }

  private byBroker(target: Target, broker?: string): void {
    if (broker) this.enter(target, broker);
    this.page.after('broker', BROKER_MS, () => {
      events.emit('loading', LoadingKind.NONE);
      this.ask('failed');
    });
  }

  private failed(status: number): void {
    if (!this.isUnderWay) return;
    events.emit('loading', LoadingKind.NONE);
    refuse(status === MeshState.WRONG_PASSWORD ? 'toast15' : 'toast5');
    this.cancel();
  }

  /** Cancels the switch and returns to the old home. */
  cancel(): void {
    this.ask();
    this.page.cancel('retry');
    this.page.cancel('broker');
    this.isUnderWay = false;
    this.target = undefined;
    this.back?.();
    this.back = undefined;
  }

  private end(): void {
    if (!this.isUnderWay) return;
    this.isUnderWay = false;
    this.ask();
    this.page.cancel('broker');
    this.back = undefined;
    events.emit('loading', LoadingKind.NONE);
    events.emit('tab', MainTab.HOME);
    this.page.navigation.navigate('Main');
    this.arrived();
  }
}
