import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { byte2BtAddr } from '../BleUtil/addresses';
import { closingFrame, isForEveryDevice, SYNC_CONTROL } from '../frames/buttonConfiguration';
import { BTN_FUNC_RET, BTN_FUNC_SET } from '../frames/operations';
import { MeshProfileConst as Profile } from '../profile';
import { QxBleApi } from '../QxBleApi';
import type { DeviceAddress } from './addressing';
import { answerOf } from './ask';
import { expectAnswer, takeAnswer } from './ownAnswers';

/** Status for a configuration that the device can't read. */
export const REFUSED = 9;

/** Whether this status is the result of a write from this phone. Devices refuse the closing frame, which is not an error. */
export const isOwnVerdict = (btAddr: string, status: number): boolean =>
  !(status === REFUSED && takeAnswer('closing', btAddr)) && takeAnswer('button', btAddr);

function whatToChange(configuration: readonly number[]): MessageKey {
  if (isForEveryDevice(configuration)) return 'binding_current_scene_not_supported';
  const hasCommandEach = (configuration[1] & ~SYNC_CONTROL) === Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES;
  return hasCommandEach ? 'choose_device_over_tips2' : 'choose_device_over_tips1';
}

/** Whether the configuration fits into one packet. If not, a toast says what to change. */
export function fitsPacket(configuration: readonly number[]): boolean {
  const fits = configuration.length <= Profile.MAX_PACKET_LEN;
  if (!fits) toastShort(MessageCatalog.t(whatToChange(configuration)));
  return fits;
}

/** Whether the device accepts the button configuration that `say` sends; undefined on timeout. */
export function buttonVerdict(btAddr: string, say: () => void): Promise<boolean | undefined> {
  // Ignore one refusal: it belongs to the closing frame of this write or of the previous one.
  let refusals = 0;
  return answerOf(btAddr, 'onVendorDataReceived', say, ({ opcode, data }) => {
    if ((opcode & 0xffff) !== BTN_FUNC_RET || data.length !== 1) return undefined;
    if (data[0] === REFUSED) return ++refusals > 1 ? false : undefined;
    return data[0] === 0;
  });
}

const quiet = new Set<string>();

/** Suppresses toasts while many buttons are written: "Successful operation" after each one would hide why another was refused. */
export async function quietly<Result>(btAddr: string, write: () => Promise<Result>): Promise<Result> {
  if (quiet.has(btAddr)) return write();
  quiet.add(btAddr);
  try {
    return await write();
  } finally {
    quiet.delete(btAddr);
  }
}

/** A replacement panel is quiet too: it has all buttons of the old panel long before the replacement is finished. */
export const isQuiet = (btAddr: string): boolean => quiet.has(btAddr) || btAddr === AppGlobals.REPLACE_BTADDR;

/** Writes one button, or one link of a sensor. False if nothing was sent. */
export function sendButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!address.length || !fitsPacket(configuration)) return false;
  expectAnswer('button', byte2BtAddr(address));
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, configuration);
  return true;
}

/** Like `sendButton`, for devices that expect a closing frame. */
export function writeButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!sendButton(address, configuration)) return false;
  expectAnswer('closing', byte2BtAddr(address));
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, closingFrame());
  return true;
}
