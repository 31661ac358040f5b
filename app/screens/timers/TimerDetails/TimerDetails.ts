import { AppGlobals } from '../../../core/AppGlobals';
import { CLIMATE_OFF, FULL_SATURATION, type TimerTarget } from '../../automations/targets';
import { openAirSetting, type AirTarget } from '../../choice/AirUnits';
import { keyOf, type Target } from '../../choice/targets';
import { TargetValues, type ValuesState } from '../../choice/TargetValues';

interface TimerDetailsParams {
  devices: readonly TimerTarget[];
  /** Who opens it: the timer's page, or the page on which the targets were chosen. */
  tag: 'EditTimer' | 'TimerChangeDevice';
  /** Takes them back to the timer's page, as they are set then. */
  callback: (targets: readonly TimerTarget[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    TimerDetails: TimerDetailsParams;
  }
}

/** What a timer does with each of its targets. */
export class TimerDetails extends TargetValues<TimerDetailsParams, AirTarget> {
  protected override readonly route = 'TimerDetails';
  /** A stored timer keeps also what the home has no record of. */
  override state: ValuesState<AirTarget> = this.params.tag === 'EditTimer' ? { targets: this.params.devices } : {};

  protected override readonly kept = new Set(this.state.targets?.map(keyOf));

  /** An air unit is only told when the timer runs. Of a lamp that has not answered nobody knows the light: it keeps its own. */
  protected override begin(chosen: TimerTarget): TimerTarget | undefined {
    if ('windSpeed' in chosen) return chosen.apperanceType === AppGlobals.AIR_HVAC_TYPE ? { ...chosen, ...CLIMATE_OFF } : chosen;
    const target = super.begin(chosen) as Target | undefined;
    return target && { ...target, saturation: FULL_SATURATION, ...(!target.isLine && { temperature: -1, hue: -1 }) };
  }

  openAir(unit: AirTarget): void {
    openAirSetting(this, this.route, unit, set => this.change(unit, set));
  }

  openChoice(): void {
    this.navigation.push('TimerChangeDevice', { data: this.state.targets!, tag: this.route, callback: targets => this.choose(targets) });
  }

  done(): void {
    const { tag, callback } = this.params;
    callback(this.state.targets!);
    this.navigation.pop(tag === 'EditTimer' ? 1 : 2);
  }
}
