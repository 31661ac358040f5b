import { anything, list, maybe, number, numbers, record, text } from '../../core/shape';
import type { GatewayHttpReply, HomeEventRecord } from '../../core/types/remote';
import { refusal } from '../replies';
import type { CloudCmdMessage } from './cloudFrames';

/** Messages from the cloud broker, each as JSON on its own topic. */

export interface MeshMessage extends CloudCmdMessage {
  meshNum?: number;
}

export const meshMessage = record<MeshMessage>({ opCode: number, cmd: maybe(numbers), meshNum: number });

export const homeEvent = record<HomeEventRecord>({ resourceType: text, action: text, version: number, bdAddr: maybe(text), unit: number, groupId: number });

export const gatewayAnswer = record<GatewayHttpReply>({
  header: record({ version: number, messageID: text, messageType: text, resourceType: text, action: text }),
  payload: record({ status: anything, body: maybe(text), filePaths: maybe(list(record({ name: text, size: number }))) }),
  error: maybe(record({ error: maybe(refusal) })),
});
