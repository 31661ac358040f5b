import { withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { confirmSlot, type DeviceTimer, followSlots, freeSlot, MeshTimerUtil, ownTimers, type Slots } from '../../../mesh/day/MeshTimerUtil';
import { homeTime, nextAtHome } from '../../../mesh/day/rhythmNow';

interface SocketTimerParams {
  controlId: string;
  unitIndex: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SocketTimer: SocketTimerParams;
  }
}

interface State {
  slots: Slots;
  /** Switched here, and not answered by the device yet. */
  turned: readonly DeviceTimer[];
}

const RETRY_MS = 5000;
/** The device's clock may be a little slow. */
const LATE_MS = 3000;

/** The timers that a socket stores. After each change, whichever phone made it, the device reports all of them again. */
export class SocketTimer extends Screen<State, SocketTimerParams> {
  state: State = { slots: [undefined, undefined], turned: [] };

  protected override mounted(): void {
    this.closeWithDevice(this.params.controlId);
    this.addCleanup(followSlots(this.params.controlId, slots => {
      this.setState({ slots });
      this.awaitEnd();
    }));
    this.read();
  }

  /** A one-time timer is switched off when it has run, which the device only reports when asked. */
  private awaitEnd(): void {
    const ends = (this.own ?? []).filter(({ isEnabled, days }) => isEnabled && !days.length).map(({ hour, minute }) => 1000 * nextAtHome(hour, minute));
    if (ends.length) this.after('end', Math.min(...ends) + LATE_MS - Date.now(), () => this.read());
    else this.cancel('end');
  }

  private read(): void {
    const { controlId, unitIndex } = this.params;
    MeshTimerUtil.getDeviceTimers(controlId, unitIndex);
    this.after('reading', RETRY_MS, () => {
      if (!this.state.slots.every(Boolean)) this.read();
    });
  }

  /** Undefined until the device has reported them. */
  get own(): DeviceTimer[] | undefined {
    const { slots, turned } = this.state;
    if (!slots.some(Boolean)) return undefined;
    return ownTimers(slots, this.params.controlId, this.params.unitIndex).map(timer => turned.find(({ id }) => id === timer.id) ?? timer);
  }

  isTurning(timer: DeviceTimer): boolean {
    return this.state.turned.some(({ id }) => id === timer.id);
  }

  async turn(timer: DeviceTimer): Promise<void> {
    const { controlId, unitIndex } = this.params;
    if (this.isTurning(timer) || !MeshUtil.authorityAdminOrUser() || !MeshUtil.requireReachable(controlId)) return;
    const isEnabled = !timer.isEnabled;
    this.setState({ turned: [...this.state.turned, { ...timer, isEnabled }] });
    const say = () => MeshTimerUtil.onOffDeviceTimer(controlId, unitIndex, timer.id, isEnabled);
    const isTaken = await withProgress(confirmSlot(controlId, unitIndex, timer.id, say, now => now?.isEnabled === isEnabled));
    this.setState({ turned: this.state.turned.filter(({ id }) => id !== timer.id) });
    if (!isTaken && this.isMounted) refuse('toast29');
  }

  add(): void {
    const timerId = freeSlot(this.state.slots);
    if (timerId === undefined) return void refuse('timer_out_toast1');
    const now = homeTime();
    this.open({ id: timerId, hour: now.getHours(), minute: now.getMinutes(), isOn: true });
  }

  open({ id: timerId, days, hour, minute, isOn }: Pick<DeviceTimer, 'id' | 'hour' | 'minute' | 'isOn'> & Partial<DeviceTimer>): void {
    const { controlId: btAddr, unitIndex } = this.params;
    this.navigation.navigate('EditSocketTimer', { btAddr, unitIndex, timerId, days, hour, minute, isOn });
  }
}
