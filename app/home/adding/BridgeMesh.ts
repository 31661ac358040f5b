import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { resetDevices } from '../../mesh/control/deviceOperations';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { registerDevice } from '../sync/registerUnit';
import { HomeMeshService } from '../transports/HomeMeshService';
import { ReplaceUtil } from '../transports/ReplaceUtil';

/** A bridge gets a mesh of its own. Until the cloud has it, nobody but this phone knows its password. */
export class BridgeMesh {
  private meshId = '';
  private password = '';
  /** Address of the bridge; empty while its record is being created. */
  private btAddr = '';
  /** The home whose server was asked to create the mesh. */
  private home = '';

  /** Moves the phone from the home's mesh to a new one. Resolves with an error message, if any. */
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

  /** Adds the mesh to the home as an area, with the bridge in it. Can be repeated after an error. */
  async register(bridge: DeviceUnitRecord, name: string): Promise<string | undefined> {
    const { meshId, password, btAddr } = this;
    const home = (this.home = AppGlobals.UUID);
    // Keeps `discard` from resetting the bridge: the area may still be created if the user leaves now.
    this.btAddr = '';
    const created = await HomeMeshService.createMesh(meshId, name, password);
    // No other mesh gets this id: an earlier request has succeeded, and only its response was lost.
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

  /** Returns the phone to the home's mesh, unless the new mesh is already one of the home's areas. */
  leave(): void {
    if (this.meshId) ReplaceUtil.joinInitMesh();
    this.discard();
  }

  /** For when the phone is joining another mesh already. Resets the bridge, which nobody would find in the abandoned one. */
  discard(): void {
    if (this.btAddr) {
      resetDevices(this.btAddr);
      // The server may have created the mesh, with only its response lost.
      if (this.home) void HomeMeshService.deleteMesh(this.home, this.meshId);
    }
    this.meshId = this.btAddr = this.home = '';
  }
}
