import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { leaveStranded, noteStranded, settleStranded } from '../data/strandedDevices';
import { HomeMeshService } from '../roads/HomeMeshService';
import { ReplaceUtil } from '../roads/ReplaceUtil';
import { registerDevice } from '../sync/registerUnit';

/** A bridge gets a mesh of its own. Until the cloud has it, nobody but this phone knows its password. */
export class BridgeMesh {
  private meshId = '';
  private password = '';
  /** Of the bridge, unless it is being recorded. */
  private btAddr = '';

  /** The phone leaves the home's mesh for the new one. Answers what went wrong. */
  async prepare(btAddr: string, isWanted: () => boolean): Promise<string | undefined> {
    const { meshId, error } = await HomeApiTable.meshIdCreate();
    if (!isWanted()) return undefined;
    if (!meshId) return error || MessageCatalog.t('toast29');
    this.meshId = String(meshId);
    this.password = BleUtil.randPwd();
    this.btAddr = btAddr;
    noteStranded({ bdAddr: btAddr, meshId: this.meshId });
    AreaUtil.creatArea(this.meshId, this.password);
    return undefined;
  }

  /** Makes it an area of the home, with the bridge in it. After a refusal it can be tried again. */
  async register(bridge: DeviceUnitRecord, name: string): Promise<string | undefined> {
    const { meshId, password } = this;
    const home = AppGlobals.UUID;
    // Whoever leaves now may still get the new area.
    this.btAddr = '';
    const { uid = '', error } = await HomeMeshService.createMesh(meshId, name, password);
    const isThere = this.meshId === meshId;
    if (!error) settleStranded(home, bridge.controlId);
    else if (isThere) this.btAddr = bridge.controlId;
    else leaveStranded(bridge.controlId);
    if (error || !isThere) return error || undefined;
    AreaUtil.initUsingNetInfo(meshId, password, name, uid);
    this.meshId = '';
    await registerDevice({ ...bridge, name: bridge.controlId, meshId });
    return undefined;
  }

  /** Back home, unless the new mesh is a part of it by now. */
  leave(): void {
    if (this.meshId) ReplaceUtil.joinInitMesh();
    this.forget();
  }

  /** The phone is on its way into another mesh already. */
  forget(): void {
    this.meshId = '';
    leaveStranded(this.btAddr);
  }
}
