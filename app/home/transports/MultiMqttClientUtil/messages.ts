import { MqttUtil } from '../../../cloud/MqttClientUtil/topics';
import { AppGlobals } from '../../../core/AppGlobals';
import { BleUtil } from '../../../mesh/BleUtil';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { commandToRelay, eventToRelay, GatewayAppProtocol } from '../../../mesh/transport/GatewayAppProtocol';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { noteDeviceCount, meshIdOf } from './deviceCounts';

const OTA_STATUS_LENGTH = 11;
const OTA_SEND_AGAIN = 6;

/** Gateways send their frames as hexadecimal text. Other messages, such as the app's own commands, are ignored. */
export function receive(topic: string, text: string): void {
  const bytes = /^[0-9a-f]*$/i.test(text) ? BleUtil.str2Bytes(text) : undefined;
  if (!bytes || bytes.length < 2) return;
  if (topic === MqttUtil.MULTI_SEND_TOPIC) {
    const frame = commandToRelay(bytes);
    if (frame) RemoteUtil.appLayerRecvData(frame);
  } else if (AppGlobals.HOME_MESH_LIST.some(({ meshId }) => meshId === meshIdOf(topic))) {
    receiveFromMesh(topic, bytes);
  }
}

function receiveFromMesh(topic: string, bytes: number[]): void {
  const { TYPE_RESPONSE, TYPE_EVENT, OPCODE_CMD_GET_MESH_NUM, OPCODE_EVT_MESH_NUM_CHANGED, OPCODE_EVT_OTA_STATUS } = GatewayAppProtocol;
  const [type, opcode] = bytes;
  const isCount = (type === TYPE_EVENT && opcode === OPCODE_EVT_MESH_NUM_CHANGED) || (type === TYPE_RESPONSE && opcode === OPCODE_CMD_GET_MESH_NUM);
  if (isCount) {
    if (bytes.length >= 4) noteDeviceCount(topic, BleUtil.byte2short(bytes, 2), type);
  } else if (type === TYPE_EVENT && opcode === OPCODE_EVT_OTA_STATUS) {
    if (bytes.length === OTA_STATUS_LENGTH && bytes[2] === OTA_SEND_AGAIN) QxBleApi.setOtaPreRetransmitSeq(BleUtil.byte2short(bytes, 9));
  } else {
    const frame = eventToRelay(bytes);
    if (frame) RemoteUtil.appLayerRecvDataByMeshId(frame, meshIdOf(topic));
  }
}
