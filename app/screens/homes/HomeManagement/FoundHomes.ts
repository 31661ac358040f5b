import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { forEachLimited } from '../../../core/forEachLimited';
import { readHome, writeHome } from '../../../core/homeDocuments';
import type { Screen } from '../../../core/Screen';
import { withTimeout } from '../../../core/withTimeout';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { QxBleApi, type BridgeEvents } from '../../../mesh/QxBleApi';
import { accountHomes, type HomeListMesh, type HomeListRow } from '../homeList';

const SCAN_MS = 5000;
/** How long to wait for the server's answer about a home that the phone already knows. */
const KNOWN_MS = 1000;

/** Homes of the account that have devices. */
const homesWithDevices = new Set<string>();

/** Homes near a service provider, found by the meshes that the phone receives, and homes without devices, which can't be received. */
export class FoundHomes {
  /** By mesh id, four digits: each is looked up once. */
  private asked = new Set<string>();
  private homes = new Map<string, HomeListRow>();
  private names = new Map<string, Promise<string | undefined>>();

  constructor(
    private readonly page: Pick<Screen<object>, 'addCleanup' | 'after' | 'isMounted'>,
    private readonly changed: (rows: HomeListRow[]) => void,
    private readonly finished: () => void,
  ) {}

  listen(): void {
    this.page.addCleanup(QxBleApi.on('onHomeidFound', meshes => void this.resolve(meshes)));
    this.page.addCleanup(() => void QxBleApi.stopScanNet(0));
  }

  /** What was found before stays on screen until something new is. */
  scan(): void {
    this.asked = new Set();
    this.homes = new Map();
    this.names = new Map();
    QxBleApi.scanNet();
    void this.addSilent();
    this.page.after('scan', SCAN_MS, () => {
      QxBleApi.stopScanNet(0);
      this.finished();
    });
  }

  /** Lists homes without devices, which no scan finds, so that the installer can return to add the first. The newest come first. */
  private async addSilent(): Promise<void> {
    const { homes } = this;
    await forEachLimited(accountHomes().reverse(), row => this.addIfSilent(row, homes));
  }

  private async addIfSilent(row: HomeListRow, homes: Map<string, HomeListRow>): Promise<void> {
    const { uuid, meshs } = row;
    if (!meshs.length || homesWithDevices.has(uuid) || !this.page.isMounted || this.homes !== homes) return;
    const reply = await HomeApiV5Table.deviceList({ homeUid: uuid });
    if (!this.page.isMounted || this.homes !== homes) return;
    const known = readHome('homeDevice', uuid);
    const { devices } = reply.error ? known ?? {} : reply;
    if (!devices) return;
    // From this, the phone knows whether there is anything to join.
    if (known || !devices.length) writeHome('homeDevice', { devices }, uuid);
    if (devices.length) return void homesWithDevices.add(uuid);
    if (homes.has(uuid)) return;
    homes.set(uuid, row);
    this.changed([...homes.values()]);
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
      for (const mesh of await lookup) {
        if (!this.page.isMounted || this.homes !== homes) return;
        const { uuid, name } = mesh;
        const known = homes.get(uuid)?.meshs ?? [];
        homes.set(uuid, { uuid, name, meshs: known.some(({ meshId }) => meshId === mesh.meshId) ? known : [...known, mesh] });
        this.changed([...homes.values()]);
      }
    }
  }

  /** If the server fails or is slow, what the phone knows about the account's homes is used. */
  private async lookUp(id: string, bdAddr?: string): Promise<HomeListMesh[]> {
    const known = accountHomes().flatMap(({ meshs }) => meshs).filter(({ meshId }) => meshId.padStart(4, '0') === id);
    const asked = this.ask(id, bdAddr);
    return (known.length ? await withTimeout(KNOWN_MS, asked) : await asked) ?? known;
  }

  /** Undefined when the server did not answer. */
  private async ask(id: string, bdAddr?: string): Promise<HomeListMesh[] | undefined> {
    const reply = await HomeMeshService.getMeshList({ bdAddr }, id);
    if (reply.error && reply.failure) return undefined;
    const { meshs = [] } = reply;
    const names = await Promise.all(meshs.map(({ homeUid }) => this.nameOf(homeUid)));
    return meshs.flatMap(({ meshId, pwd, uid, name: meshName, homeUid: uuid }, index) => {
      const name = names[index];
      return name === undefined ? [] : { meshId, pwd, uid, meshName, uuid, name };
    });
  }

  /** Cached, as several meshes may belong to one home. */
  private nameOf(homeUid: string): Promise<string | undefined> {
    const known = this.names.get(homeUid);
    if (known) return known;
    const asked = HomeMeshService.getHome(homeUid).then(reply => {
      if (reply.error && reply.failure) return accountHomes().find(({ uuid }) => uuid === homeUid)?.name;
      return reply.error ? undefined : reply.name;
    });
    this.names.set(homeUid, asked);
    return asked;
  }
}
