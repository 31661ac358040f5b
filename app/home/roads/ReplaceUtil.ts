import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { settings } from '../../core/settings';
import { isAddressText, reversedAddress } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { hasLanBroker, isOwnLink } from '../../mesh/road/road';
import { selectMeshOf } from '../configuration/configurationDevices';

const TEMPORARY_MESH = { meshId: '1111', name: '替换' };
const LINK_TAG = 'zorvikkin';

/** A new device takes the place of an old one, in a temporary mesh of their own. */
export const ReplaceUtil = {
  /** The frames that the bridge makes, and what it tells of a direct link, belong to a replacement. */
  IS_REPLACE: false,
  /** The phone has left the home for the temporary mesh. What it hears there is nothing of the home's. */
  isAway: false,

  joinNewMesh(): void {
    ReplaceUtil.isAway = true;
    MqttUtil.closeHomeTopic(AppGlobals.UUID);
    if (isOwnLink()) QxBleApi.exitNet();
    QxBleApi.API_clear_list();
    QxBleApi.API_set_mesh_info(TEMPORARY_MESH.meshId, settings.replacementMeshPassword, TEMPORARY_MESH.name, true);
  },

  /** Back into the home's mesh. Without `isJoined` it is only chosen, for the device with this address to be added to. */
  joinInitMesh(isJoined = true, btAddr = ''): void {
    ReplaceUtil.isAway = false;
    const { UUID, MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    MqttUtil.startHomeTopic(UUID);
    if (!isJoined) {
      QxBleApi.exitNet();
      QxBleApi.setDataTransmitByBLE(isOwnLink());
      if (hasLanBroker()) selectMeshOf(btAddr);
      else QxBleApi.API_set_mesh_info(String(MESH_ID), MESH_PWD, USING_NAME, true);
    } else if (hasLanBroker()) {
      RemoteUtil.setDataTransmitByBLE(false);
    } else {
      AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, true);
    }
  },

  /** For a phone that joins another home or area by itself. */
  leaveNewMesh(): void {
    if (!ReplaceUtil.isAway) return;
    ReplaceUtil.isAway = false;
    QxBleApi.setDataTransmitByBLE(isOwnLink());
    if (AppGlobals.UUID) MqttUtil.startHomeTopic(AppGlobals.UUID);
  },

  /** The new device goes on under the old one's address, on the mesh and on the server. */
  async replaceBtAddr(newAddress: string, oldAddress: string): Promise<void> {
    log('ReplaceUtil', newAddress, oldAddress);
    QxBleApi.qxTest('ReplaceUtil', `${newAddress} ${oldAddress}`);
    if (!isAddressText(newAddress) || !isAddressText(oldAddress)) return;
    QxBleApi.set3rdBtaddr(reversedAddress(newAddress), reversedAddress(oldAddress).reverse(), 1);
    const { error } = await DeviceUtil.updateDevice(oldAddress, { physicalBdAddr: newAddress });
    if (error) toastShort(error);
  },

  /** The device shall stay as it is when it goes over to another mesh. */
  setConfigKeepSetting(btAddr: string): void {
    QxBleApi.setReconfigKeepSetting(reversedAddress(btAddr));
  },

  connectByBle(btAddr: string): void {
    QxBleApi.connect(btAddr, LINK_TAG);
  },

  setTouchAddr(btAddr: string): void {
    QxBleApi.setTouchAddr(btAddr);
  },
};
