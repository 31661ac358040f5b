import { SwitchUtil } from '../../commands/SwitchUtil';
import { stillHere } from '../../core/conditions';
import { awaited, toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { MessageCatalog } from '../../core/MessageCatalog';
import { MORE, vendorAnswerOf } from '../../mesh/control/ask';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import { ANSWER_ACCEPTED } from '../../mesh/frames/setting';
import type { ScreenEntry } from '../../mesh/frames/screenRoom';
import { deviceListWriting, LIST_CHUNK } from '../../mesh/frames/touchPanels';

/** Long lists take a panel its time, chunk by chunk. */
const SILENCE_MS = 10_000;
/** A panel that loses chunks asks for them again, but not for ever. */
const PASSES = 3;

const ANNOUNCE = 0;
const CHUNK = 1;
const GIVEN_UP = -1;

/** The latest for each panel. */
const transfers = new Map<string, Promise<void>>();

/**
 * Gives a touch panel the list of what it offers (a `ScreenRoomFrame`). The panel asks for one chunk
 * after the other, long after the page has closed; the person hears how it ends. A newer list for the
 * same panel takes over.
 */
export function transferToScreen(btAddr: string, list: readonly number[]): Promise<void> {
  const isHere = stillHere();
  const transfer: Promise<void> = give(btAddr, list, () => transfers.get(btAddr) === transfer && isHere());
  transfers.set(btAddr, transfer);
  return transfer;
}

async function give(btAddr: string, list: readonly number[], isWanted: () => boolean): Promise<void> {
  const say = (type: number, sequence: number) => SwitchUtil.setDevicesListWithScreenQuvarro(btAddr, type, list, sequence);
  let isReady = false;
  let left = PASSES * (Math.ceil(list.length / LIST_CHUNK) + 1);
  const status = await awaited(vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => say(ANNOUNCE, 0), data => {
    if (!isWanted()) return GIVEN_UP;
    const ready = deviceListWriting.started.read(data);
    if (ready && ready.status !== ANSWER_ACCEPTED) return ready.status;
    isReady ||= !!ready;
    // Until then the panel speaks of an earlier list.
    if (!isReady) return undefined;
    const wanted = ready ? { sequence: 0 } : deviceListWriting.wanted.read(data);
    if (!wanted) return deviceListWriting.ended.read(data)?.status;
    if (left-- <= 0) return undefined;
    say(CHUNK, wanted.sequence);
    return MORE;
  }, SILENCE_MS));

  if (!isWanted()) return;
  if (status === undefined) return void refuse('toast29');
  toastShort(status === ANSWER_ACCEPTED ? MessageCatalog.t('toast28') : MessageCatalog.t('switch_button_setting_error2') + status);
}

/** What the panel offers now; undefined when it falls silent before it has told all. */
export async function readFromScreen(btAddr: string): Promise<ScreenEntry[] | undefined> {
  await transfers.get(btAddr);
  return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => SwitchUtil.getDevicesListWithScreenQuvarro(btAddr), SwitchUtil.devicesListReader(), SILENCE_MS);
}
