import { isDemo } from '../../core/conditions';
import { refuse } from '../../core/guards';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { Screen } from '../../core/Screen';
import type { ListedUnit, UnitView } from '../../core/types/mesh';
import { knownPlainScenes, readPlainScenes } from '../../home/scenes/plainScenes';
import { BleUtil } from '../../mesh/BleUtil';
import type { Run, RunUnit } from '../run/Run';
import { roomsWithChoices, groupChoices, ungroupedChoices, rowsIn, type Choice, type ChoiceRoom, type Kind } from './rooms';
import { findTarget, followUnits, keyOf, readPlaces, targetUnits, unreachedTargets, type Named, type RoomOrGroup, type Target } from './targets';

export interface ChoiceState<Own = never> {
  /** Undefined until the lists have come. */
  rooms?: ChoiceRoom<Own>[];
  /** Keys of rooms and their items. They are kept when a new list arrives. */
  ticked: ReadonlySet<string>;
  /** Index of the current tab. */
  tab: number;
  /** True while the action that "Confirm" has started is running. */
  isBusy?: boolean;
  /** The run that "Confirm" has started, which replaces the list. */
  run?: Run<RunUnit>;
}

/** With these ticked from the start. */
export const startWith = (chosen: readonly Named[]): ChoiceState => ({ ticked: new Set(chosen.map(keyOf)), tab: 0 });

/** A page to choose rooms, user groups and devices. Subclasses define what it offers and what "Confirm" does. */
export abstract class TargetChoice<Params extends object, Own = never> extends Screen<ChoiceState<Own>, Params> {
  state: ChoiceState<Own> = startWith([]);
  readonly title: MessageKey = 'room_details_txt1';
  /** What the button says. */
  readonly action: MessageKey = 'modal_txt2';
  /** The text above the devices that failed in a run. */
  readonly failure: MessageKey = 'scene_fail';
  /** One tab each. */
  readonly kinds: readonly Kind[] = ['light'];
  /** A touch on the picture of such a device switches it, so that the user sees which one it is. */
  readonly switched: readonly Kind[] = ['light', 'curtain'];

  /** A ticked room is a target, and not only a short way to tick what is in it. */
  protected readonly hasRoomTargets: boolean = true;

  /** Only one scene is chosen: its room is a heading, and no way to tick all in it. */
  protected readonly hasOneScene: boolean = true;

  /** A room is ticked once all in it is. */
  protected readonly ticksFullRooms: boolean = false;

  protected units: readonly UnitView[] = [];

  /** The event that delivers the home's units. */
  protected get list(): Parameters<typeof followUnits>[1] {
    const withSensors = isDemo() ? 'room_devices' : 'devices';
    return this.kinds.includes('sensor') ? withSensors : 'all_devices';
  }

  protected take(listed: readonly ListedUnit[]): void {
    // Lists with sensors arrive in the order of the mesh.
    this.units = targetUnits(listed).sort(BleUtil.dataSort);
  }

  get heading(): string {
    return MessageCatalog.t(this.title);
  }

  abstract confirm(): void | Promise<void>;

  protected choices(units: readonly UnitView[], groups: readonly RoomOrGroup[]): Choice<Target | Own>[] {
    const all = [...units, ...unreachedTargets()];
    return [...groupChoices(all, groups), ...ungroupedChoices(all, groups)];
  }

  /** Why the target can't be chosen. */
  protected fault(_target: Target | Own): MessageKey | undefined {
    return undefined;
  }

  /** The rooms to show, in this order. */
  protected arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    return [...rooms].sort((a, b) => a.groupId - b.groupId);
  }

  protected override mounted(): void {
    followUnits(this, this.list, listed => {
      this.take(listed);
      void this.show();
    });
    // The devices are shown without waiting for the scenes.
    if (this.kinds.includes('scene') && !knownPlainScenes()) void readPlainScenes().then(() => this.show());
  }

  protected async show(): Promise<void> {
    const home = await readPlaces();
    this.setRooms(home ? roomsWithChoices<Own>(this.arrange(home.rooms), this.kinds, this.choices(this.units, home.groups), this.hasOneScene) : []);
  }

  /** New items in a ticked room are ticked too. With `ticksFullRooms`, the room is unticked instead. */
  protected setRooms(rooms: ChoiceRoom<Own>[]): void {
    this.setState({ rooms });
    if (this.ticksFullRooms) this.untick(rooms.flatMap(rowsIn).filter(row => !this.isTicked(row)).map(({ key }) => key));
    else this.tick(rooms.filter(this.isTicked).flatMap(room => this.keysUnder(room)));
  }

  protected readonly isTicked = ({ key }: { key: string }): boolean => this.state.ticked.has(key);

  /** The rooms that are ticked with this one. */
  protected covered(room: ChoiceRoom<Own>): ChoiceRoom<Own>[] {
    return room.isWhole ? this.state.rooms!.filter(({ kind }) => kind === room.kind) : [room];
  }

  /** What is ticked with a room, itself included. */
  protected keysUnder(room: ChoiceRoom<Own>): string[] {
    return this.covered(room).flatMap(rowsIn).map(({ key }) => key);
  }

  /** The fewest targets that reach all that is ticked. */
  get targets(): (Target | Own)[] {
    const { rooms = [] } = this.state;
    const reached = rooms.filter(room => this.hasRoomTargets && room.target && this.isTicked(room));
    const covered = reached.flatMap(room => this.covered(room).filter(other => other !== room));
    const chosen = rooms.filter(room => !covered.includes(room)).flatMap<{ key: string; target?: Target | Own }>(room => (
      reached.includes(room) ? room : room.items.flatMap(item => (this.isTicked(item) ? item : (item.members ?? []).filter(this.isTicked)))
    ));
    // A unit may be in several groups.
    return [...new Map(chosen.map(({ key, target }) => [key, target!])).values()];
  }

  tickRoom({ key }: { key: string }): void {
    const room = this.state.rooms!.find(known => known.key === key)!;
    this.turn(room, this.keysUnder(room));
  }

  tickItem(item: Choice<Target | Own>): void {
    this.turn(item, [item.key]);
  }

  protected turn(row: { key: string; target?: Target | Own }, keys: readonly string[]): void {
    if (this.state.isBusy) return;
    const fault = row.target && this.fault(row.target);
    if (this.isTicked(row)) this.untick(keys);
    else if (fault) refuse(fault);
    else this.tick(keys);
  }

  protected tick(keys: readonly string[]): void {
    const ticked = new Set([...this.state.ticked, ...keys]);
    const rooms = this.ticksFullRooms ? this.state.rooms! : [];
    for (const { key, items } of rooms) if (items.length && items.every(item => ticked.has(item.key))) ticked.add(key);
    this.setState({ ticked });
  }

  /** Rooms that contain one of these keys are unticked too. */
  protected untick(keys: readonly string[]): void {
    const gone = new Set(keys);
    for (const room of this.state.rooms!) if (this.keysUnder(room).some(key => gone.has(key))) gone.add(room.key);
    this.setState({ ticked: new Set([...this.state.ticked].filter(key => !gone.has(key))) });
  }

  find({ target }: Choice<Target | Own>): void {
    findTarget(target as Target);
  }
}
