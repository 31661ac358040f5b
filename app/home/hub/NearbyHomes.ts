import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor, isProvider } from '../../core/conditions';
import { events } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { QxBleApi, type BridgeEvents } from '../../mesh/QxBleApi';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import type { HomeRef } from '../transports/changeHome';
import type { HomeSwitching } from './HomeSwitching';
import type { HubPage } from './HubPage';

const SCAN_MS = 5000;
/** While the phone joins a home that was found, it ignores other homes for this long. */
const JOIN_MS = 10_000;

/** Opens the home that the user is in, if the account has several. */
export class NearbyHomes {
  constructor(private readonly page: HubPage, private readonly switching: HomeSwitching) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onHomeidFound', meshes => this.found(meshes)));
    this.page.addCleanup(QxBleApi.on('onMeshStatus', status => status === MeshState.JOINED && this.page.cancel('homeScan')));
    this.page.addCleanup(() => void QxBleApi.stopScanNet(0));
  }

  /** With none of the homes nearby, the first one is taken. */
  search(): void {
    events.emit('loading', LoadingKind.JOIN);
    this.page.cancel('foundHome');
    this.page.after('homeScan', SCAN_MS, () => {
      QxBleApi.stopScanNet(0);
      this.join(AppGlobals.HOME_LIST[0]);
    });
    QxBleApi.scanNet();
  }

  private found(meshes: BridgeEvents['onHomeidFound']): void {
    if (isVisitor() || isProvider() || AppGlobals.IS_TEMP_SCAN) return;
    // A scan leaves out leading zeros.
    const homeOf = (id: string) => AppGlobals.HOME_LIST.find(({ homes }) => homes.some(({ meshId }) => Number(meshId) === Number(id)));
    const home = meshes.map(({ homeid }) => homeOf(homeid)).find(known => known);
    if (!home) return;
    QxBleApi.stopScanNet(0);
    if (AppGlobals.JOIN_MESH !== 1 && !this.page.isPending('foundHome')) this.join(home);
  }

  private join(home: HomeRef | undefined): void {
    if (!home) return;
    this.page.cancel('homeScan');
    this.page.after('foundHome', JOIN_MS, () => {});
    void this.switching.findMeshes(home).then(meshs => meshs && this.switching.switchHome(home, meshs));
  }
}
