import { AppGlobals } from '../../core/AppGlobals';
import { GatewayAppProtocol } from '../../mesh/GatewayAppProtocol';
import { MeshUtil } from '../../mesh/MeshUtil';
import { PingUtil } from '../../mesh/PingUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { RemoteUtil } from '../../mesh/RemoteUtil';
import { ServerUtil } from '../sync/ServerUtil';
import { meshIdOf } from './messages';

/** Notes how many devices a gateway reports for its mesh, and has them report their states. */
export function initMeshNum(topic: string, count: number, type: number): void {
  const meshId = meshIdOf(topic);
  const known = GatewayAppProtocol.MESH_NUMBER.find(entry => entry.meshId === meshId);
  const isUnchanged = known?.meshNum === count;
  if (known) known.meshNum = count;
  else GatewayAppProtocol.MESH_NUMBER.push({ meshId, meshNum: count, num: 0 });
  AppGlobals.ALL_DEVICES_NUM = GatewayAppProtocol.MESH_NUMBER.reduce((sum, { meshNum }) => sum + meshNum, 0);

  const isAdding = AppGlobals.ADD_SINGLE_BTADDR !== '' || AppGlobals.ADD_ALL_ROOM_ID !== -1;
  const isRepeatedAnswer = type === GatewayAppProtocol.TYPE_RESPONSE && isUnchanged;
  if (!isAdding && !isRepeatedAnswer) readMeshAnew(meshId, count);
  RemoteUtil.setDevicesNum(AppGlobals.ALL_DEVICES_NUM);
}

function readMeshAnew(meshId: string, count: number): void {
  const devices = ServerUtil.getMeshDevices(meshId);
  if (devices.length) QxBleApi.removeDevice(devices.map(({ bdAddr }) => bdAddr));
  if (count === 0) return MeshUtil.getAllDevices('MultiMqttClientUtil');
  PingUtil.setDataTransmitMeshID(meshId);
  if (PingUtil.IS_FIRST_JOIN_MESH) {
    PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    PingUtil.IS_FIRST_JOIN_MESH = false;
  }
  PingUtil.pingDataDelay(count);
  PingUtil.setDataTransmitMeshID('');
}
