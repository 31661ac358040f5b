import { AppGlobals } from '../../../core/AppGlobals';
import { CLIMATE_OFF, FULL_SATURATION, type TimerTarget } from '../../automations/targets';
import { openAirSetting, type AirTarget } from '../../choice/AirUnits';
import { keyOf, type Target } from '../../choice/targets';
import { TargetValues, type ValuesState } from '../../choice/TargetValues';

interface TimerDetailsParams {
  devices: readonly TimerTarget[];
  /** The page that opened this one: the timer's page, or the page on which the targets were chosen. */
  tag: 'EditTimer' | 'TimerChangeDevice';
  /** Returns the targets with their new values to the timer's page. */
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

  protected override readonly fixedKeys = new Set(this.state.targets?.map(keyOf));

  /** Air units get their values only when the timer runs. If a lamp hasn't answered, its colour is unknown and stays as it is. */
  protected override begin(chosen: TimerTarget): TimerTarget | undefined {
    if ('windSpeed' in chosen) return chosen.apperanceType === AppGlobals.AIR_HVAC_TYPE ? { ...chosen, ...CLIMATE_OFF } : chosen;
    const target = super.begin(chosen) as Target | undefined;
    if (!target) return undefined;
    // Reported by colour lamps that never had a colour. As timers store no saturation, it would become red.
    const hasNoColour = target.temperature < 0 && target.hue === 0 && !target.saturation;
    return { ...target, saturation: FULL_SATURATION, ...((!target.isLine || hasNoColour) && { temperature: -1, hue: -1 }) };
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
