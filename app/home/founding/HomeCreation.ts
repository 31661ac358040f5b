import { getHomeList } from '../../cloud/HttpUtil/home';
import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { AppGlobals, type HomeMesh } from '../../core/AppGlobals';
import { readJson, writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { MessageCatalog } from '../../core/MessageCatalog';
import { BleUtil } from '../../mesh/BleUtil';
import { newRooms, usualRooms } from '../../mesh/demo/demoHome';
import { goHome, type HomeRef } from '../roads/goHome';
import { HomeMeshService } from '../roads/HomeMeshService';
import { enterMeshes } from '../roads/storedHome';
import { beginVersions, furnish, localMesh, refusalOf } from './furnish';

/** A group id for each byte. */
const VERSIONS = 256;

/**
 * A new home with its first mesh, rooms and scenes. Until all of it stands on the server the phone stays where it
 * is. What was accepted is not asked for again when the person tries once more.
 */
export class HomeCreation {
  private home?: HomeRef;
  private mesh?: HomeMesh;
  private readonly password = BleUtil.randPwd();

  /** Answers what was refused. */
  async create(name: string): Promise<string | undefined> {
    return (await this.register(name)) ?? (await this.addMesh(this.home!)) ?? furnish(this.home!.uuid, newRooms(usualRooms()));
  }

  private async register(name: string): Promise<string | undefined> {
    if (this.home) return this.rename(this.home, name);
    const { error, uid } = await HomeMeshService.createHome(name);
    if (error || !uid) return refusalOf(error);
    this.home = { uuid: uid, name };
    return undefined;
  }

  private async rename(home: HomeRef, name: string): Promise<string | undefined> {
    if (home.name === name) return undefined;
    const { error } = await HomeMeshService.updateHome(home.uuid, { name });
    if (!error) home.name = name;
    return error || undefined;
  }

  private async addMesh({ uuid }: HomeRef): Promise<string | undefined> {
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
    AppGlobals.HOME_LIST = [...AppGlobals.HOME_LIST, { ...home, homes: [{ meshId: mesh.meshId, password: mesh.pwd, name: mesh.name }] }];
    writeJson('homeRoles', { ...readJson('homeRoles'), [home.uuid]: AppGlobals.OWNER });
    goHome(home, () => enterMeshes(home.uuid, [mesh]));
    this.keepDocument(home, mesh);
    events.emit('create', HomeChange.ADDED);
    void getHomeList();
    void beginVersions(mesh.meshId);
  }

  private keepDocument({ uuid, name }: HomeRef, mesh: HomeMesh): void {
    const netData = [localMesh(mesh, newRooms(usualRooms()))];
    const groupsVersion = Array<number>(VERSIONS).fill(0);
    writeJson('data', { data: [{ name, location: '', authority: AppGlobals.ADMIN, uuid, netData, groupsVersion }] });
  }
}
