import { HomeApiTable } from '../../cloud/services/HomeApiTable';
import { MessageCatalog } from '../../core/MessageCatalog';
import { BleUtil } from '../../mesh/BleUtil';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { HomeMeshService } from '../roads/HomeMeshService';
import { ReplaceUtil } from '../roads/ReplaceUtil';

/** A bridge gets a mesh of its own. Until the cloud has it, nobody but this phone knows its password. */
export class BridgeMesh {
  private meshId = '';
  private password = '';

  /** The phone leaves the home's mesh for the new one. Answers what went wrong. */
  async prepare(isWanted: () => boolean): Promise<string | undefined> {
    const { meshId, error } = await HomeApiTable.meshIdCreate();
    if (!isWanted()) return undefined;
    if (!meshId) return error || MessageCatalog.t('toast29');
    this.meshId = String(meshId);
    this.password = BleUtil.randPwd();
    AreaUtil.creatArea(this.meshId, this.password);
    return undefined;
  }

  /** Makes it an area of the home. After a refusal it can be tried again. */
  async register(name: string, isWanted: () => boolean): Promise<string | undefined> {
    const { meshId = this.meshId, pwd = this.password, uid = '', error } = await HomeMeshService.createMesh(this.meshId, name, this.password);
    if (error || !isWanted()) return error || undefined;
    AreaUtil.initUsingNetInfo(meshId, pwd, name, uid);
    this.meshId = '';
    return undefined;
  }

  /** Back home, unless the new mesh is a part of it by now. */
  leave(): void {
    if (this.meshId) ReplaceUtil.joinInitMesh();
    this.meshId = '';
  }
}
