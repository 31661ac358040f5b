import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { resetDevices } from '../../mesh/control/deviceOperations';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { HomeMeshService } from '../roads/HomeMeshService';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { registerDevice } from '../sync/registerUnit';

/** A bridge gets a mesh of its own. Until the cloud has it, nobody but this phone knows its password. */
export class BridgeMesh {
  private meshId = '';
  private password = '';
  /** Of the bridge, unless it is being recorded. */
  private btAddr = '';
  /** Its server was asked to take the mesh. */
  private home = '';

  /** The phone leaves the home's mesh for the new one. Answers what went wrong. */
  async prepare(btAddr: string, isWanted: () => boolean): Promise<string | undefined> {
    const { meshId, error } = await HomeApiTable.meshIdCreate();
    if (!isWanted()) return undefined;
    if (!meshId) return error || MessageCatalog.t('toast29');
    this.meshId = String(meshId);
    this.password = BleUtil.randPwd();
    this.btAddr = btAddr;
    AreaUtil.creatArea(this.meshId, this.password);
    return undefined;
  }

  /** Makes it an area of the home, with the bridge in it. After a refusal it can be tried again. */
  async register(bridge: DeviceUnitRecord, name: string): Promise<string | undefined> {
    const { meshId, password, btAddr } = this;
    const home = (this.home = AppGlobals.UUID);
    // Whoever leaves now may still get the new area.
    this.btAddr = '';
    const created = await HomeMeshService.createMesh(meshId, name, password);
    // Nobody else gets this id: an earlier request was obeyed, and only its answer lost.
    const known = created.error && (await HomeMeshService.getHomeMeshList(home)).meshs?.find(mesh => String(mesh.meshId) === meshId);
    const reply: typeof created = known || created;
    const isThere = this.meshId === meshId;
    if (reply.error) {
      if (isThere) this.btAddr = btAddr;
      else if (!reply.failure) resetDevices(btAddr);
      return reply.error;
    }
    if (!isThere) return undefined;
    AreaUtil.initUsingNetInfo(meshId, password, name, reply.uid ?? '');
    this.meshId = '';
    await registerDevice({ ...bridge, name: bridge.controlId, meshId });
    return undefined;
  }

  /** Back home, unless the new mesh is a part of it by now. */
  leave(): void {
    if (this.meshId) ReplaceUtil.joinInitMesh();
    this.forget();
  }

  /** The phone is on its way into another mesh already. Nobody would find the bridge in the one that it leaves. */
  forget(): void {
    if (this.btAddr) {
      resetDevices(this.btAddr);
      // The server may have obeyed, and only its answer lost.
      if (this.home) void HomeMeshService.deleteMesh(this.home, this.meshId);
    }
    this.meshId = this.btAddr = this.home = '';
  }
}
