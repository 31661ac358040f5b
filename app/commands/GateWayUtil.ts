import { AppGlobals } from '../core/AppGlobals';
import { BleUtil } from '../mesh/BleUtil';
import { VENDOR_OP_WIFI_GATE_WAY } from '../mesh/frames/operations';
import { gatewayHome } from '../mesh/frames/settings';
import { MeshUtil } from '../mesh/MeshUtil';
import { QxBleApi } from '../mesh/QxBleApi';

/** Settings that Wi-Fi gateways and bridges take over the mesh. */
export const GateWayUtil = {
  /** Gateways whose next report of their home is to be left as it is. */
  GET_HOME_UID_BTADDR: [] as string[],

  /** Binds the gateway to a home; an empty uid releases it. */
  setWifiHomeUid(btAddr: string, homeUid: string): void {
    const frame = gatewayHome.set.make({ homeUid: BleUtil.stringToByte(homeUid) });
    QxBleApi.vendorSend(MeshUtil.reversedAddress(btAddr), AppGlobals.UNIT0, VENDOR_OP_WIFI_GATE_WAY, frame);
  },
};
