import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/road/PingUtil';
import { RemoteUtil } from '../../mesh/road/RemoteUtil';
import { isAtHome } from '../../mesh/road/road';
import { ServerOpCode, fromCloud } from './cloudFrames';
import type { MeshMessage } from './messages';

/** From the home's mesh: a frame for the bridge, or the number of its devices. */
export function receiveMeshMessage(message: MeshMessage): void {
  if (message.opCode === ServerOpCode.COUNT) {
    if (message.meshNum !== undefined) receiveDeviceCount(message.meshNum);
    return;
  }
  const frame = fromCloud(message);
  if (frame) RemoteUtil.appLayerRecvData(frame);
}

function receiveDeviceCount(count: number): void {
  // The phone has found another way meanwhile, and counts there.
  if (isAtHome()) return;
  // Whoever was about to join by themselves takes the cloud's road now, on which the devices are asked.
  events.emit('mesh_status', 1);
  // The ping that began on the phone's own link may have brought no list yet.
  if (count === AppGlobals.ALL_DEVICES_NUM && !PingUtil.awaitsDevices()) {
    PingUtil.PING_STATUS = PingUtil.PING_FINISH;
    // Nobody has told what lamps and curtains did before this connection.
    for (const home of [0, AppGlobals.LIGHT_GROUP_NUM]) QxBleApi.pingGroup(home);
  } else {
    PingUtil.showFirstPing();
    PingUtil.pingDataDelay(count);
  }
  AppGlobals.ALL_DEVICES_NUM = Math.max(count, 1);
  if (count <= 1) {
    // No more devices will report: the bridge is asked for what it has.
    QxBleApi.API_clear_list();
    getAllDevices('MqttClientUtil');
  }
  RemoteUtil.setDevicesNum(count);
}
