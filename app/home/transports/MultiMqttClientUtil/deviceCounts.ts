import { AppGlobals } from '../../../core/AppGlobals';
import { isAddingAll } from '../../../core/conditions';
import { getAllDevices } from '../../../mesh/control/askLists';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { getMeshDevices } from '../../data/ServerUtil/meshes';

/** The mesh of "/mesh/ID/tx" or "/mesh/ID/…/tx". */
export const meshIdOf = (topic: string): string => topic.split('/')[2];

/** Notes how many devices a gateway reports for its mesh, and has them report their states. */
export function noteDeviceCount(topic: string, count: number, type: number): void {
  const meshId = meshIdOf(topic);
  const known = GatewayAppProtocol.MESH_NUMBER.find(entry => entry.meshId === meshId);
  const isUnchanged = known?.meshNum === count;
  if (known) known.meshNum = count;
  else GatewayAppProtocol.MESH_NUMBER.push({ meshId, meshNum: count, num: 0 });
  AppGlobals.ALL_DEVICES_NUM = GatewayAppProtocol.MESH_NUMBER.reduce((sum, { meshNum }) => sum + meshNum, 0);

  const isAdding = AppGlobals.ADD_SINGLE_BTADDR !== '' || isAddingAll();
  const isRepeatedAnswer = type === GatewayAppProtocol.TYPE_RESPONSE && isUnchanged;
  if (!isAdding && !isRepeatedAnswer) readMeshAnew(meshId, count);
  RemoteUtil.setDevicesNum(AppGlobals.ALL_DEVICES_NUM);
}

function readMeshAnew(meshId: string, count: number): void {
  const devices = getMeshDevices(meshId);
  if (devices.length) QxBleApi.removeDevice(devices.map(({ bdAddr }) => bdAddr));
  if (count === 0) return getAllDevices('MultiMqttClientUtil');
  PingUtil.setDataTransmitMeshID(meshId);
  PingUtil.showFirstPing();
  PingUtil.pingDataDelay(count);
  PingUtil.setDataTransmitMeshID('');
}
