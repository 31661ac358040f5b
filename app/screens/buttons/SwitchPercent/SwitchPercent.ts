import { refuse } from '../../../core/guards';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { goesInSteps } from '../functions';

interface State {
  /** A preset value, which takes precedence over the text. */
  preset?: number;
  /** The user's own value. */
  text: string;
}

const upwards = [5, 10, 15, 20, 25];
const downwards = upwards.map(percent => -percent).reverse();

/** By how much a key changes brightness, colour or angle. */
export class SwitchPercent extends Screen<State, ParamsOf<'SwitchPercent'>> {
  readonly presets = goesInSteps(this.params.buttonFun) ? [...downwards, ...upwards] : upwards;
  state: State = this.presets.includes(this.params.percent) ? { preset: this.params.percent, text: '' } : { text: String(this.params.percent) };

  choose(preset: number): void {
    this.setState({ preset: preset === this.state.preset ? undefined : preset, text: '' });
  }

  type(text: string): void {
    this.setState({ text, preset: text ? undefined : this.state.preset });
  }

  done(): void {
    const { preset, text } = this.state;
    const percent = preset ?? parseInt(text, 10);
    if (!percent || Math.abs(percent) > 100) return void refuse('please_enter_percent');
    this.params.callback(percent);
    this.navigation.goBack();
  }
}
