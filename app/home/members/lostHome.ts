import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { getHomeList } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { pause } from '../../core/pause';
import { withTimeout } from '../../core/withTimeout';
import { isOwnLink } from '../../mesh/transport/transport';
import { deleteHome } from '../configuration/configurationDevices';
import { GateWayUtil } from '../gateway/GateWayUtil';
import { allDevices } from '../lists/deviceLists';
import { clearGatewayScenes } from '../scenes/AdvanceSceneUtil';
import { loseHome } from '../transports/leaveAccount';

const GATEWAY_MS = 5000;
/** The bridge returns frames for a gateway to the app, which can't send them after leaving the home. */
const SENDING_MS = 1000;

/** Call this when the home no longer belongs to the account. If it is the current one, the phone leaves it. */
export function forgetHomeOf(homeUid: string, change: number = HomeChange.SWITCHED): void {
  if (homeUid === AppGlobals.UUID) {
    loseHome();
    allDevices([]);
    events.emit('devices_change', 1);
    events.emit('create', change);
  }
  events.emit('delete_home', 1);
  void getHomeList();
}

/**
 * Call this when the server has deleted the home. If it is the current one, removes its devices from the mesh, and frees
 * the gateway that served its owner.
 */
export async function clearDeletedHome(home: string, hadOwner: boolean): Promise<void> {
  if (home === AppGlobals.UUID) await freeDevices(hadOwner);
  forgetHomeOf(home, HomeChange.GONE);
}

async function freeDevices(hadOwner: boolean): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const gateway = AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR;
  if (hadOwner && gateway) {
    // First, while the phone can still reach the gateway.
    await withTimeout(GATEWAY_MS, clearGatewayScenes());
    if (isSameMesh()) GateWayUtil.setWifiHomeUid(gateway, '');
  }
  if (!isSameMesh()) return;
  deleteHome();
  if (!isOwnLink()) await pause(SENDING_MS);
}
