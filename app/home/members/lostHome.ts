import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { getHomeList } from '../../cloud/HttpUtil/home';
import { AppGlobals } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { within } from '../../core/within';
import { deleteHome } from '../configuration/configurationDevices';
import { GateWayUtil } from '../gateway/GateWayUtil';
import { allDevices } from '../lists/deviceLists';
import { loseHome } from '../roads/leaveAccount';
import { clearGatewayScenes } from '../scenes/AdvanceSceneUtil';

const GATEWAY_MS = 5000;

/** The server no longer counts the home as the account's. If it is the current one, the phone goes out of it. */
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

/** The server has deleted the home. If the person is still there, its devices leave the mesh, and a gateway that served its owner is free again. */
export async function clearDeletedHome(home: string, hadOwner: boolean): Promise<void> {
  if (home === AppGlobals.UUID) await freeDevices(hadOwner);
  forgetHomeOf(home, HomeChange.GONE);
}

async function freeDevices(hadOwner: boolean): Promise<void> {
  const isHere = stillHere();
  const gateway = AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR;
  if (hadOwner && gateway) {
    // It is told while the phone still reaches it.
    await within(GATEWAY_MS, clearGatewayScenes());
    if (isHere()) GateWayUtil.setWifiHomeUid(gateway, '');
  }
  if (isHere()) deleteHome();
}
