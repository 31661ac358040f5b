import { getHomeList } from '../../cloud/HttpUtil/home';
import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isProvider } from '../../core/conditions';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import { BleUtil } from '../../mesh/BleUtil';
import { newRooms, usualRooms } from '../../mesh/demo/demoHome';
import { readMembers } from '../members/homeMembers';
import { goHome, type HomeRef } from '../roads/goHome';
import { HomeMeshService } from '../roads/HomeMeshService';
import { enterMeshes } from '../roads/storedHome';
import { furnish, localMesh, refusalOf } from './furnish';

/** A group id for each byte. */
const VERSIONS = 256;

/** One that was left half-way, unless it is gone by now or somebody has moved in. */
async function begunHome(): Promise<HomeRef | undefined> {
  const home = readJson('newHome');
  if (!home) return undefined;
  const [{ devices }, members] = await Promise.all([HomeApiV5Table.deviceList({ homeUid: home.uuid }), readMembers(home.uuid)]);
  // A service provider is none of the members.
  return devices?.length === 0 && members && members.length <= Number(!isProvider()) ? home : undefined;
}

let before: Promise<unknown> = Promise.resolve();

/** Whoever tries again at once must not begin a second home beside the one that is being made. */
function afterOthers<Result>(work: () => Promise<Result>): Promise<Result> {
  const done = before.then(work);
  before = done.catch(() => {});
  return done;
}

/**
 * A new home with its first mesh, rooms and scenes. Until all of it stands on the server the phone stays where it
 * is. What was accepted is not asked for again when the person tries once more, nor after the app was closed in the middle.
 */
export class HomeCreation {
  private mesh?: HomeMesh;
  private readonly password = BleUtil.randPwd();

  constructor(private home?: HomeRef) {}

  /** Answers what was refused. */
  create(name: string): Promise<string | undefined> {
    return afterOthers(async () => {
      const begun = this.home ? undefined : await begunHome();
      if (begun && begun.name !== name) {
        // Only one is remembered, and without an area nobody could enter or remove it.
        const refusal = await new HomeCreation(begun).make(begun.name);
        if (refusal !== undefined) return refusal;
      } else if (begun) {
        this.home = begun;
      }
      return this.make(name);
    });
  }

  async make(name: string): Promise<string | undefined> {
    const refusal = (await this.register(name)) ?? (await this.addMesh(this.home!)) ?? (await furnish(this.home!.uuid, newRooms(usualRooms())));
    if (refusal === undefined) ConfigStore.putValue('newHome', '0');
    return refusal;
  }

  private async register(name: string): Promise<string | undefined> {
    if (this.home) return this.rename(this.home, name);
    const { error, uid } = await HomeMeshService.createHome(name);
    if (error || !uid) return refusalOf(error);
    this.home = { uuid: uid, name };
    writeJson('newHome', this.home);
    return undefined;
  }

  private async rename(home: HomeRef, name: string): Promise<string | undefined> {
    if (home.name === name) return undefined;
    const { error } = await HomeMeshService.updateHome(home.uuid, { name });
    if (error) return error;
    home.name = name;
    writeJson('newHome', home);
    return undefined;
  }

  private async addMesh({ uuid }: HomeRef): Promise<string | undefined> {
    if (this.mesh) return undefined;
    const { error: unread, meshs } = await HomeMeshService.getHomeMeshList(uuid);
    if (!meshs) return refusalOf(unread);
    this.mesh = meshs[0];
    if (this.mesh) return undefined;
    const { error, meshId } = await HomeApiTable.meshIdCreate();
    if (error || !meshId) return refusalOf(error);
    const mesh = { meshId: String(meshId), pwd: this.password, name: MessageCatalog.t('default_area') };
    const created = await HomeMeshService.createMesh(mesh.meshId, mesh.name, mesh.pwd, uuid);
    if (created.error) return created.error;
    this.mesh = { ...mesh, uid: created.uid ?? '' };
    return undefined;
  }

  /** To be called once nothing was refused: the phone leaves its home for the new one. */
  enter(): void {
    const home = this.home!;
    const mesh = this.mesh!;
    // Until the server's list has come.
    AppGlobals.HOME_LIST = [...AppGlobals.HOME_LIST.filter(({ uuid }) => uuid !== home.uuid), { ...home, homes: [{ meshId: mesh.meshId, password: mesh.pwd, name: mesh.name }] }];
    writeJson('homeRoles', { ...readJson('homeRoles'), [home.uuid]: AppGlobals.OWNER });
    goHome(home, () => enterMeshes(home.uuid, [mesh]));
    this.keepDocument(home, mesh);
    events.emit('create', HomeChange.ADDED);
    void getHomeList();
  }

  private keepDocument({ uuid, name }: HomeRef, mesh: HomeMesh): void {
    const netData = [localMesh(mesh, newRooms(usualRooms()))];
    const groupsVersion = Array<number>(VERSIONS).fill(0);
    writeJson('data', { data: [{ name, location: '', authority: AppGlobals.ADMIN, uuid, netData, groupsVersion }] });
  }
}

/** For a home that was begun before the app was closed. Answers whether the account has one more now. */
export const finishNewHome = (): Promise<boolean> => afterOthers(async () => {
  const home = await begunHome();
  if (!home || (await new HomeCreation(home).make(home.name)) !== undefined) return false;
  await getHomeList();
  return true;
});
