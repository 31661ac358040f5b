import { AppGlobals } from '../../core/AppGlobals';
import { perMesh } from '../../core/lifetimes';
import { reversedAddress } from '../../mesh/control/addressing';
import { getAllDevices } from '../../mesh/control/askLists';
import { gatewayHome } from '../../mesh/frames/gateways';
import { QxBleApi } from '../../mesh/QxBleApi';
import { isOnBluetooth } from '../../mesh/transport/transport';
import { getMeshDevices } from '../data/ServerUtil/meshes';

/** Settings that Wi-Fi gateways and bridges take over the mesh. */
export const GateWayUtil = perMesh(() => ({
  /** Gateways whose next report of their home is ignored. */
  GET_HOME_UID_BTADDR: [] as string[],
}), {
  /** Binds the gateway to a home; an empty uid releases it. */
  setWifiHomeUid(btAddr: string, homeUid: string): void {
    QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, gatewayHome.operation, gatewayHome.set({ homeUid }));
  },

  /** Asks which home the gateway serves. If it is another one or none, the gateway is then bound to this home. */
  getWifiHomeUid(btAddr: string): void {
    QxBleApi.vendorSend(reversedAddress(btAddr), AppGlobals.UNIT0, gatewayHome.operation, gatewayHome.get());
  },

  /** Removes the devices that were only reachable through a deleted gateway. The phone still reaches the devices of its own mesh. */
  deleteGateWay(btAddr: string): void {
    const { apperanceType, meshId } = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr) ?? {};
    if (apperanceType !== AppGlobals.GATE_WAY || !meshId) return;
    if (isOnBluetooth() && meshId === AppGlobals.MESH_ID) return;
    const devices = getMeshDevices(meshId);
    if (devices.length) QxBleApi.removeDevice(devices.map(({ bdAddr }) => bdAddr));
    getAllDevices('GateWayUtil');
  },
});
