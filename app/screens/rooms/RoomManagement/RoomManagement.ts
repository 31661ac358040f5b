import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider, sameMeshCheck } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { requireMesh } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { announceWork, LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { deleteRoom, renameRoom, saveRoomOrder } from '../../../home/configuration/changeRooms';
import { createRoom } from '../../../home/configuration/createRoom';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { groupTypes, readRooms, roomKinds, type Room, type RoomKind } from '../../../home/lists/roomLists';
import { BleUtil } from '../../../mesh/BleUtil';
import { ListSorting } from '../../ListSorting';
import { mayChangeHome } from '../../mayChangeHome';
import { RoomList } from '../RoomList';

interface RoomManagementParams {
  /** Index of the rooms' kind in `roomKinds`. */
  type: number;
  router?: 0;
  /** The page has closed. */
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RoomManagement: RoomManagementParams;
  }
}

/** Time limit of the loading overlay: the server gets a record for each group of the room, and the mesh its name. */
const MOST_MS = 60_000;

/** The rooms of one kind. Changes also apply to the same room's groups for other kinds of devices. */
export class RoomManagement extends RoomList<RoomManagementParams> {
  readonly sorting = new ListSorting<Room>(this, sorted => saveRoomOrder(sorted.map(({ roomId }) => roomId)));

  get kind(): RoomKind {
    return roomKinds[this.params.type] ?? 'sensor';
  }

  override get hasHelp(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL && isProvider() && !isDemo();
  }

  protected override mounted(): void {
    this.on('create', step => {
      if (step === HomeChange.GONE) this.navigation.pop(1);
      if (step === HomeChange.SWITCHED) this.setState({ rooms: undefined, sorted: undefined, dialog: undefined });
      if (step === HomeChange.SWITCHED || step === HomeChange.GROUPS) void this.load();
    });
    this.on('home_group', () => {
      const { chosen, state: { dialog = '' } } = this;
      // A new room may get the same number, and would be renamed or deleted instead.
      if (chosen && isGroupGone(chosen.roomId) && ['menu', 'rename', 'delete'].includes(dialog)) this.closeDialog();
      void this.load();
    });
    this.on('delete_group', result => {
      if (result === 0) this.setState({ dialog: 'inUse' });
      else toastShort(MessageCatalog.t('toast17'));
    });
    void this.load();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  async load(): Promise<void> {
    const rooms = await readRooms(this.kind);
    if (rooms) this.setState({ rooms: [...rooms].sort(BleUtil.dataSort), hasLoadFailed: false });
    else this.setState({ hasLoadFailed: !this.state.rooms });
  }

  override openRoom({ roomId, name: roomName }: Room): void {
    this.navigation.navigate('RoomSetting', { roomId, roomName, groupType: groupTypes[this.kind] });
  }

  protected mayChange(): Promise<boolean> {
    return mayChangeHome();
  }

  /** If the server rejects the change, the dialog reopens with the name, unless the user has moved on. */
  private async submit(change: (name: string) => Promise<string | undefined>): Promise<void> {
    const { chosen, state: { dialog } } = this;
    const name = this.state.name.trim();
    if (!BleUtil.isName(name, AppGlobals.GROUP_NAME_LENGTH) || !(await this.mayChange()) || this.state.dialog !== dialog) return;
    this.closeDialog();
    const refusal = await change(name);
    if (!refusal) return;
    toastShort(refusal);
    if (!this.isFocused || this.state.dialog || this.state.sorted) return;
    this.chosen = chosen;
    this.setState({ dialog, name });
  }

  add(): Promise<void> {
    return this.submit(async name => {
      const sort = (this.state.rooms?.length ?? 0) + 1;
      return (await withProgress(createRoom(name, { kind: this.kind, sort }))).error;
    });
  }

  async rename(): Promise<void> {
    const room = this.chosen;
    if (!room || !requireMesh()) return;
    return this.submit(async name => {
      const refusal = await renameRoom(room.roomId, name);
      if (!refusal) toastShort(MessageCatalog.t('toast13'));
      return refusal;
    });
  }

  async delete(): Promise<void> {
    const { chosen } = this;
    const isSameMesh = sameMeshCheck();
    this.closeDialog();
    if (chosen && (await this.mayChange()) && isSameMesh()) await this.withOverlay(deleteRoom(chosen.roomId));
  }

  /** Shows the loading overlay, as several requests follow one another. */
  private async withOverlay<Answer>(work: Promise<Answer>): Promise<Answer> {
    if (isDemo()) return work;
    announceWork(LoadingKind.CONFIGURE_GROUPS, MOST_MS);
    try {
      return await work;
    } finally {
      events.emit('loading', LoadingKind.NONE);
    }
  }
}
