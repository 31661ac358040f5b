import { getHomeList } from '../../cloud/HttpUtil/home';
import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { HomeApiV5Table } from '../../cloud/services/HomeApiV5Table';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { isProvider } from '../../core/conditions';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { createQueue } from '../../core/createQueue';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import { BleUtil } from '../../mesh/BleUtil';
import { newRooms, usualRooms } from '../../mesh/demo/demoHome';
import { readMembers } from '../members/homeMembers';
import { changeHome, type HomeRef } from '../transports/changeHome';
import { HomeMeshService } from '../transports/HomeMeshService';
import { enterMeshes } from '../transports/storedHome';
import { createRoomsAndScenes, localMesh, refusalOf } from './createRoomsAndScenes';

/** One version for each possible group id. */
const VERSIONS = 256;

/** A home whose creation was interrupted, unless it was deleted or is in use by now. */
async function begunHome(): Promise<HomeRef | undefined> {
  const home = readJson('newHome');
  if (!home) return undefined;
  const [{ devices }, members] = await Promise.all([HomeApiV5Table.deviceList({ homeUid: home.uuid }), readMembers(home.uuid)]);
  // A service provider is none of the members.
  return devices?.length === 0 && members && members.length <= Number(!isProvider()) ? home : undefined;
}

/** One at a time, so that an immediate retry can't create a second home. */
const enqueue = createQueue();

/**
 * Creates a home with its first mesh, rooms and scenes. The phone stays in its present home until the server has all of it.
 * A retry, even after the app was closed in between, skips what the server has already accepted.
 */
export class HomeCreation {
  private mesh?: HomeMesh;
  private readonly password = BleUtil.randPwd();

  constructor(private home?: HomeRef) {}

  /** Resolves with the server's error message, if any. */
  create(name: string): Promise<string | undefined> {
    return enqueue(async () => {
      const begun = this.home ? undefined : await begunHome();
      if (begun && begun.name !== name) {
        // Finish it first: only one home is remembered, and without an area nobody could enter or delete it.
        const refusal = await new HomeCreation(begun).make(begun.name);
        if (refusal !== undefined) return refusal;
      } else if (begun) {
        this.home = begun;
      }
      return this.make(name);
    });
  }

  async make(name: string): Promise<string | undefined> {
    const refusal = (await this.register(name)) ?? (await this.addMesh(this.home!)) ?? (await createRoomsAndScenes(this.home!.uuid, newRooms(usualRooms())));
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

  /** Call this after `create` has succeeded. The phone leaves its home for the new one. */
  enter(): void {
    const home = this.home!;
    const mesh = this.mesh!;
    // Until the server's list has come.
    AppGlobals.HOME_LIST = [...AppGlobals.HOME_LIST.filter(({ uuid }) => uuid !== home.uuid), { ...home, homes: [{ meshId: mesh.meshId, password: mesh.pwd, name: mesh.name }] }];
    writeJson('homeRoles', { ...readJson('homeRoles'), [home.uuid]: AppGlobals.OWNER });
    changeHome(home, () => enterMeshes(home.uuid, [mesh]));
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

/** Finishes a home whose creation was interrupted by closing the app. Resolves with true if the account has a new home. */
export const finishNewHome = (): Promise<boolean> => enqueue(async () => {
  const home = await begunHome();
  if (!home || (await new HomeCreation(home).make(home.name)) !== undefined) return false;
  await getHomeList();
  return true;
});
