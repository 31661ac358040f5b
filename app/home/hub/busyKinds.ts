import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { replacing } from '../replacing/Replacing';

interface BusyKind {
  /** How long the work may take; "given" by whoever announces it (`announceWork`). */
  timeMs: number | 'given';
  /** Place of the text in `LOADING_TIPS`. */
  tip?: number;
  /** What happens when the time has passed; otherwise the overlay just goes. */
  timedOut?: () => void;
}

const MINUTE_MS = 60_000;

/** The device did not answer: the phone returns from its mesh to the home's. */
function giveUpAdding(): void {
  events.emit('add_single_device', '0');
  AreaUtil.returnFromAdding();
  AppGlobals.IS_SCAN_DEVICE = false;
  refuse('toast34');
}

const kinds: Readonly<Record<number, BusyKind>> = {
  [LoadingKind.JOIN]: { timeMs: 10_000, timedOut: () => refuse('toast5') },
  [LoadingKind.DELETE]: { timeMs: 5000, timedOut: () => refuse('toast7') },
  [LoadingKind.ADD_DEVICE]: { timeMs: 10_000, timedOut: giveUpAdding },
  [LoadingKind.ADD_ALL]: { timeMs: 5000, timedOut: () => events.emit('show_add_all_devices_tips', 1) },
  [LoadingKind.CONFIGURE_GROUPS]: { timeMs: 'given', tip: 4 },
  [LoadingKind.STORE_SCENES]: { timeMs: 'given', tip: 2 },
  [LoadingKind.CHANGE_HOME]: { timeMs: 10_000 },
  [LoadingKind.BATCH]: { timeMs: 10 * MINUTE_MS },
  [LoadingKind.DEVICE_JOINED]: { timeMs: 30_000, tip: 7 },
  [LoadingKind.DELETE_MANY]: { timeMs: 'given' },
  [LoadingKind.REPLACE]: { timeMs: MINUTE_MS, tip: 8, timedOut: () => replacing.giveUp() },
  [LoadingKind.CONNECT_GATEWAY]: { timeMs: 10_000 },
  [LoadingKind.FIND_FAULTS]: { timeMs: 10_000 },
  [LoadingKind.CONNECT_FOR_REPLACEMENT]: { timeMs: 30_000, timedOut: () => replacing.giveUp('connect_fail_out_time') },
  [LoadingKind.CHANGE_AREA]: { timeMs: 'given' },
};

const plain: BusyKind = { timeMs: 5000 };

export const busyKind = (kind: number): BusyKind => kinds[kind] ?? plain;
