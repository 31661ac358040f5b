import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../core/AppGlobals';
import { LoginStatus } from '../../core/conditions';
import { clearKeys } from '../../core/ConfigStore';
import { QxBleApi } from '../../mesh/QxBleApi';
import { cancelPendingJoin } from '../../mesh/road/join';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { clearSaveData, forgetMesh } from '../data/homeDataSync';
import { mqttClose } from './MultiMqttClientUtil/operations';

/** Ends the roads to the current home and forgets its gateways and devices. The mesh is the caller's to leave. */
export function closeHome(): void {
  cancelPendingJoin();
  mqttClose();
  if (AppGlobals.UUID) {
    MqttUtil.closeRemoteTopic(AppGlobals.UUID);
    MqttUtil.closeHomeTopic(AppGlobals.UUID);
  }
  Object.assign(AppGlobals, { HOMEKIT_BTADDR: '', WIFI_GATE_WAY_BTADDR: '', JOIN_MESH: 0 } satisfies Partial<typeof AppGlobals>);
  forgetMesh();
}

/** Leaves the current home and its mesh. No global names them any more. */
export function leaveHome(): void {
  const isJoined = AppGlobals.JOIN_MESH === 1;
  closeHome();
  if (isJoined) {
    QxBleApi.exitNet();
    QxBleApi.API_clear_list();
  }
  Object.assign(AppGlobals, {
    UUID: '', MESH_ID: '', MESH_PWD: '', MESH_UID: '', USING_NET: '', USING_PWD: '', USING_NAME: '', USING_HOME_NAME: '', HOME_MESH_LIST: [],
  } satisfies Partial<typeof AppGlobals>);
  Object.assign(RemoteUtil, { IS_CONNECT_BY_BLE: true, IS_PROVIDER_REMOTE: false } satisfies Partial<typeof RemoteUtil>);
}

/** The current home is no longer the account's: nothing of it stays on the phone. */
export function loseHome(): void {
  clearKeys('endsWithHome', AppGlobals.UUID);
  leaveHome();
}

/** Leaves home and account. The next person on this phone finds nothing of the one before. */
export function leaveAccount(): void {
  // The caches are found by the home's uid, so they go first.
  clearSaveData();
  leaveHome();
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_OUT;
  AppGlobals.AUTHORITY = 0;
}
