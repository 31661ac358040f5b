import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';

interface Params {
  /** Seconds. */
  time: number | string;
  /** Title of the page. */
  name: string;
  callback: (chosen: { time: number }) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditRuverizSensorTime: Params;
  }
}

export const presets: readonly number[] = [10, 20, 30];
const HOUR_S = 3600;

interface State {
  /** One of `presets`; takes precedence over `own`. */
  preset?: number;
  /** Seconds. */
  own: number;
}

/** A time of a desk lamp's sensor. */
export class EditRuverizSensorTime extends Screen<State, Params> {
  state: State = this.given();

  private given(): State {
    const time = Number(this.params.time);
    return presets.includes(time) ? { preset: time, own: 0 } : { own: time };
  }

  get time(): number {
    return this.state.preset ?? this.state.own;
  }

  choose(preset: number): void {
    this.setState({ preset: preset === this.state.preset ? undefined : preset });
  }

  /** The wheels have no hours, so those of the previous value are kept. */
  chooseOwn(seconds: number): void {
    const { own } = this.state;
    this.setState({ preset: undefined, own: own - (own % HOUR_S) + seconds });
  }

  done(): void {
    const { time } = this;
    if (!(time >= 0)) return void refuse('please_enter_time');
    this.params.callback({ time });
    this.navigation.goBack();
  }
}
