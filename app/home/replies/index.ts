import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { VendorReply } from '../../core/types/vendor';
import { isOwnVerdict, isQuiet, REFUSED } from '../../mesh/control/buttonWriting';
import { senderAddress } from '../../mesh/control/sender';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { GET_HOME_UID_RESP } from '../../mesh/frames/gateways';
import {
  BTN_FUNC_BTN_CONFIG_GET, BTN_FUNC_RET, OP_SETTING_RET, VENDOR_LUMENO_STATUS, VENDOR_OP_BLE_MODULE, VENDOR_OP_LUMENO,
  VENDOR_OP_WELMORA, VENDOR_OP_WIFI_GATE_WAY, vendorOpcode, VENDOROP_TC,
} from '../../mesh/frames/operations';
import { readButtonConfiguration } from './buttonConfiguration';
import { readOldButtonTable } from './buttonTables';
import { gatewayHomeReply } from './gatewayReplies';
import { settingReply } from './settingReplies';

/** Converts devices' answers to vendor frames into app events. Truncated and unknown answers are dropped. */

const dropped = ({ opcode, data }: VendorReply) => log('MeshUtilonVendorDataReceived: dropped', opcode & 0xffff, data);

const handlers: Record<number, (reply: VendorReply) => void> = {
  [vendorOpcode(VENDOR_LUMENO_STATUS)](reply) {
    const buttonSetting = readOldButtonTable(reply.data);
    if (buttonSetting) events.emit('get_button_setting', { addr: reply.addr, srcType: reply.srcType, buttonSetting });
    else dropped(reply);
  },
  [vendorOpcode(VENDOR_OP_LUMENO)]: settingReply,
  [vendorOpcode(VENDOR_OP_WIFI_GATE_WAY)](reply) {
    events.emit('gate_way_setting', reply);
    if (reply.data.length > 1 && reply.data[0] === GET_HOME_UID_RESP) gatewayHomeReply(reply);
  },
  [vendorOpcode(VENDOROP_TC)]: reply => events.emit('air_hvac_setting', reply),
  [vendorOpcode(VENDOR_OP_WELMORA)]: reply => events.emit('welmora_setting', reply),
  [OP_SETTING_RET]: reply => events.emit('light_power_setting', reply),
  [vendorOpcode(VENDOR_OP_BLE_MODULE)]: reply => events.emit('ble_module_485', reply),
};

export function onVendorDataReceived(reply: VendorReply): void {
  if (!Array.isArray(reply.data) || !Array.isArray(reply.addr)) return log('MeshUtilonVendorDataReceived: no vendor reply', reply);
  const opcode = reply.opcode & 0xffff;
  const handle = handlers[opcode];
  if (handle) handle(reply);
  else btnConfigDecode(opcode, reply.data, reply);
}

/** Handles the result of writing a button or a sensor link, on this phone or another one. */
function writeStatus(status: number, { addr, srcType }: VendorReply): void {
  const btAddr = senderAddress({ addr, srcType });
  const isOwn = isOwnVerdict(btAddr, status);
  if (isOwn) tellVerdict(btAddr, status);
  events.emit('button_setting_status', { addr, srcType, status, isOwn });
}

function tellVerdict(btAddr: string, status: number): void {
  if (status === 0) {
    if (!isQuiet(btAddr)) toastShort(MessageCatalog.t('toast28'));
  } else if (status !== REFUSED) {
    toastShort(MessageCatalog.t('switch_button_setting_error2') + status);
  } else {
    DeviceFunctionTable.IS_SYNC_CONTROL = false;
    toastShort(MessageCatalog.t('switch_button_setting_error1'));
  }
}

/** Answers about the configuration of one button, or of a sensor's link. */
export function btnConfigDecode(opcode: number, data: number[], reply: VendorReply): void {
  const { addr, srcType } = reply;
  if (opcode === BTN_FUNC_BTN_CONFIG_GET && data.length) return events.emit('get_button_config', { addr, srcType, config: data });
  if (opcode !== BTN_FUNC_RET) return dropped(reply);
  events.emit('get_sensor_setting', reply);
  if (data.length === 1) return writeStatus(data[0] & 0xff, reply);
  const buttonSetting = data.length ? readButtonConfiguration(data) : undefined;
  if (buttonSetting) events.emit('get_button_setting', { addr, srcType, buttonSetting });
  else dropped(reply);
}
