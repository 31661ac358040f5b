import { refuse } from '../../../core/guards';
import type { MessageKey } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import type { UnitView } from '../../../core/types/mesh';
import { COLOUR_CHANGE, CUSTOMIZE, RHYTHM_DEMO } from '../../../home/scenes/dynamicModels';
import { BleUtil } from '../../../mesh/BleUtil';
import { AirUnits, type AirTarget } from '../../choice/AirUnits';
import { ChoicePage } from '../../choice/ChoicePage';
import { choiceOf, withoutMembers, groupChoices, type Choice, type ChoiceRoom, type Kind } from '../../choice/rooms';
import { TargetChoice } from '../../choice/TargetChoice';
import { faultOfRhythmDemo, unreachedTargets, type RoomOrGroup, type Target } from '../../choice/targets';

interface DynamicChangeDeviceParams {
  /** The scene's model. */
  modeType: number;
  /** Called once; with an empty list if the user leaves without a choice. */
  callback: (targets: (Target | AirTarget)[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DynamicChangeDevice: DynamicChangeDeviceParams;
  }
}

/** Chooses what is added to a dynamic scene. */
export class DynamicChangeDevice extends TargetChoice<DynamicChangeDeviceParams, AirTarget> {
  private readonly air = new AirUnits(this, () => void this.show());
  private isAnswered = false;
  override readonly kinds: readonly Kind[] = this.params.modeType === CUSTOMIZE ? ['light', 'curtain', 'air', 'sensor'] : ['light', 'curtain'];
  override readonly switched: readonly Kind[] = ['light', 'curtain', 'sensor'];

  protected override mounted(): void {
    if (this.kinds.includes('air')) this.air.listen();
    super.mounted();
  }

  /** Groups are listed among their members, in the order of the room, as each may have its own item in the scene. */
  protected override choices(reached: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<Target | AirTarget>[] {
    const units = [...reached, ...unreachedTargets()].filter(unit => this.params.modeType !== COLOUR_CHANGE || unit.isHsl);
    return [...[...units.map(choiceOf), ...groupChoices(units, groups).map(withoutMembers)].sort(BleUtil.dataSort), ...this.air.choices()];
  }

  protected override fault(target: Target | AirTarget): MessageKey | undefined {
    return this.params.modeType === RHYTHM_DEMO ? faultOfRhythmDemo(target) : undefined;
  }

  /** The whole home, too, may have its own item beside those of its rooms. */
  protected override covered(room: ChoiceRoom<AirTarget>): ChoiceRoom<AirTarget>[] {
    return room.target ? [room] : super.covered(room);
  }

  confirm(): void {
    const { targets } = this;
    if (!targets.length) return void refuse('toast9');
    this.handBack(targets);
    this.navigation.goBack();
  }

  protected override unmounted(): void {
    this.handBack([]);
  }

  private handBack(targets: (Target | AirTarget)[]): void {
    if (!this.isAnswered) this.params.callback(targets);
    this.isAnswered = true;
  }
}

export default screen(DynamicChangeDevice, ChoicePage);
