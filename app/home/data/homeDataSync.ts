import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { isLoggedIn, isVisitor } from '../../core/conditions';
import { clearAccount } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { forgetHome } from '../../core/lifetimes';
import { log } from '../../core/log';
import { cancelPendingJoin } from '../../mesh/transport/join';
import { AdvanceSceneUtil } from '../scenes/AdvanceSceneUtil';
import { loadHomeAirSystems } from './ServerUtil/airSystems';
import { askedHomeGateway, getIpByServerByProvider } from './ServerUtil/gateways';
import { getMeshUid, loadHomeDevices, loadHomeGroups, loadHomeRhythms, loadHomeScenes } from './ServerUtil/lists';
import { loadHomeUnits } from './ServerUtil/unitGroups';

/** The app's data of a home: loaded when the user enters it, cleared when they leave the account. */

/** To be called once `UUID` and `MESH_ID` name the home and mesh. Only a member with an account has a home on the server. */
export async function joinMeshSyncData(): Promise<void> {
  const { LOGIN_STATUS, AUTHORITY, NETWORK_ERROR, UUID: homeUid } = AppGlobals;
  log('MeshUtil joinMeshSyncData:', LOGIN_STATUS, AUTHORITY, NETWORK_ERROR, homeUid);
  const gateways = askedHomeGateway(homeUid);
  forgetHome();
  MqttUtil.startHomeTopic(homeUid);
  events.emit('is_ota', false);
  if (!isLoggedIn() || isVisitor() || homeUid === '') return;

  // Rooms, groups and units come first: every tab needs them.
  void getIpByServerByProvider(gateways);
  await Promise.all([
    loadHomeUnits(),
    loadHomeGroups(),
    loadHomeRhythms(),
    getMeshUid(),
  ]);
  if (AppGlobals.UUID !== homeUid) return;
  await Promise.all([
    loadHomeDevices(),
    loadHomeScenes(),
    loadHomeAirSystems(),
    AdvanceSceneUtil.cacheDetail().then(() => AdvanceSceneUtil.cacheSimple()),
  ]);
}

export function clearSaveData(): void {
  cancelPendingJoin();
  clearAccount();
  AppGlobals.HOME_LIST = [];
  AppGlobals.SKYFERN_ID = '';
}
