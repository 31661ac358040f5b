import { postJson as httpPostJson } from '../../cloud/HttpUtil/plain';
import { tokenForDevices } from '../../cloud/tokenCipher';
import { AppGlobals } from '../../core/AppGlobals';
import { isVisitor } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { log } from '../../core/log';
import { BleUtil } from '../../mesh/BleUtil';
import { isAddressText, reversedAddress } from '../../mesh/control/addressing';
import { setHomeKitKey } from '../../mesh/control/gateways';
import { sendSetting } from '../../mesh/control/sendSetting';
import { gatewayKey, gatewayServer } from '../../mesh/frames/gateways';
import { getHomeMeshUid } from '../data/ServerUtil/meshes';

/** Hands a gateway what it needs to serve the home: its key, and its identity towards the cloud. */

interface KeyReply {
  result?: boolean;
  body?: { publicKey?: string };
}

/** Requests a key from the cloud and sends it to the gateway that has asked for it. Visitors have no home in the cloud. */
export async function getGatewayKey(btAddr: string): Promise<void> {
  if (!isAddressText(btAddr) || isVisitor()) return;
  const homeUid = AppGlobals.UUID;
  const body = { gwBtAddr: BleUtil.btAddr2Str(btAddr), homeUid, meshId: ConfigStore.getValue('using') };
  const answer = await httpPostJson<KeyReply>(`${AppGlobals.BASE_URL}api/serverECC/v1`, body);
  const publicKey = answer.ok && answer.reply.result === true ? answer.reply.body?.publicKey : undefined;
  const key = publicKey ? BleUtil.str2Bytes(publicKey) : undefined;
  if (key && AppGlobals.UUID === homeUid) setHomeKitKey(btAddr, gatewayKey.set({ key }));
}

/**
 * The frame holds the session token: for gateways of the current home only, and never for a log.
 * A visitor has none to give, and leaves the gateway with what it has.
 */
export function setGatewayConfig(btAddr: string): void {
  log('MeshUtilsetGatewayConfig:', btAddr);
  if (!isAddressText(btAddr)) return;
  const homeMeshUid = BleUtil.stringToByte(getHomeMeshUid(btAddr));
  const token = BleUtil.stringToByte(tokenForDevices());
  if (token.length) sendSetting(reversedAddress(btAddr), gatewayServer.set({ homeMeshUid, token }));
}
