import { Screen } from '../../core/Screen';
import type { Room } from '../../home/lists/roomLists';
import type { ListSorting, SortedState } from '../ListSorting';

interface RoomListState extends SortedState<Room> {
  /** Undefined until loaded. */
  rooms?: Room[];
  /** They could not be read. */
  hasLoadFailed: boolean;
  dialog?: 'menu' | 'add' | 'rename' | 'delete' | 'inUse' | 'help';
  /** The text in the open dialog's field. */
  name: string;
}

/** A list of rooms to add, rename, sort and delete, whatever they contain. */
export abstract class RoomList<Params extends object = object> extends Screen<RoomListState, Params> {
  state: RoomListState = { hasLoadFailed: false, name: '' };
  /** The dialogs are about this one. */
  chosen?: Room;
  abstract readonly sorting: ListSorting<Room>;

  abstract load(): Promise<void> | void;
  abstract add(): Promise<void> | void;
  abstract rename(): Promise<void> | void;
  abstract delete(): Promise<void> | void;
  protected abstract mayChange(): Promise<boolean>;
  openRoom?(room: Room): void;

  get canAdd(): boolean {
    return !!this.state.rooms;
  }

  get hasHelp(): boolean {
    return false;
  }

  async askToAdd(): Promise<void> {
    if (await this.mayChange()) this.ask('add');
  }

  async openMenu(room: Room): Promise<void> {
    this.chosen = room;
    if (await this.mayChange()) this.ask('menu');
  }

  ask(dialog: RoomListState['dialog']): void {
    this.setState({ dialog, name: '' });
  }

  closeDialog(): void {
    this.setState({ dialog: undefined });
  }

  startSorting(): void {
    this.sorting.start(this.state.rooms ?? []);
  }

  async saveOrder(): Promise<void> {
    if (await this.sorting.save()) await this.load();
  }

  /** While rooms are being sorted, the back key returns to the list. */
  override onBack(): boolean {
    return this.sorting.cancel();
  }
}
