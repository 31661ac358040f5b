import { AppGlobals } from '../../core/AppGlobals';
import { isBusyWith, stillHere } from '../../core/conditions';
import { traitsOf, type DeviceKind } from '../../core/deviceKinds';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { announceWork, LoadingKind } from '../../core/LoadingKind';
import { Screen } from '../../core/Screen';
import type { UnitView } from '../../core/types/mesh';
import { isGroupGone } from '../../home/lists/groupsAndRooms';
import { closed, groupChoices, loneChoices, type Choice } from '../choice/rooms';
import { findTarget, followUnits, keyOf, readPlaces, targetUnits, unreachedUnits, type Place } from '../choice/targets';

export interface GroupParams {
  /** The page's title. */
  name: string;
  roomId: number;
  apperanceType: DeviceKind;
  /** The route of the settings that opened the page. They are those of a unit or group that is another afterwards, and close with it. */
  key?: string;
  /** The page has closed. */
  callback: () => void;
}

export interface GroupSection {
  title?: 'room_no_group_devices';
  items: readonly Choice[];
}

export interface GroupState {
  /** Undefined until the lists have come. */
  sections?: readonly GroupSection[];
  /** Keys of units and groups; they outlive every new list. */
  ticked: ReadonlySet<string>;
  /** The home's groups cannot be read. */
  isUnreadable?: boolean;
  /** "Confirm" or "Done" is under way. */
  isBusy?: boolean;
  /** The dialog for a new group's name is open. */
  isNaming?: boolean;
  /** Those that have not taken the change, once it is over. */
  failed?: readonly UnitView[];
}

/** The overlay never needs so long: it ends with the work. */
const UNIT_MS = 10_000;

/** The units and groups of one room, of which some shall be one group. */
export abstract class GroupPage<Params extends GroupParams> extends Screen<GroupState, Params> {
  state: GroupState = { ticked: new Set() };
  /** All of the home, with those that the mesh does not reach. */
  protected units: readonly UnitView[] = [];
  /** Group ids mean others in another home. */
  protected isHere = stillHere();
  private preset: ReadonlySet<string> = new Set();
  private isChanging = false;

  /** Ticked when the page first sees them. */
  protected abstract isPreset(unit: UnitView): boolean;
  protected abstract arrange(groups: readonly Place[]): GroupSection[];

  /** For what begins after an answer. */
  protected get isOpen(): boolean {
    return this.isMounted && this.isHere();
  }

  protected get isOfLamps(): boolean {
    return this.params.apperanceType === AppGlobals.LIGHT_TYPE;
  }

  protected override mounted(): void {
    this.isHere = stillHere();
    this.on('create', () => this.isHere() || this.navigation.goBack());
    this.on('home_group', () => this.isGone() && !this.isChanging && this.leaveDeleted());
    followUnits(this, 'all_devices', listed => {
      this.units = [...targetUnits(listed), ...unreachedUnits()].filter(({ apperanceType }) => traitsOf(apperanceType).isControlled);
      void this.load();
    });
  }

  /** Somebody else has deleted what the page is about: the next one under its number would hold whoever joins it now. */
  protected isGone(): boolean {
    return isGroupGone(this.params.roomId);
  }

  protected override unmounted(): void {
    this.endChange();
    this.params.callback();
  }

  protected readGroups(): Promise<readonly Place[] | undefined> {
    return readPlaces().then(home => home?.groups);
  }

  async load(): Promise<void> {
    const groups = await this.readGroups();
    if (!this.isMounted) return;
    if (!groups) return this.setState({ isUnreadable: true });
    const preset = new Set(this.units.filter(unit => this.isPreset(unit)).map(keyOf));
    const kept = [...this.state.ticked].filter(key => preset.has(key) || !this.preset.has(key));
    const ticked = new Set([...kept, ...[...preset].filter(key => !this.preset.has(key))]);
    this.preset = preset;
    this.setState({ sections: this.arrange(groups), ticked, isUnreadable: false });
  }

  protected get roomUnits(): UnitView[] {
    return this.units.filter(({ group }) => group.includes(this.params.roomId));
  }

  /** Each group stands for its units. */
  protected choices(units: readonly UnitView[], groups: readonly Place[]): Record<'lone' | 'groups', Choice[]> {
    return { lone: loneChoices(units, groups), groups: groupChoices(units, groups).map(closed) };
  }

  /** What is ticked of all that is shown. */
  protected get chosen(): Choice[] {
    return (this.state.sections ?? []).flatMap(({ items }) => items).filter(({ key }) => this.state.ticked.has(key));
  }

  /** What cannot be reached stays where it is. */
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
    if (this.isGone()) return this.leaveDeleted();
    this.setState({ isBusy: true });
    await work().finally(() => this.setState({ isBusy: false }));
  }

  /** Covers the app until the work has ended, which answers the units that did not take it. */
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
