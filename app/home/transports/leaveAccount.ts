import { mqttClose as closeCloud } from '../../cloud/MqttClientUtil/operations';
import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { AppGlobals, noCurrentHome } from '../../core/AppGlobals';
import { LoginStatus } from '../../core/conditions';
import { clearHome } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { forgetHome } from '../../core/lifetimes';
import { leaveMesh } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { setTransport } from '../../mesh/transport/transport';
import { clearSaveData } from '../data/homeDataSync';
import { mqttClose } from './MultiMqttClientUtil/operations';

/** Leaves the current home and its mesh. */
export function closeHome(): void {
  mqttClose();
  setTransport('bluetooth');
  if (AppGlobals.UUID) {
    MqttUtil.closeRemoteTopic(AppGlobals.UUID);
    MqttUtil.closeHomeTopic(AppGlobals.UUID);
  }
  Object.assign(AppGlobals, noCurrentHome());
  RemoteUtil.IS_PROVIDER_REMOTE = false;
  forgetHome();
  events.emit('is_ota', false);
  leaveMesh();
}

/** Call this when the current home no longer belongs to the account. Deletes its data from the phone. */
export function loseHome(): void {
  clearHome(AppGlobals.UUID);
  closeHome();
}

/** Leaves home and account. The phone keeps no data of them for its next user. */
export function leaveAccount(): void {
  clearSaveData();
  closeHome();
  closeCloud();
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_OUT;
  AppGlobals.AUTHORITY = 0;
}
