import { AppGlobals } from '../../../core/AppGlobals';
import type { ParamsOf } from '../../../core/routes';
import type { UnitView } from '../../../core/types/mesh';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { withoutMembers, groupChoices, ungroupedChoices, type Choice } from '../../choice/rooms';
import type { RoomOrGroup } from '../../choice/targets';
import { saveFade, sendFade } from '../fadeTime';

interface Source {
  /** The device that already has it, and is left out of the list. */
  controlId: string | number;
  index: number;
}

interface Copy extends Source {
  router: 'EditTime';
  /** Milliseconds; 1 stands for 0. */
  transitionTime: number;
}

interface Move extends Source {
  router: 'ChangeArea';
  meshId: string;
  pwd: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SyncDevices: Copy | Move;
  }
}

/** Gives the fade time of a light, or of a group, to others. */
export class SyncDevices extends DeviceChoice<Extract<ParamsOf<'SyncDevices'>, { router: 'EditTime' }>> {
  protected override choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice[] {
    const isOther = ({ controlId }: { controlId: string | number }) => controlId !== this.params.controlId;
    const lights = units.filter(unit => unit.apperanceType === AppGlobals.LIGHT_TYPE && unit.isLevel && isOther(unit));
    return [...ungroupedChoices(lights, groups), ...groupChoices(lights, groups).map(withoutMembers)].filter(({ target }) => isOther(target));
  }

  protected override confirmed(): void {
    const { transitionTime } = this.params;
    sendFade(this.targets, transitionTime);
    saveFade(this.chosen, transitionTime);
    this.navigation.goBack();
  }
}
