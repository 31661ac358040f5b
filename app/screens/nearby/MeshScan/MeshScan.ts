import { keepUnchanged } from '../../../core/same';
import { Screen } from '../../../core/Screen';
import { resetDevices } from '../../../mesh/control/deviceOperations';
import { QxBleApi, type BridgeEvents } from '../../../mesh/QxBleApi';

type FoundNode = BridgeEvents['onMeshDeviceFound'][number];

declare module '../../../core/routes' {
  interface RouteParams {
    MeshScan: undefined;
  }
}

interface State {
  nodes: readonly FoundNode[];
  /** Minimum signal strength in dBm; weaker devices are hidden. */
  rssi: number;
  isRefreshing: boolean;
  /** The device to reset, while the user is asked to confirm. */
  btAddr?: string;
}

export const STRONGEST = -40;
export const WEAKEST = -100;
const SCAN_MS = 2000;

/** Lists the devices within radio range, whatever mesh they are in. */
export class MeshScan extends Screen<State> {
  state: State = { nodes: [], rssi: WEAKEST, isRefreshing: false };

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onMeshDeviceFound', nodes => this.heard(nodes)));
    this.scan();
  }

  protected override unmounted(): void {
    QxBleApi.scanMeshDevies(0);
  }

  private scan(): void {
    QxBleApi.scanMeshDevies(1);
    this.after('scan', SCAN_MS, () => {
      QxBleApi.scanMeshDevies(0);
      this.setState({ isRefreshing: false });
    });
  }

  private heard(nodes: readonly FoundNode[]): void {
    const { nodes: before, rssi } = this.state;
    const near = nodes.filter(node => node.rssi >= rssi && node.btAddr && node.homeid);
    this.setState({ nodes: keepUnchanged(before, near, ({ btAddr }) => btAddr) });
  }

  refresh(): void {
    this.setState({ isRefreshing: true });
    this.scan();
  }

  limit(rssi: number): void {
    this.setState({ rssi });
    this.scan();
  }

  reset(btAddr: string): void {
    this.setState({ btAddr: undefined });
    resetDevices(btAddr);
  }
}
