import { SwitchUtil } from '../../commands/SwitchUtil';
import { sameMeshCheck } from '../../core/conditions';
import { toastShort, withProgress } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { MessageCatalog } from '../../core/MessageCatalog';
import { MORE, vendorAnswerOf } from '../../mesh/control/ask';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import { ANSWER_ACCEPTED } from '../../mesh/frames/setting';
import type { ScreenEntry } from '../../mesh/frames/screenRoom';
import { deviceListWriting, LIST_CHUNK } from '../../mesh/frames/touchPanels';

/** Timeout between two messages of a panel, which needs time for each chunk of a long list. */
const SILENCE_MS = 10_000;
/** Limits how often a panel that loses chunks can request them again. */
const PASSES = 3;

const ANNOUNCE = 0;
const CHUNK = 1;
const GIVEN_UP = -1;

/** The latest for each panel. */
const transfers = new Map<string, Promise<void>>();

/**
 * Sends a touch panel the list of what it offers (a `ScreenRoomFrame`). The panel requests one chunk after the other,
 * even long after the page has closed; then the user is shown the result. A newer list for the same panel replaces this one.
 */
export function transferToScreen(btAddr: string, list: readonly number[]): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const transfer: Promise<void> = give(btAddr, list, () => transfers.get(btAddr) === transfer && isSameMesh());
  transfers.set(btAddr, transfer);
  return transfer;
}

async function give(btAddr: string, list: readonly number[], isWanted: () => boolean): Promise<void> {
  const say = (type: number, sequence: number) => SwitchUtil.setDevicesListWithScreenQuvarro(btAddr, type, list, sequence);
  let isReady = false;
  let left = PASSES * (Math.ceil(list.length / LIST_CHUNK) + 1);
  const status = await withProgress(vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => say(ANNOUNCE, 0), data => {
    if (!isWanted()) return GIVEN_UP;
    const ready = deviceListWriting.started.read(data);
    if (ready && ready.status !== ANSWER_ACCEPTED) return ready.status;
    isReady ||= !!ready;
    // Until then, the panel's messages are about an earlier list.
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

/** The list that the panel offers now; undefined if the panel stops answering before the end. */
export async function readFromScreen(btAddr: string): Promise<ScreenEntry[] | undefined> {
  await transfers.get(btAddr);
  return vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => SwitchUtil.getDevicesListWithScreenQuvarro(btAddr), SwitchUtil.devicesListReader(), SILENCE_MS);
}
