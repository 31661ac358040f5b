import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { log } from '../../core/log';
import { settings } from '../../core/settings';
import { isAddressText, reversedAddress } from '../../mesh/control/addressing';
import { QxBleApi } from '../../mesh/QxBleApi';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hasLanBroker, isOwnLink } from '../../mesh/transport/transport';
import { selectMeshOf } from '../configuration/configurationDevices';

const TEMPORARY_MESH = { meshId: '1111', name: '替换' };
const LINK_TAG = 'zorvikkin';

/** For replacing an old device by a new one, which happens in a temporary mesh. */
export const ReplaceUtil = {
  /** True while the bridge's frames, and its events about a direct link, belong to a replacement. */
  IS_REPLACE: false,
  /**
   * True while the phone is outside its area: in the temporary mesh, or in that of a device that comes back. Events from there
   * don't concern its own mesh.
   */
  isAway: false,

  joinNewMesh(): void {
    ReplaceUtil.isAway = true;
    MqttUtil.closeHomeTopic(AppGlobals.UUID);
    // Gateways on the LAN can't reach devices that have yet to be added.
    RemoteUtil.setDataTransmitByBLE(true);
    QxBleApi.exitNet();
    QxBleApi.API_clear_list();
    // Reset, so that the first device count there leads to a device list.
    AppGlobals.ALL_DEVICES_NUM = 0;
    QxBleApi.API_set_mesh_info(TEMPORARY_MESH.meshId, settings.replacementMeshPassword, TEMPORARY_MESH.name, true);
  },

  /**
   * Returns to the home's mesh. Without `isJoined` the mesh is only selected, so that the device with this address can be
   * added to it. Returns whether the phone is joining it now.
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

  /** Call this when the phone joins another home or area instead. */
  leaveNewMesh(): void {
    if (!ReplaceUtil.isAway) return;
    ReplaceUtil.isAway = false;
    QxBleApi.setDataTransmitByBLE(isOwnLink());
    if (AppGlobals.UUID) MqttUtil.resumeHomeTopic(AppGlobals.UUID);
  },

  /** Makes the new device use the old one's address. */
  replaceBtAddr(newAddress: string, oldAddress: string): void {
    log('ReplaceUtil', newAddress, oldAddress);
    QxBleApi.qxTest('ReplaceUtil', `${newAddress} ${oldAddress}`);
    if (!isAddressText(newAddress) || !isAddressText(oldAddress)) return;
    QxBleApi.set3rdBtaddr(reversedAddress(newAddress), reversedAddress(oldAddress).reverse(), 1);
  },

  /** Makes the device keep its settings when it moves to another mesh. */
  setConfigKeepSetting(btAddr: string): void {
    QxBleApi.setReconfigKeepSetting(reversedAddress(btAddr));
  },

  /** iOS uses other addresses for devices. */
  connectByBle(address: string | readonly number[]): void {
    QxBleApi.connect(address, LINK_TAG);
  },

  setTouchAddr(btAddr: string): void {
    QxBleApi.setTouchAddr(btAddr);
  },
};
