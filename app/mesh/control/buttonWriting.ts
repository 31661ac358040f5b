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

/** The device's word for a configuration that it cannot read. */
export const REFUSED = 9;

/** Whether this is how a writing of this phone has ended. Devices refuse the frame that closes one, which is no error. */
export const isOwnVerdict = (btAddr: string, status: number): boolean =>
  !(status === REFUSED && takeAnswer('closing', btAddr)) && takeAnswer('button', btAddr);

function whatToChange(configuration: readonly number[]): MessageKey {
  if (isForEveryDevice(configuration)) return 'binding_current_scene_not_supported';
  const hasCommandEach = (configuration[1] & ~SYNC_CONTROL) === Profile.CONTROL_MODE_TLV_MULTI_CMDS_MULTI_DEVICES;
  return hasCommandEach ? 'choose_device_over_tips2' : 'choose_device_over_tips1';
}

/** One packet holds the configuration. If not, the person reads what to change. */
export function fitsPacket(configuration: readonly number[]): boolean {
  const fits = configuration.length <= Profile.MAX_PACKET_LEN;
  if (!fits) toastShort(MessageCatalog.t(whatToChange(configuration)));
  return fits;
}

/** Whether the device takes the button that `say` writes. Undefined when it stays silent. */
export function buttonVerdict(btAddr: string, say: () => void): Promise<boolean | undefined> {
  // One refusal is the closing frame's, of this writing or of the one before.
  let refusals = 0;
  return answerOf(btAddr, 'onVendorDataReceived', say, ({ opcode, data }) => {
    if ((opcode & 0xffff) !== BTN_FUNC_RET || data.length !== 1) return undefined;
    if (data[0] === REFUSED) return ++refusals > 1 ? false : undefined;
    return data[0] === 0;
  });
}

const quiet = new Set<string>();

/** For whoever writes many and shows how each has ended: "Successful operation" after every button would hide why another was refused. */
export async function quietly<Result>(btAddr: string, write: () => Promise<Result>): Promise<Result> {
  if (quiet.has(btAddr)) return write();
  quiet.add(btAddr);
  try {
    return await write();
  } finally {
    quiet.delete(btAddr);
  }
}

/** A panel that takes a dead one's place gets all its keys, and is still far from home when it has them. */
export const isQuiet = (btAddr: string): boolean => quiet.has(btAddr) || btAddr === AppGlobals.REPLACE_BTADDR;

/** Programs one button, or one link of a sensor. False when nothing was sent. */
export function sendButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!address.length || !fitsPacket(configuration)) return false;
  expectAnswer('button', byte2BtAddr(address));
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, configuration);
  return true;
}

/** The same, for devices that wait for a closing frame. */
export function writeButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!sendButton(address, configuration)) return false;
  expectAnswer('closing', byte2BtAddr(address));
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, closingFrame());
  return true;
}
