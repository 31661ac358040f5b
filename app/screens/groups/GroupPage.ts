import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith, sameMeshCheck } from '../../core/conditions';
import { traitsOf, type DeviceKind } from '../../core/deviceKinds';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { announceWork, LoadingKind } from '../../core/LoadingKind';
import { Screen } from '../../core/Screen';
import type { UnitView } from '../../core/types/mesh';
import { isGroupGone } from '../../home/lists/groupsAndRooms';
import { withoutMembers, groupChoices, ungroupedChoices, type Choice } from '../choice/rooms';
import { findTarget, followUnits, keyOf, readPlaces, targetUnits, unreachedUnits, type RoomOrGroup } from '../choice/targets';

export interface GroupParams {
  /** The page's title. */
  name: string;
  roomId: number;
  apperanceType: DeviceKind;
  /** Route of the settings page that opened this one. It closes too, as its unit or group has changed by then. */
  key?: string;
  /** Called when the page has closed. */
  callback: () => void;
}

export interface GroupSection {
  title?: 'room_no_group_devices';
  items: readonly Choice[];
}

export interface GroupState {
  /** Undefined until the lists have come. */
  sections?: readonly GroupSection[];
  /** Keys of ticked units and groups. They are kept when a new list arrives. */
  ticked: ReadonlySet<string>;
  /** The home's groups cannot be read. */
  hasLoadFailed?: boolean;
  /** "Confirm" or "Done" is under way. */
  isBusy?: boolean;
  /** The dialog for a new group's name is open. */
  isNaming?: boolean;
  /** Units that haven't accepted the change, once it is over. */
  failed?: readonly UnitView[];
}

/** Longest time of the overlay for each unit. Normally it closes earlier, with the work. */
const UNIT_MS = 10_000;

/** Shows the units and groups of one room, to make one group of some of them. */
export abstract class GroupPage<Params extends GroupParams> extends Screen<GroupState, Params> {
  state: GroupState = { ticked: new Set() };
  /** All units of the home, including those that the mesh doesn't reach. */
  protected units: readonly UnitView[] = [];
  /** In another home, the same ids belong to other groups. */
  protected isSameMesh = sameMeshCheck();
  private preset: ReadonlySet<string> = new Set();
  private isChanging = false;

  /** Whether a unit is ticked when the page first lists it. */
  protected abstract isPreset(unit: UnitView): boolean;
  protected abstract arrange(groups: readonly RoomOrGroup[]): GroupSection[];

  /** Check this before going on after an answer. */
  protected get isOpen(): boolean {
    return this.isMounted && this.isSameMesh();
  }

  protected get isOfLamps(): boolean {
    return this.params.apperanceType === AppGlobals.LIGHT_TYPE;
  }

  protected override mounted(): void {
    this.isSameMesh = sameMeshCheck();
    this.on('create', () => this.isSameMesh() || this.navigation.goBack());
    this.on('home_group', () => this.isGone() && !this.isChanging && this.closeAsDeleted());
    followUnits(this, 'all_devices', listed => {
      this.units = [...targetUnits(listed), ...unreachedUnits()].filter(({ apperanceType }) => traitsOf(apperanceType).isControlled);
      void this.load();
    });
  }

  /** Whether someone else has deleted the room or group. Units that join it now would be in the next one with the same number. */
  protected isGone(): boolean {
    return isGroupGone(this.params.roomId);
  }

  protected override unmounted(): void {
    this.endChange();
    this.params.callback();
  }

  protected readGroups(): Promise<readonly RoomOrGroup[] | undefined> {
    return readPlaces().then(home => home?.groups);
  }

  async load(): Promise<void> {
    const groups = await this.readGroups();
    if (!this.isMounted) return;
    if (!groups) return this.setState({ hasLoadFailed: true });
    const preset = new Set(this.units.filter(unit => this.isPreset(unit)).map(keyOf));
    const kept = [...this.state.ticked].filter(key => preset.has(key) || !this.preset.has(key));
    const ticked = new Set([...kept, ...[...preset].filter(key => !this.preset.has(key))]);
    this.preset = preset;
    this.setState({ sections: this.arrange(groups), ticked, hasLoadFailed: false });
  }

  protected get roomUnits(): UnitView[] {
    return this.units.filter(({ group }) => group.includes(this.params.roomId));
  }

  /** Each group stands for its units. */
  protected choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Record<'lone' | 'groups', Choice[]> {
    return { lone: ungroupedChoices(units, groups), groups: groupChoices(units, groups).map(withoutMembers) };
  }

  /** What is ticked of all that is shown. */
  protected get chosen(): Choice[] {
    return (this.state.sections ?? []).flatMap(({ items }) => items).filter(({ key }) => this.state.ticked.has(key));
  }

  /** Units that can't be reached stay as they are. */
  tickItem({ key, isOffline }: Choice): void {
    if (isOffline) return void refuse('toast21');
    const { ticked } = this.state;
    this.setState({ ticked: new Set(ticked.has(key) ? [...ticked].filter(other => other !== key) : [...ticked, key]) });
  }

  find({ target }: Choice): void {
    findTarget(target);
  }

  /** One press counts, however often the button is touched. */
  protected async once(work: () => Promise<void>): Promise<void> {
    if (this.state.isBusy) return;
    if (this.isGone()) return this.closeAsDeleted();
    this.setState({ isBusy: true });
    await work().finally(() => this.setState({ isBusy: false }));
  }

  /** Covers the app until `work` has ended. That resolves with the units that haven't accepted the change. */
  protected async change(units: number, work: () => Promise<UnitView[]>): Promise<void> {
    announceWork(LoadingKind.CONFIGURE_GROUPS, UNIT_MS * (units + this.units.length));
    this.isChanging = true;
    const failed = await work().finally(() => this.endChange());
    if (!this.isMounted) return;
    if (failed.length) this.setState({ failed });
    else this.leave();
  }

  private endChange(): void {
    if (this.isChanging && isBusyWith(LoadingKind.CONFIGURE_GROUPS)) events.emit('loading', LoadingKind.NONE);
    this.isChanging = false;
  }

  leave(): void {
    if (this.isMounted) this.navigation.pop(this.params.key ? 2 : 1);
  }
}
