import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';

/** A new device takes the place of an old one, in a temporary mesh of their own. */
export const ReplaceUtil = {
  /** Back into the home's mesh. */
  joinInitMesh(): void {
    const { UUID, MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    MqttUtil.startHomeTopic(UUID);
    if (RemoteUtil.IS_CONNECT_BY_BLE) return AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, true);
    QxBleApi.exitNet();
    RemoteUtil.setDataTransmitByBLE(false);
  },
};
