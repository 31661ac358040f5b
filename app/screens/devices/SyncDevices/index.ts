import { AppGlobals } from '../../../core/AppGlobals';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { ChoicePage } from '../../choice/ChoicePage';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { choiceOf, joinGroups, type Choice } from '../../choice/rooms';
import type { Place } from '../../choice/targets';
import { saveFade, sendFade } from '../fadeTime';
import { moveDevices } from './moveDevices';

/** The source, a unit or a group, is left out of the list. */
type SyncDevicesParams = { controlId: string | number; index: number } & (
  | { router: 'EditTime'; /** Milliseconds; 1 stands for 0. */ transitionTime: number }
  | { router: 'ChangeArea'; meshId: string; pwd: string }
);

declare module '../../../core/routes' {
  interface RouteParams {
    SyncDevices: SyncDevicesParams;
  }
}

/** Gives a light's transition time to others, or moves more devices into another area. */
export class SyncDevices extends DeviceChoice<SyncDevicesParams> {
  protected override choices(units: readonly UnitView[], groups: readonly Place[]): Choice[] {
    const isOther = ({ controlId }: { controlId: string | number }) => controlId !== this.params.controlId;
    const lights = units.filter(unit => unit.apperanceType === AppGlobals.LIGHT_TYPE && unit.isLevel && isOther(unit));
    if (this.params.router === 'EditTime') return joinGroups(lights, groups).filter(({ target }) => isOther(target));
    // A device moves with all its units.
    return [...new Map(lights.map(unit => [unit.controlId, choiceOf(unit)])).values()];
  }

  protected override confirmed(): void {
    const { params } = this;
    const done = () => this.navigation.goBack();
    if (params.router === 'ChangeArea') return this.give(this.chosenUnits, { ...moveDevices(params.meshId, params.pwd), done });
    sendFade(this.targets, params.transitionTime);
    saveFade(this.chosen, params.transitionTime);
    done();
  }
}

export default screen(SyncDevices, ChoicePage);
