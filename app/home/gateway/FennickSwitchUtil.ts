import { tokenForDevices } from '../../cloud/tokenCipher';
import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { BleUtil } from '../../mesh/BleUtil';
import { sendSetting } from '../../mesh/control/sendSetting';
import { SwitchLayoutConst } from '../../mesh/devices/panelLayouts';
import { gatewayServer } from '../../mesh/frames/gateways';
import { panelLocation, panelRestart } from '../../mesh/frames/partnerDevices';

/** Panels of two partners: the Fennick switch talks to the cloud directly, the QVR touch panel has a screen. */

/** A panel whose mesh the bridge hasn't reported counts as in the current one. */
function isSwitchOfThisMesh(btAddr: string): boolean {
  const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
  if (!unit || SwitchLayoutConst.getSwitchLayout(unit.pid, unit.cid) !== SwitchLayoutConst.SWITCH_LAYOUT_FNPK) return false;
  return !unit.meshId || Number(unit.meshId) === Number(AppGlobals.MESH_ID);
}

/** Degrees with two decimals are near enough for sunrise and sunset. */
const rounded = (degrees: number): number => Number(degrees.toFixed(2));

/** The home's position; zeros until it is known. */
function locationFrame(): number[] {
  return panelLocation.make({ longitude: rounded(AppGlobals.LONGITUDE), latitude: rounded(AppGlobals.LATITUDE) });
}

/** The session token is for this switch in this mesh only, and never for a log. A visitor has none to give. */
function sendServer(btAddr: string): void {
  const token = BleUtil.stringToByte(tokenForDevices());
  if (!token.length) return;
  const homeMeshUid = BleUtil.stringToByte(AppGlobals.MESH_UID);
  sendSetting(btAddr, gatewayServer.set({ homeMeshUid, token }));
}

export const FennickSwitchUtil = {
  /** Gives the switch what it needs to serve the home. */
  setFennickSwitch(btAddr: string): void {
    const location = locationFrame();
    log('FennickSwitchUtilsetFennickSwitch:', btAddr, AppGlobals.MESH_UID, AppGlobals.UUID, location);
    if (!isSwitchOfThisMesh(btAddr)) return log('FennickSwitchUtilsetFennickSwitch: refused to a device that is no such switch', btAddr);
    sendServer(btAddr);
    sendSetting(btAddr, location);
  },

  setFennickLocation(btAddr: string): void {
    log('FennickSwitchUtilsetFennickLocation:', btAddr, AppGlobals.MESH_UID);
    sendSetting(btAddr, locationFrame());
  },

  /** Restarts the touch panel. */
  resetPanel(btAddr: string): void {
    log('FennickSwitchUtilresetPanel:', btAddr);
    sendSetting(btAddr, panelRestart.make({}));
  },
};
