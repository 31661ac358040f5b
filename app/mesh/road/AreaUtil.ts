import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeKitModel } from '../../core/homeKitModel';
import { forgetMesh } from '../../core/lifetimes';
import { log } from '../../core/log';
import { getvAddr } from '../devices/lookups';
import { QxBleApi } from '../QxBleApi';
import { cancelPendingJoin, joinSoon, nameMesh } from './join';
import { PingUtil } from './PingUtil';
import { RemoteUtil } from './RemoteUtil';
import { isOnBluetooth, takeRoad } from './road';

/** The areas of a home, each of which is a mesh. */
export const AreaUtil = {
  /**
   * Makes the area the current one. Without Bluetooth the phone does not join it: the bridge then only
   * knows for which mesh it makes frames and adds devices.
   */
  switchArea(meshId: string | number, password: string, name: string, areaUid: string, byBluetooth: boolean): void {
    log('AreaUtil switchArea:', meshId, name, byBluetooth);
    const id = String(meshId);
    // Gateways lead to all areas at once, and whoever returns to an area finds it as it was.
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
    takeRoad('bluetooth');
    // The bridge says nothing then, and the gateway leads to this area, too.
    if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('get_gate_way_btAddr', 1);
    joinSoon(() => {
      QxBleApi.API_clear_list();
      QxBleApi.switchNet(id, password, name, true);
      QxBleApi.storageEnable(AppGlobals.UUID, true);
    });
  },

  /**
   * Makes the area the current one for a device that is to be added to it. What it answers leads back, unless the
   * person has gone on to another one by then: for when no device comes.
   */
  chooseArea(meshId: string, password: string, name: string, areaUid: string): () => void {
    const { MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    AreaUtil.switchArea(meshId, password, name, areaUid, false);
    return () => {
      if (AppGlobals.MESH_ID === meshId) AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, isOnBluetooth());
    };
  },

  /** Back into the current area by Bluetooth, after the phone has left it. */
  rejoin(): void {
    const { MESH_ID, MESH_PWD, USING_NAME, MESH_UID } = AppGlobals;
    AreaUtil.switchArea(MESH_ID, MESH_PWD, USING_NAME, MESH_UID, true);
  },

  /** Makes the area the current one in what the app knows and stores. The phone is in it already. */
  initUsingNetInfo(meshId: string | number, password: string, name: string, areaUid: string): void {
    PingUtil.IS_FIRST_JOIN_MESH = true;
    nameMesh(String(meshId), password);
    Object.assign(AppGlobals, { USING_NAME: name, MESH_UID: areaUid } satisfies Partial<typeof AppGlobals>);
    // Stored is the one of the account.
    if (HomeKitModel.IS_HOME_KIT_MODEL) return;
    ConfigStore.putValue('using', String(meshId));
    ConfigStore.putValue('meshUid', areaUid);
  },

  /** Leaves the mesh for one that its first device is still to make. */
  creatArea(meshId: string | number, password: string): void {
    log('AreaUtil creatArea:', meshId);
    QxBleApi.exitNet();
    QxBleApi.API_set_mesh_info(String(meshId), password, AppGlobals.USING_HOME_NAME, true);
  },

  /** Asks one device of the current mesh to go over to another. Its answer is the app event `change_mesh_info`. */
  changeArea(btAddr: string, meshId: string | number, password: string): void {
    const address = getvAddr(btAddr);
    if (!address.length) return;
    QxBleApi.apiMeshSwitchPrepareRandom();
    QxBleApi.apiMeshSwitchPrepare(address, meshId, password);
    QxBleApi.apiMeshSwitchStart(address, 1, -90);
  },
};
