import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { MainTab } from '../../../core/mainFrame';
import { askMissingPermissions } from '../../../core/permissions';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { visit } from '../../../home/transports/visit';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { connectedNetwork, nearbyNetworks, type ConnectedNetwork, type Network } from './networks';

/** Debounced: if two networks are tapped one after the other, only the second is joined. */
const CHOICE_MS = 100;
const REFRESH_MS = 2000;
/** If nothing was found after this time, the list is empty. */
const SEARCH_MS = 8000;

interface NetManagementState {
  /** Undefined until the first one is found. */
  networks?: Network[];
  connected?: ConnectedNetwork;
  /** The network whose password the user is asked for. */
  asked?: Network;
  password: string;
  isRefreshing: boolean;
}

/** The networks nearby. Anyone with the password can join them, even without an account. */
export class NetManagement extends Screen<NetManagementState> {
  state: NetManagementState = { password: '', isRefreshing: false };

  protected override mounted(): void {
    const findConnected = () => this.setState({ connected: connectedNetwork() });
    findConnected();
    this.on('create', findConnected);
    this.on('home_list', findConnected);
    this.on('mesh_status', findConnected);
    this.addCleanup(QxBleApi.on('onMeshStatus', findConnected));
    this.on('update_mesh_name', name => this.state.connected && this.setState({ connected: { ...this.state.connected, name } }));
    this.addCleanup(QxBleApi.on('onHomeidFound', found => this.setState({ networks: nearbyNetworks(found) })));
    this.on('request_permissions', () => this.search());
    this.search();
  }

  protected override unmounted(): void {
    AppGlobals.IS_TEMP_SCAN = false;
    events.emit('add_mesh', 0);
    QxBleApi.stopScanNet(0);
  }

  /** Keeps the home tab from joining a network that is found meanwhile. */
  private search(): void {
    AppGlobals.IS_TEMP_SCAN = true;
    QxBleApi.scanNet();
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') refuse('ble_state_tips1');
    this.after('search', SEARCH_MS, () => this.state.networks || this.setState({ networks: [] }));
  }

  refresh(): void {
    this.setState({ isRefreshing: true });
    this.after('refresh', REFRESH_MS, () => this.setState({ isRefreshing: false }));
    if (!askMissingPermissions()) this.search();
  }

  choose(network: Network): void {
    const { saved } = network;
    this.cancel('join');
    if (saved) this.after('join', CHOICE_MS, () => void this.join(network, saved.password));
    else this.setState({ asked: network, password: '' });
  }

  async join({ meshId, name }: Network, password: string): Promise<void> {
    if (!password) return void refuse('add_home_txt5');
    this.setState({ asked: undefined });
    if (name.toUpperCase() === AppGlobals.DEMO_NET_NAME) {
      MeshUtil.saveDemo();
      return this.openHome();
    }
    const joining = visit({ meshId, password, name });
    events.emit('add_mesh', 1);
    if ((await joining) && this.isMounted) this.openHome();
  }

  private openHome(): void {
    events.emit('tab', MainTab.HOME);
    this.navigation.navigate('Main');
  }
}
