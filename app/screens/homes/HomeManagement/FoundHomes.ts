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
  private names = new Map<string, Promise<HomeListRow | undefined>>();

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
    this.names = new Map();
    QxBleApi.scanNet();
    this.page.after('scan', SCAN_MS, () => {
      QxBleApi.stopScanNet(0);
      this.finished();
    });
  }

  /** All are looked up at once, and listed in the order in which they were found. */
  private async resolve(meshes: BridgeEvents['onHomeidFound']): Promise<void> {
    const { asked, homes } = this;
    const lookups = meshes.flatMap(({ homeid, centralAddr }) => {
      // A scan leaves out leading zeros.
      const id = homeid.padStart(4, '0');
      if (asked.has(id)) return [];
      asked.add(id);
      return this.lookUp(id, centralAddr);
    });
    for (const lookup of lookups) {
      for (const { mesh, home } of await lookup) {
        if (!this.page.isMounted || this.homes !== homes) return;
        if (!home) continue;
        const { meshId, pwd, uid, name: meshName } = mesh;
        const found: HomeListMesh = { meshId, pwd, uid, meshName, uuid: home.uuid, name: home.name };
        const known = homes.get(home.uuid)?.meshs ?? [];
        homes.set(home.uuid, { ...home, meshs: known.some(({ uid: other }) => other === uid) ? known : [...known, found] });
        this.changed([...homes.values()]);
      }
    }
  }

  private async lookUp(meshId: string, bdAddr?: string) {
    const { meshs = [] } = await HomeMeshService.getMeshList({ bdAddr }, meshId);
    return Promise.all(meshs.map(async mesh => ({ mesh, home: await this.nameOf(mesh.homeUid) })));
  }

  /** Several meshes may be of one home. */
  private nameOf(homeUid: string): Promise<HomeListRow | undefined> {
    const known = this.names.get(homeUid);
    if (known) return known;
    const asked = HomeMeshService.getHome(homeUid).then(({ error, uid, name }) => (error || !uid ? undefined : { uuid: uid, name: name ?? '', meshs: [] }));
    this.names.set(homeUid, asked);
    return asked;
  }
}
