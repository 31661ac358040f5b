import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { hasLanBroker } from '../../mesh/road/road';

/** A new device takes the place of an old one, in a temporary mesh of their own. */
export const ReplaceUtil = {
  /** Back into the home's mesh. */
  joinInitMesh(): void {
    const { UUID, MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    MqttUtil.startHomeTopic(UUID);
    if (hasLanBroker()) RemoteUtil.setDataTransmitByBLE(false);
    else AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, true);
  },
};
