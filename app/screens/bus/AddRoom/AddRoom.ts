import { AppGlobals } from '../../../core/AppGlobals';
import { readJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import type { BusDocument } from '../../../core/types/bus';
import { HttpUtil } from '../../../home/HttpUtil';
import type { Room } from '../../../home/lists/roomLists';
import { BleUtil } from '../../../mesh/BleUtil';
import { ListSorting } from '../../ListSorting';
import { RoomList } from '../../rooms/RoomList';
import { changeBus, ownRooms, withoutRoom, withRenamedRoom, withRoom, withSortedRooms } from '../busDocument';

declare module '../../../core/routes' {
  interface RouteParams {
    AddRoom: undefined;
  }
}

/** Values of the event `sort`: what has changed. */
const COUNT = 0;
const NAMES_OR_ORDER = 1;

/** The rooms of the bus systems, which are only stored on the phone. */
export class AddRoom extends RoomList {
  readonly sorting = new ListSorting<Room>(this, sorted => {
    this.change(NAMES_OR_ORDER, document => withSortedRooms(document, sorted.map(({ roomId }) => roomId)));
    return Promise.resolve(undefined);
  }, async () => true);

  protected override mounted(): void {
    this.load();
  }

  load(): void {
    const document = readJson('busSystem');
    this.setState({ rooms: document ? ownRooms(document) : [] });
  }

  override get canAdd(): boolean {
    return !!readJson('busSystem');
  }

  protected mayChange(): Promise<boolean> {
    return HttpUtil.hasNetwork();
  }

  override async askToAdd(): Promise<void> {
    this.ask('add');
  }

  override ask(dialog: AddRoom['state']['dialog']): void {
    this.setState({ dialog, name: dialog === 'rename' ? this.chosen?.name : '' });
  }

  private change(what: number, change: (document: BusDocument) => BusDocument): void {
    this.closeDialog();
    if (!changeBus(change)) return;
    events.emit('sort', what);
    this.load();
  }

  /** Undefined if the name isn't allowed; the user is then told why. */
  private get name(): string | undefined {
    const name = this.state.name.trim();
    return BleUtil.isName(name, AppGlobals.GROUP_NAME_LENGTH) ? name : undefined;
  }

  add(): void {
    const { name } = this;
    if (name) this.change(COUNT, document => withRoom(document, name, 1).document);
  }

  rename(): void {
    const { chosen, name } = this;
    if (chosen && name) this.change(NAMES_OR_ORDER, document => withRenamedRoom(document, chosen.roomId, name));
  }

  delete(): void {
    const { chosen } = this;
    if (chosen) this.change(COUNT, document => withoutRoom(document, chosen.roomId));
  }
}
