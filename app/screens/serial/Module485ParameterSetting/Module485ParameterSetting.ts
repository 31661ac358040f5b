import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { FASTEST_RATE } from '../../../mesh/frames/serialModules';
import { type Parameter, parameters } from '../parameters';

interface Params {
  parameterType: Parameter;
  /** The present value, as the module has it. */
  parameter: number;
  callback: (parameter: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Module485ParameterSetting: Params;
  }
}

interface State {
  /** One of `choices`; takes precedence over `text`. */
  preset?: number;
  /** A value typed by the user. */
  text: string;
}

const SLOWEST_RATE = 10;

/** One setting of a module's line. Rates can be typed too. */
export class Module485ParameterSetting extends Screen<State, Params> {
  readonly choices = parameters[this.params.parameterType].choices;
  readonly isRate = this.params.parameterType === 'baudRate';
  state: State = this.choices.some(({ value }) => value === this.params.parameter)
    ? { preset: this.params.parameter, text: '' }
    : { text: String(this.params.parameter) };

  choose(preset: number): void {
    this.setState({ preset, text: '' });
  }

  type(text: string): void {
    this.setState({ text, preset: text ? undefined : this.state.preset });
  }

  done(): void {
    const { preset, text } = this.state;
    const parameter = preset ?? (this.isRate ? parseInt(text, 10) : undefined);
    if (parameter === undefined) return void refuse('toast9');
    if (this.isRate && !(parameter >= SLOWEST_RATE && parameter <= FASTEST_RATE)) return void refuse('ble_485_tips4');
    this.params.callback(parameter);
    this.navigation.goBack();
  }
}
