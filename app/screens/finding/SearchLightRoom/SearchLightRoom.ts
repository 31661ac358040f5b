import { AppGlobals } from '../../../core/AppGlobals';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { createRoom } from '../../../home/configuration/createRoom';
import { moveIntoRoom } from '../../../home/configuration/moveIntoRoom';
import { leaveGroups } from '../../../home/configuration/saveDevice';
import { readRooms, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { keyOfUnit } from '../../../mesh/devices/unitIndex';
import { unitsAt } from '../../../mesh/devices/units';
import type { UnitTile } from '../../lights/tiles/types';
import { mayChangeHome } from '../../mayChangeHome';

interface SearchLightRoomParams {
  devices: readonly UnitTile[];
  /** Called when the page has closed; 0 if no lamp was sent to a room. */
  callback: (roomId: number) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    SearchLightRoom: SearchLightRoomParams;
  }
}

interface SearchLightRoomState {
  /** Undefined until they have come. */
  rooms?: readonly Room[];
  hasLoadFailed: boolean;
  /** 0 for none. */
  chosen: number;
  isMoving: boolean;
  /** Lamps that haven't confirmed the room. Set while the user is told about them. */
  failed?: readonly UnitTile[];
  /** Text in the dialog for a new room. Set while the dialog is open. */
  newName?: string;
}

/** Moves lamps into one room. Each must confirm this before the next one is moved. */
export class SearchLightRoom extends Screen<SearchLightRoomState, SearchLightRoomParams> {
  state: SearchLightRoomState = { hasLoadFailed: false, chosen: 0, isMoving: false };
  /** The lamps that aren't in the room yet. */
  private lamps = this.params.devices;
  private sentTo = 0;

  protected override mounted(): void {
    this.on('create', () => void this.load());
    this.on('home_group', () => void this.load());
    void this.load();
  }

  protected override unmounted(): void {
    this.params.callback(this.sentTo);
  }

  async load(): Promise<void> {
    const rooms = await readRooms('light');
    if (rooms) this.setState({ rooms: [...rooms].sort(BleUtil.dataSort), hasLoadFailed: false });
    else this.setState({ hasLoadFailed: !this.state.rooms });
  }

  /** Goes on when the user leaves the page. */
  async done(): Promise<void> {
    const room = this.state.rooms?.find(({ roomId }) => roomId === this.state.chosen);
    if (!room) return void refuse('toast9');
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    this.sentTo = room.roomId;
    this.setState({ isMoving: true });
    // They leave their user groups too, which belong to the room where they were.
    const units = this.lamps.map(lamp => ({ ...lamp, group: [] }));
    const before = units.flatMap(({ controlId, index }) => unitsAt(controlId, index));
    this.lamps = await moveIntoRoom({ room, kind: 'light', units });
    const failed = this.lamps.map(keyOfUnit);
    void leaveGroups(before.filter(unit => !failed.includes(keyOfUnit(unit))));
    this.setState({ isMoving: false, failed: this.lamps.length ? this.lamps : undefined });
    if (this.lamps.length || !this.isMounted) return;
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }

  async askName(): Promise<void> {
    if (await mayChangeHome()) this.setState({ newName: '' });
  }

  /** If the server rejects the room, the dialog reopens with the name, unless the user has already opened it again. */
  async create(): Promise<void> {
    const name = this.state.newName?.trim();
    if (name === undefined || !BleUtil.isName(name, AppGlobals.GROUP_NAME_LENGTH)) return;
    this.setState({ newName: undefined });
    const { error } = await withProgress(createRoom(name, { sort: (this.state.rooms?.length ?? 0) + 1 }));
    if (!error) return;
    toastShort(error);
    this.setState({ newName: this.state.newName ?? name });
  }
}
