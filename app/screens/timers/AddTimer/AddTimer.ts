import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { homeTime } from '../../../mesh/day/rhythmNow';
import type { TimerTime } from '../repeat';

/** For an existing timer: its time, and a callback for the new one. */
type AddTimerParams = (TimerTime & { callback: (time: TimerTime) => void }) | { callback?: undefined };

declare module '../../../core/routes' {
  interface RouteParams {
    AddTimer: AddTimerParams;
  }
}

interface State extends TimerTime {
  isLeaving: boolean;
}

function now(): TimerTime {
  const date = homeTime();
  return { hour: date.getHours(), minute: date.getMinutes() };
}

/** When a timer runs. For a new one it is the first step. */
export class AddTimer extends Screen<State, AddTimerParams> {
  state: State = { ...this.timeBefore(), isLeaving: false };

  private timeBefore(): TimerTime {
    const { params } = this;
    return params.callback ? { days: params.days, hour: params.hour, minute: params.minute } : now();
  }

  override onBack(): boolean {
    // For an existing timer, nothing would be lost.
    if (this.params.callback) return false;
    this.setState({ isLeaving: true });
    return true;
  }

  leave(): void {
    this.navigation.pop(1);
  }

  openDays(): void {
    this.navigation.navigate('TimerRepeat', { days: this.state.days, callback: days => this.setState({ days }) });
  }

  next(): void {
    const { days, hour, minute } = this.state;
    if (!days) return void refuse('repeat_toast');
    if (!this.params.callback) return this.navigation.navigate('EditTimer', { days, hour, minute });
    this.params.callback({ days, hour, minute });
    this.leave();
  }
}
