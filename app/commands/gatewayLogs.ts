import { gateWayRequest, tunnelAnswer } from '../cloud/GatewayHttpUtil/operations';
import { joinAddress } from '../cloud/HttpUtil/addresses';
import { postJson } from '../cloud/HttpUtil/plain';
import { mqttPublicServer } from '../cloud/MqttClientUtil/operations';
import { AppGlobals } from '../core/AppGlobals';
import { MessageCatalog } from '../core/MessageCatalog';
import { key, list, maybe, number, record } from '../core/shape';
import { settings } from '../core/settings';
import { RemoteUtil } from '../mesh/transport/RemoteUtil';

export interface LogEntry {
  name: string;
  /** True for a folder. */
  dir: boolean;
  size: number;
}

const entries = maybe(list(record<LogEntry>({ name: key, size: number })));
const found = record<{ filePathS?: LogEntry[] }>({ filePathS: entries });

const service = `:${AppGlobals.HOMEKIT_PORT_LOG}/api-log/v1`;

const publish = (resourceType: string, action: string, path: string) => (messageID: string) =>
  mqttPublicServer({ header: { version: 1, messageID, messageType: 'request', resourceType, action }, payload: { path } }, AppGlobals.UUID);

interface Credentials {
  tmpSecretId?: string;
  tmpSecretKey?: string;
  token?: string;
}

/** Temporary credentials with which the gateway uploads its logs to the cloud. They must not be given to anyone else. */
async function credentials(homeUid: string): Promise<object | undefined> {
  const outcome = await postJson<Credentials>(joinAddress(settings.baseUrlNewV5, '/api-cos/v1/stss'), { homeUid });
  const { token, tmpSecretId: secretId, tmpSecretKey: secretKey } = outcome.ok ? outcome.reply : {};
  return token && secretId && secretKey ? { homeUid, secretId, secretKey, token } : undefined;
}

/** Log files of the home gateway. Through the cloud it expects other messages than on the LAN. */
export const gatewayLogs = {
  /** The content of a folder, or the gateway's error. For an empty folder it may leave out the list. */
  async entriesOf(path: string): Promise<LogEntry[] | string> {
    if (RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) {
      const outcome = await gateWayRequest('get', `http://${AppGlobals.HOMEKIT_IP}${service}/paths?path=${encodeURIComponent(path)}`);
      return outcome.ok ? found.read(outcome.reply)?.filePathS ?? [] : outcome.error;
    }
    const answer = await tunnelAnswer(publish('filePath', 'get', path));
    if (typeof answer === 'string') return MessageCatalog.t('check_net');
    return answer.error?.error || (entries.read(answer.payload.filePaths) ?? []);
  },

  /** Resolves with true once the request was sent. The upload takes a while, and its result is not reported. */
  async upload(paths: readonly string[]): Promise<boolean> {
    const { UUID, HOMEKIT_IP } = AppGlobals;
    if (!RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY) {
      const told = await Promise.all(paths.map((path, index) => publish('log', 'upload', path)(`${Date.now()}-${index}`)));
      return told.every(Boolean);
    }
    const given = await credentials(UUID);
    if (!given || AppGlobals.UUID !== UUID) return false;
    for (const path of paths) void postJson(`http://${HOMEKIT_IP}${service}/logs`, { ...given, path });
    return true;
  },
};
