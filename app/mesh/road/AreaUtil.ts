import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { forgetMesh } from '../../core/lifetimes';
import { log } from '../../core/log';
import { getvAddr } from '../devices/lookups';
import { QxBleApi } from '../QxBleApi';
import { cancelPendingJoin, joinSoon, nameMesh } from './join';
import { PingUtil } from './PingUtil';
import { takeRoad } from './road';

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
    if (byBluetooth && id !== String(AppGlobals.MESH_ID)) forgetMesh();
    PingUtil.IS_FIRST_JOIN_MESH = true;
    nameMesh(id, password);
    Object.assign(AppGlobals, { USING_NAME: name, MESH_UID: areaUid, JOIN_MESH: 0 } satisfies Partial<typeof AppGlobals>);
    ConfigStore.putValue('using', id);
    ConfigStore.putValue('meshUid', areaUid);
    cancelPendingJoin();
    QxBleApi.exitNet();
    if (!byBluetooth) {
      QxBleApi.API_set_mesh_info(id, password, name, true);
      QxBleApi.storageEnable(AppGlobals.UUID, true);
      return;
    }
    takeRoad('bluetooth');
    joinSoon(() => {
      QxBleApi.API_clear_list();
      QxBleApi.switchNet(id, password, name, true);
      QxBleApi.storageEnable(AppGlobals.UUID, true);
    });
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
