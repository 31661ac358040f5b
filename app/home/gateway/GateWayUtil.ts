import { AppGlobals } from '../../core/AppGlobals';
import { perMesh } from '../../core/lifetimes';
import { reversedAddress } from '../../mesh/control/addressing';
import { getAllDevices } from '../../mesh/control/askLists';
import { gatewayHome } from '../../mesh/frames/gateways';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isOnBluetooth } from '../../mesh/road/road';
import { getMeshDevices } from '../data/ServerUtil/meshes';

/** Settings that Wi-Fi gateways and bridges take over the mesh. */
export const GateWayUtil = perMesh(() => ({
  /** Gateways whose next report of their home is to be left as it is. */
  GET_HOME_UID_BTADDR: [] as string[],
}), {
  /** Binds the gateway to a home; an empty uid releases it. */
  setWifiHomeUid(btAddr: string, homeUid: string): void {
    QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, gatewayHome.operation, gatewayHome.set({ homeUid }));
  },

  /** One that serves another home, or none, is bound to this one when it answers. */
  getWifiHomeUid(btAddr: string): void {
    QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, gatewayHome.operation, gatewayHome.get());
  },

  /** A gateway that is gone no longer leads to its mesh. The phone still hears the devices of a mesh that it is in itself. */
  deleteGateWay(btAddr: string): void {
    const { apperanceType, meshId } = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr) ?? {};
    if (apperanceType !== AppGlobals.GATE_WAY || !meshId) return;
    if (isOnBluetooth() && meshId === AppGlobals.MESH_ID) return;
    const devices = getMeshDevices(meshId);
    if (devices.length) QxBleApi.removeDevice(devices.map(({ bdAddr }) => bdAddr));
    getAllDevices('GateWayUtil');
  },
});
