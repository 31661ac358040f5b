import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { closingFrame, isForEveryDevice, SYNC_CONTROL } from '../frames/buttonConfiguration';
import { BTN_FUNC_RET, BTN_FUNC_SET } from '../frames/operations';
import { MeshProfileConst as Profile } from '../profile';
import { QxBleApi } from '../QxBleApi';
import type { DeviceAddress } from './addressing';
import { answerOf } from './ask';

/** A busy mesh takes its time. */
const ANSWER_MS = 60_000;
/** The device's word for a configuration that it cannot read. */
export const REFUSED = 9;
/** When the closing frames went out whose answers are still to come. Several buttons are written in one go. */
let closings: number[] = [];

/** Devices refuse the frame that closes a writing. True when this refusal is such an answer, and no error. */
export function takeClosingRefusal(): boolean {
  closings = closings.filter(sentAt => Date.now() - sentAt < ANSWER_MS);
  return closings.shift() !== undefined;
}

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
  quiet.add(btAddr);
  try {
    return await write();
  } finally {
    quiet.delete(btAddr);
  }
}

export const isQuiet = (btAddr: string): boolean => quiet.has(btAddr);

/** Programs one button, or one link of a sensor. False when nothing was sent. */
export function sendButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!address.length || !fitsPacket(configuration)) return false;
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, configuration);
  return true;
}

/** The same, for devices that wait for a closing frame. */
export function writeButton(address: DeviceAddress, configuration: number[]): boolean {
  if (!sendButton(address, configuration)) return false;
  closings.push(Date.now());
  QxBleApi.vendorSend(address, AppGlobals.UNIT0, BTN_FUNC_SET, closingFrame());
  return true;
}
