import { AdvanceSceneConstants } from '../../cloud/AdvanceSceneConstants';
import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isLoggedIn, isVisitor } from '../../core/conditions';
import { clearKeys, ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { log } from '../../core/log';
import { cancelPendingJoin } from '../../mesh/road/join';
import { PingUtil } from '../../mesh/road/PingUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { AdvanceSceneUtil } from '../scenes/AdvanceSceneUtil';
import { initHomeAirSystem } from './ServerUtil/airSystems';
import { getIpByServerByProvider } from './ServerUtil/gateways';
import { getMeshUid, initHomeDevice, initHomeGroup, initHomeRhythm, initHomeScene } from './ServerUtil/lists';
import { initHomeDeviceUnitGroups } from './ServerUtil/unitGroups';

/** What the app holds of a home: reloaded when the person enters it, forgotten when they leave the account. */

/** Nothing of the mesh before counts in the next one. */
export function forgetMesh(): void {
  Object.assign(AppGlobals, {
    ALL_DEVICES_NUM: 0,
    ALL_DEVICES: [],
    ALL_DEVICES_UNITS: [],
    ADD_SINGLE_BTADDR: '',
    REPLACE_BTADDR: '',
    OTA_DATA: [],
    HOMEKIT_IP: '',
    IS_ADD_SINGLE_DEVICE: false,
  } satisfies Partial<typeof AppGlobals>);
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  AdvanceSceneConstants.HOMEKIT_GATEWAY_BTADDR = '';
  AirUtil.IS_AIR_HVAC = false;
  PingUtil.IS_PING_SINGLE = false;
  PingUtil.CHANGE_PID_MAC = [];
  ConfigStore.putValue('fingerPrint', '0');
}

/** To be called once `UUID` and `MESH_ID` name the home and mesh. Only a member with an account has a home on the server. */
export async function joinMeshSyncData(): Promise<void> {
  const { LOGIN_STATUS, AUTHORITY, NETWORK_ERROR, UUID: homeUid } = AppGlobals;
  log('MeshUtil joinMeshSyncData:', LOGIN_STATUS, AUTHORITY, NETWORK_ERROR, homeUid);
  forgetMesh();
  MqttUtil.startHomeTopic(homeUid);
  events.emit('is_ota', false);
  if (!isLoggedIn() || isVisitor() || homeUid === '') return;

  // Rooms, groups and units come first: every tab needs them.
  void getIpByServerByProvider();
  await Promise.all([
    initHomeDeviceUnitGroups({ action: 'update' }),
    initHomeGroup(),
    initHomeRhythm(),
    getMeshUid(),
  ]);
  if (AppGlobals.UUID !== homeUid) return;
  await Promise.all([
    initHomeDevice(),
    initHomeScene(),
    initHomeAirSystem(),
    AdvanceSceneUtil.cacheDetail().then(() => AdvanceSceneUtil.cacheSimple()),
  ]);
}

/** To be called while `UUID` still names the home that is left. */
export function clearSaveData(): void {
  cancelPendingJoin();
  clearKeys('endsWithAccount', AppGlobals.UUID);
  AppGlobals.HOME_LIST = [];
  AppGlobals.SKYFERN_ID = '';
}
