import { turned } from '../../../components/Weekdays';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { presetOf, type Days, type Preset } from '../repeat';

interface TimerRepeatParams {
  /** The present days; undefined if none were chosen yet. */
  days?: Days;
  /** Gets what "Done" has confirmed. */
  callback: (days: Days) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    TimerRepeat: TimerRepeatParams;
  }
}

interface State {
  /** Undefined while none is ticked. */
  preset?: Preset | 'customize';
  /** The ticked weekdays, once the user chooses single days. */
  days?: Days;
}

/** On which days a timer runs. */
export class TimerRepeat extends Screen<State, TimerRepeatParams> {
  state: State = { preset: (this.params.days && presetOf(this.params.days)) ?? 'customize' };

  choose(preset: Preset | 'customize'): void {
    this.setState({ preset: preset === this.state.preset ? undefined : preset });
  }

  turn(day: number): void {
    this.setState({ days: turned(this.state.days ?? [], day) });
  }

  confirm(): void {
    const { preset, days } = this.state;
    if (!preset || days?.length === 0) return void refuse('toast9');
    if (preset === 'customize' && !days) return this.setState({ days: this.params.days ?? [] });
    this.params.callback(preset === 'customize' ? days! : preset.days);
    this.navigation.goBack();
  }
}
