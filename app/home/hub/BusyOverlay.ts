import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith } from '../../core/conditions';
import { Loading } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { isWithoutDevices } from '../transports/storedHome';
import { busyKind } from './busyKinds';
import type { MeshPage } from './HubPage';

const TIMER = 'busy';
const JOINING_MS = 10_000;
const PLEASE_WAIT = 0;

/** The loading overlay for long work anywhere in the app. It always closes after a timeout. */
export class BusyOverlay {
  isShown = false;
  private endsAt = 0;

  /** `kindOf`: how long each kind of work may take on this page. */
  constructor(private readonly page: MeshPage, private readonly kindOf = busyKind) {}

  listen(): void {
    this.page.on('loading', kind => this.announce(kind));
    this.page.on('add_mesh', step => {
      AppGlobals.LOADING_TIME = 30_000;
      if (step === 1) this.showJoining();
    });
    this.page.on('get_gate_way_btAddr', () => this.hide());
    this.page.addCleanup(() => this.hide());
  }

  /** While the overlay is up, other work only changes how it ends. */
  private announce(kind: number): void {
    if (kind === LoadingKind.NONE) return this.hide();
    const { timeMs, tip = PLEASE_WAIT } = this.kindOf(kind);
    if (timeMs !== 'given') AppGlobals.LOADING_TIME = timeMs;
    AppGlobals.LOADING_TYPE = kind;
    if (this.isShown) return;
    if (kind === LoadingKind.BATCH) this.page.showModal('batch');
    else this.show(tip);
  }

  showJoining(): void {
    if (this.isShown) return;
    AppGlobals.LOADING_TYPE = LoadingKind.JOIN;
    this.show(PLEASE_WAIT);
  }

  show(tip: number): void {
    if (this.isShown) return;
    this.isShown = true;
    Loading.show(tip);
    this.arm(AppGlobals.LOADING_TIME);
  }

  hide(): void {
    this.page.cancel(TIMER);
    if (this.isShown) Loading.hidden();
    this.isShown = false;
  }

  /** Starts the timeout of the present work again. */
  restart(): void {
    this.hide();
    this.announce(AppGlobals.LOADING_TYPE);
  }

  /** If a join times out, the user is told to try again, whatever other work was announced, unless there was nothing to join. */
  awaitJoin(): void {
    AppGlobals.LOADING_TIME = JOINING_MS;
    const isAdding = this.isShown && isBusyWith(LoadingKind.ADD_DEVICE);
    this.arm(JOINING_MS, () => {
      if (!isWithoutDevices()) refuse('toast5');
      // The home's first device hasn't answered.
      else if (isAdding) this.kindOf(LoadingKind.ADD_DEVICE).timedOut?.();
    });
  }

  /** Call this when the mesh has answered. Ends the wait for a join, and gives other work at least this time from now. */
  extend(timeMs: number): void {
    if (!this.isShown) this.page.cancel(TIMER);
    else if (this.endsAt < Date.now() + timeMs) this.arm(timeMs);
  }

  private arm(timeMs: number, timedOut?: () => void): void {
    this.endsAt = Date.now() + timeMs;
    this.page.after(TIMER, timeMs, () => {
      this.hide();
      (timedOut ?? this.kindOf(AppGlobals.LOADING_TYPE).timedOut)?.();
    });
  }
}
