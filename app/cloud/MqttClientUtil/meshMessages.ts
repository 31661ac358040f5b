import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { getAllDevices } from '../../mesh/control/askLists';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { isAtHome } from '../../mesh/transport/transport';
import { ServerOpCode, fromCloud } from './cloudFrames';
import type { MeshMessage } from './messages';

/** Handles a message from the home's mesh: a frame for the bridge, or the number of devices. */
export function receiveMeshMessage(message: MeshMessage): void {
  if (message.opCode === ServerOpCode.COUNT) {
    if (message.meshNum !== undefined) receiveDeviceCount(message.meshNum);
    return;
  }
  const frame = fromCloud(message);
  if (frame) RemoteUtil.appLayerRecvData(frame);
}

function receiveDeviceCount(count: number): void {
  // The phone has meanwhile joined the mesh without the cloud, and counts the devices there.
  if (isAtHome()) return;
  // Ends attempts to join directly, so that the devices are asked through the cloud.
  events.emit('mesh_status', 1);
  // A ping that started over a direct connection may not have returned a list yet.
  if (count === AppGlobals.ALL_DEVICES_NUM && !PingUtil.awaitsDevices()) {
    PingUtil.PING_STATUS = PingUtil.PING_FINISH;
    // Changes to lamps and curtains before this connection were not reported, so their states are requested.
    for (const home of [0, AppGlobals.LIGHT_GROUP_NUM]) QxBleApi.pingGroup(home);
  } else {
    PingUtil.showFirstPing();
    PingUtil.pingDataDelay(count);
  }
  AppGlobals.ALL_DEVICES_NUM = Math.max(count, 1);
  if (count <= 1) {
    // No other devices will report, so the list is taken from the bridge.
    QxBleApi.API_clear_list();
    getAllDevices('MqttClientUtil');
  }
  RemoteUtil.setDevicesNum(count);
}
