import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { log } from '../../core/log';
import { settings } from '../../core/settings';
import { isAddressText, reversedAddress } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/road/AreaUtil';
import { GatewayAppProtocol } from '../../mesh/road/GatewayAppProtocol';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { hasLanBroker, isOwnLink } from '../../mesh/road/road';
import { selectMeshOf } from '../configuration/configurationDevices';

const TEMPORARY_MESH = { meshId: '1111', name: '替换' };
const LINK_TAG = 'zorvikkin';

/** A new device takes the place of an old one, in a temporary mesh of their own. */
export const ReplaceUtil = {
  /** The frames that the bridge makes, and what it tells of a direct link, belong to a replacement. */
  IS_REPLACE: false,
  /** The phone has left its area, for the temporary mesh or for that of a device which comes back. What it hears there is no news of its own. */
  isAway: false,

  joinNewMesh(): void {
    ReplaceUtil.isAway = true;
    MqttUtil.closeHomeTopic(AppGlobals.UUID);
    // Gateways on the LAN lead to no device that is still to be added.
    RemoteUtil.setDataTransmitByBLE(true);
    QxBleApi.exitNet();
    QxBleApi.API_clear_list();
    // The first count of devices there leads to a list of them.
    AppGlobals.ALL_DEVICES_NUM = 0;
    QxBleApi.API_set_mesh_info(TEMPORARY_MESH.meshId, settings.replacementMeshPassword, TEMPORARY_MESH.name, true);
  },

  /**
   * Back into the home's mesh. Without `isJoined` it is only chosen, for the device with this address to be added to.
   * Answers whether the phone joins it now.
   */
  joinInitMesh(isJoined = true, btAddr = ''): boolean {
    MqttUtil.resumeHomeTopic(AppGlobals.UUID);
    if (isJoined) ReplaceUtil.isAway = false;
    if (isJoined && !hasLanBroker() && RemoteUtil.BLE_MANAGER_STATE !== 'off') {
      AreaUtil.rejoin();
      return true;
    }
    QxBleApi.exitNet();
    QxBleApi.setDataTransmitByBLE(isOwnLink());
    // Gateways, too, carry only frames that were made for the home's mesh.
    selectMeshOf(btAddr);
    if (isJoined && hasLanBroker()) {
      GatewayAppProtocol.REPING_MESH = AppGlobals.HOME_MESH_LIST.map(({ meshId }) => String(meshId));
      RemoteUtil.setDataTransmitByBLE(false);
      events.emit('mesh_status', 1);
    }
    return false;
  },

  /** For a phone that joins another home or area by itself. */
  leaveNewMesh(): void {
    if (!ReplaceUtil.isAway) return;
    ReplaceUtil.isAway = false;
    QxBleApi.setDataTransmitByBLE(isOwnLink());
    if (AppGlobals.UUID) MqttUtil.resumeHomeTopic(AppGlobals.UUID);
  },

  /** The new device goes on under the old one's address. */
  replaceBtAddr(newAddress: string, oldAddress: string): void {
    log('ReplaceUtil', newAddress, oldAddress);
    QxBleApi.qxTest('ReplaceUtil', `${newAddress} ${oldAddress}`);
    if (!isAddressText(newAddress) || !isAddressText(oldAddress)) return;
    QxBleApi.set3rdBtaddr(reversedAddress(newAddress), reversedAddress(oldAddress).reverse(), 1);
  },

  /** The device shall stay as it is when it goes over to another mesh. */
  setConfigKeepSetting(btAddr: string): void {
    QxBleApi.setReconfigKeepSetting(reversedAddress(btAddr));
  },

  /** iOS names devices otherwise. */
  connectByBle(address: string | readonly number[]): void {
    QxBleApi.connect(address, LINK_TAG);
  },

  setTouchAddr(btAddr: string): void {
    QxBleApi.setTouchAddr(btAddr);
  },
};
