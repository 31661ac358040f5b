import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { SensorTime } from '../pages';

const { isAmbrel, isAmbrelSensorNew, isPowerSensor } = DeviceFunctionByPidCidUtil;

const titles: { [router: number]: MessageKey } = {
  [SensorTime.DURATION]: 'continue_time',
  [SensorTime.OFF]: 'off_time',
  [SensorTime.LUX_LIMIT]: 'photo_limit',
  [SensorTime.TARGET_LUX]: 'target_lux',
  [SensorTime.LUX_INTERVAL]: 'lux_sends_intervals_within_the_fluctuation_range',
};

const lowPowerPresets = [10, 20, 30];

function presetsOf({ router, pid, cid }: ParamsOf<'EditSensorTime'>): number[] {
  if (isPowerSensor(pid, cid)) return lowPowerPresets;
  switch (router) {
    case SensorTime.DURATION: return lowPowerPresets;
    case SensorTime.OFF: return isAmbrel(pid, cid) ? [0, 60, 120, 300] : isAmbrelSensorNew(pid, cid) ? [60, 120, 300] : lowPowerPresets;
    case SensorTime.TARGET_LUX:
    case SensorTime.LUX_INTERVAL: return [10, 20, 50, 100];
    default: return [0, 10, 20, 50, 100];
  }
}

/** What a sensor's frames have room for. */
const MOST = 0xffff;
const MOST_LUX_LIMIT = 1200;
const SHORTEST_OFF_S = 60;

interface State {
  /** Seconds or lux; `NaN` while the text contains no number. */
  time: number;
  /** Lux as typed by the user; takes precedence over the presets. */
  text: string;
}

/** Sets one number of a sensor, in seconds or lux: a preset or the user's own value. */
export class EditSensorTime extends Screen<State, ParamsOf<'EditSensorTime'>> {
  readonly title = titles[this.params.router];
  readonly isLux = this.params.router === SensorTime.LUX_LIMIT || this.params.router === SensorTime.TARGET_LUX;
  readonly presets = presetsOf(this.params);
  state: State = { time: this.params.time, text: this.isLux && !this.presets.includes(this.params.time) ? String(this.params.time) : '' };

  choose(time: number): void {
    this.setState({ time, text: '' });
  }

  type(text: string): void {
    this.setState({ time: parseInt(text, 10), text });
  }

  private fault(time: number): MessageKey | undefined {
    const { router, pid, cid } = this.params;
    const least = router === SensorTime.TARGET_LUX ? 1 : 0;
    const most = router === SensorTime.LUX_LIMIT ? MOST_LUX_LIMIT : MOST;
    if (!(time >= least && time <= most)) return this.isLux ? 'please_enter_lux' : 'please_enter_time';
    const isTooShort = router === SensorTime.OFF && time < SHORTEST_OFF_S && (isAmbrelSensorNew(pid, cid) || (isAmbrel(pid, cid) && time > 0));
    return isTooShort ? 'please_enter_time_tips1' : undefined;
  }

  done(): void {
    const { time } = this.state;
    const fault = this.fault(time);
    if (fault) return void refuse(fault);
    this.params.callback(time);
    this.navigation.goBack();
  }
}
