import { HomeMeshService } from '../../../home/roads/HomeMeshService';
import { QxBleApi, type BridgeEvents } from '../../../mesh/QxBleApi';
import type { Screen } from '../../../core/Screen';
import type { HomeListMesh, HomeListRow } from '../homeList';

const SCAN_MS = 5000;

/** The homes that a service provider stands near, by their meshes that the phone hears. */
export class FoundHomes {
  /** By mesh id, four digits: each is looked up once. */
  private asked = new Set<string>();
  private homes = new Map<string, HomeListRow>();

  constructor(
    private readonly page: Pick<Screen<object>, 'endWith' | 'after' | 'isMounted'>,
    private readonly changed: (rows: HomeListRow[]) => void,
    private readonly finished: () => void,
  ) {}

  listen(): void {
    this.page.endWith(QxBleApi.on('onHomeidFound', meshes => void this.resolve(meshes)));
    this.page.endWith(() => void QxBleApi.stopScanNet(0));
  }

  /** What was found before stays on screen until something new is. */
  scan(): void {
    this.asked = new Set();
    this.homes = new Map();
    QxBleApi.scanNet();
    this.page.after('scan', SCAN_MS, () => {
      QxBleApi.stopScanNet(0);
      this.finished();
    });
  }

  private async resolve(meshes: BridgeEvents['onHomeidFound']): Promise<void> {
    const { asked, homes } = this;
    const isWanted = () => this.page.isMounted && this.homes === homes;
    for (const { homeid, centralAddr } of meshes) {
      // A scan leaves out leading zeros.
      const id = homeid.padStart(4, '0');
      if (asked.has(id)) continue;
      asked.add(id);
      const { meshs } = await HomeMeshService.getMeshList({ bdAddr: centralAddr }, id);
      for (const mesh of meshs ?? []) {
        const home = isWanted() && (homes.get(mesh.homeUid) ?? (await this.nameOf(mesh.homeUid)));
        if (!home || !isWanted()) continue;
        const { meshId, pwd, uid, name: meshName } = mesh;
        const found: HomeListMesh = { meshId, pwd, uid, meshName, uuid: home.uuid, name: home.name };
        const known = homes.get(home.uuid)?.meshs ?? [];
        homes.set(home.uuid, { ...home, meshs: known.some(({ uid: other }) => other === uid) ? known : [...known, found] });
        this.changed([...homes.values()]);
      }
    }
  }

  private async nameOf(homeUid: string): Promise<HomeListRow | undefined> {
    const { error, uid, name } = await HomeMeshService.getHome(homeUid);
    return error || !uid ? undefined : { uuid: uid, name: name ?? '', meshs: [] };
  }
}
