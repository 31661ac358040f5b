import { Screen } from '../../../core/Screen';

interface Time {
  hour: number;
  minute: number;
}

interface State {
  isOn: boolean;
  /** 1 heating, 2 cooling. */
  mode: number;
  /** Degrees, as shown. */
  temperature: string;
  start: Time;
  end: Time;
  dialog?: 'start' | 'end' | 'delete' | 'leave';
}

const COLDEST = 16;
const WARMEST = 32;

/** One period of an air unit's day. It isn't stored anywhere yet. */
export class AirScheduleSetting extends Screen<State> {
  state: State = { isOn: true, mode: 1, temperature: '30.0', start: { hour: 7, minute: 50 }, end: { hour: 14, minute: 20 } };

  override onBack(): boolean {
    this.setState({ dialog: 'leave' });
    return true;
  }

  leave(): void {
    this.navigation.pop(1);
  }

  step(by: -1 | 1): void {
    this.setState({ temperature: String(Math.min(WARMEST, Math.max(COLDEST, parseInt(this.state.temperature, 10) + by))) });
  }
}
