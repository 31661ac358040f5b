import { refuse } from '../../../core/guards';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import type { TimerTarget } from '../../automations/targets';
import { airChoice, AirUnits, type AirTarget } from '../../choice/AirUnits';
import { ChoicePage } from '../../choice/ChoicePage';
import type { Choice, Kind } from '../../choice/rooms';
import { startWith, TargetChoice } from '../../choice/TargetChoice';
import type { RoomOrGroup } from '../../choice/targets';

interface TimerChangeDeviceParams {
  /** The timer's present targets. */
  data: readonly TimerTarget[];
  /** The page that opened this one. For `EditTimer`, the user sets the chosen targets on `TimerDetails` next. */
  tag: 'EditTimer' | 'TimerDetails';
  callback: (targets: readonly TimerTarget[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    TimerChangeDevice: TimerChangeDeviceParams;
  }
}

/** Chooses the targets of a timer. */
export class TimerChangeDevice extends TargetChoice<TimerChangeDeviceParams, AirTarget> {
  private readonly air = new AirUnits(this, () => void this.show());
  override readonly kinds: readonly Kind[] = ['light', 'curtain', 'air'];
  override state = startWith(this.params.data);

  protected override mounted(): void {
    this.air.listen();
    super.mounted();
  }

  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<TimerTarget>[] {
    const air = this.air.choices();
    // Air units that don't answer, or are controlled by a panel now, stay in the timer until the user removes them.
    const others = this.params.data.flatMap(target => ('mode' in target ? airChoice(target) : [])).filter(({ key }) => !air.some(known => known.key === key));
    return [...super.choices(units, groups), ...air, ...others];
  }

  confirm(): void {
    const { targets, params: { tag, callback } } = this;
    if (!targets.length) return void refuse('toast9');
    if (tag === 'EditTimer') return this.navigation.navigate('TimerDetails', { devices: targets, tag: 'TimerChangeDevice', callback });
    callback(targets);
    this.navigation.goBack();
  }
}

export default screen(TimerChangeDevice, ChoicePage);
