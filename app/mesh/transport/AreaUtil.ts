import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeKitModel } from '../../core/homeKitModel';
import { forgetMesh } from '../../core/lifetimes';
import { log } from '../../core/log';
import { getvAddr } from '../devices/lookups';
import { QxBleApi } from '../QxBleApi';
import { cancelPendingJoin, comeBack, joinSoon, nameMesh } from './join';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { isOnBluetooth, setTransport } from './transport';

/** The areas of a home. Each area is a mesh of its own. */
export const AreaUtil = {
  /**
   * Makes the area the current one. Without Bluetooth the phone doesn't join it: the bridge then only
   * knows for which mesh it creates frames and adds devices.
   */
  switchArea(meshId: string | number, password: string, name: string, areaUid: string, byBluetooth: boolean): void {
    log('AreaUtil switchArea:', meshId, name, byBluetooth);
    const id = String(meshId);
    // Gateways reach all areas at once, so their state is kept for when the user returns.
    const leavesMesh = byBluetooth || isOnBluetooth();
    if (leavesMesh && id !== String(AppGlobals.MESH_ID)) {
      forgetMesh();
      QxBleApi.API_clear_list();
    }
    AreaUtil.initUsingNetInfo(id, password, name, areaUid);
    if (leavesMesh) AppGlobals.JOIN_MESH = 0;
    cancelPendingJoin();
    QxBleApi.exitNet();
    if (!byBluetooth) {
      QxBleApi.API_set_mesh_info(id, password, name, true);
      QxBleApi.storageEnable(AppGlobals.UUID, true);
      return;
    }
    setTransport('bluetooth');
    // With Bluetooth off, the bridge reports nothing, but the gateway reaches this area too, through the cloud or on the LAN.
    const isOff = RemoteUtil.BLE_MANAGER_STATE === 'off';
    if (isOff) {
      QxBleApi.API_set_mesh_info(id, password, name, true);
      events.emit('get_gate_way_btAddr', 1);
      events.emit('search_dnssd', 1);
    }
    joinSoon(() => {
      QxBleApi.API_clear_list();
      QxBleApi.switchNet(id, password, name, true);
      QxBleApi.storageEnable(AppGlobals.UUID, true);
    }, isOff);
  },

  /**
   * Makes the area the current one so that a device can be added to it. If none was added, call the returned function to switch
   * back; it does nothing if the user has changed to another area by then.
   */
  chooseArea(meshId: string, password: string, name: string, areaUid: string): () => void {
    const { MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    AreaUtil.switchArea(meshId, password, name, areaUid, false);
    return () => {
      if (AppGlobals.MESH_ID === meshId) AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, isOnBluetooth());
    };
  },

  /** Rejoins the current area over Bluetooth after the phone has left it. */
  rejoin(): void {
    const { MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, true);
  },

  /**
   * Call this when a device couldn't be added. No message that the mesh is connected will replace the one about that. Emit
   * `add_single_device` first, as its listeners may join the mesh, too.
   */
  returnFromAdding(): void {
    if (!isOnBluetooth()) return;
    AreaUtil.rejoin();
    comeBack();
  },

  /** Makes the area the current one in the app's state and stored values, without joining it. */
  initUsingNetInfo(meshId: string | number, password: string, name: string, areaUid: string): void {
    PingUtil.IS_FIRST_JOIN_MESH = true;
    nameMesh(String(meshId), password);
    Object.assign(AppGlobals, { USING_NAME: name, MESH_UID: areaUid } satisfies Partial<typeof AppGlobals>);
    // In HomeKit mode, the stored values stay those of the account.
    if (HomeKitModel.IS_HOME_KIT_MODEL) return;
    ConfigStore.putValue('using', String(meshId));
    ConfigStore.putValue('meshUid', areaUid);
  },

  /** Leaves the current mesh and selects a new one, which its first device will create. */
  creatArea(meshId: string | number, password: string): void {
    log('AreaUtil creatArea:', meshId);
    QxBleApi.exitNet();
    QxBleApi.API_set_mesh_info(String(meshId), password, AppGlobals.USING_HOME_NAME, true);
  },

  /** Asks a device of the current mesh to move to another one. It answers with the app event `change_mesh_info`. */
  changeArea(btAddr: string, meshId: string | number, password: string): void {
    const address = getvAddr(btAddr);
    if (!address.length) return;
    QxBleApi.apiMeshSwitchPrepareRandom();
    QxBleApi.apiMeshSwitchPrepare(address, meshId, password);
    QxBleApi.apiMeshSwitchStart(address, 1, -90);
  },
};
