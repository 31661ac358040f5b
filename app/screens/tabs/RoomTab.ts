import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isMember } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import type { RoomRef } from '../../core/events';
import { refuse, requireMesh } from '../../core/guards';
import { HomeChange } from '../../core/HomeChange';
import { readHome } from '../../core/homeDocuments';
import { mainFrame, MainTab } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { RouteName } from '../../core/routes';
import { Adding } from '../../home/adding/Adding';
import type { AddingKind } from '../../home/adding/kinds';
import { ServerUtil } from '../../home/data/ServerUtil';
import { HttpUtil } from '../../home/HttpUtil';
import { baseRoom, roomKinds, type RoomKind } from '../../home/lists/roomLists';
import { MeshUtil } from '../../home/MeshUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { onBackKey } from '../../platform/backKey';
import { emptyRoom } from '../lights/tiles/TileData';
import { TilePage, type TilePageState } from '../lights/tiles/TilePage';
import type { RoomContent, RoomRow } from '../lights/tiles/types';
import type { RoomData } from './RoomData';

export interface RoomTabState extends TilePageState {
  /** No mesh is chosen. */
  isNoNetwork: boolean;
  /** The content of the room is known, even if it is empty. */
  isRead: boolean;
  roomId: number;
  roomName: string;
  rooms: RoomRef[];
  tabIndex: 0 | 1;
  refreshing: boolean;
  /** Renders all texts again after a change of language. */
  locale: string;
}

const anotherHome: readonly number[] = [HomeChange.SWITCHED, HomeChange.ADDED, HomeChange.GONE, HomeChange.DEMO];
const REFRESH_MS_PER_TILE = 100;

/**
 * The tabs of the main page that show the devices of one room: lights, curtains, sensors. They stay mounted behind the others,
 * and then ignore events that only change their look.
 */
export abstract class RoomTab extends TilePage<RoomTabState> {
  abstract override readonly kind: RoomKind;
  abstract override readonly room: RoomData;
  abstract readonly addingKind: AddingKind;

  state: RoomTabState = {
    isJoinMesh: AppGlobals.JOIN_MESH === 1, isNoNetwork: false, isRead: false, roomId: -1, roomName: MessageCatalog.t('room0'), rooms: [],
    tabIndex: 0, refreshing: false, locale: MessageCatalog.locale, ...emptyRoom,
  };

  /** Selected in the tab bar, even if another page covers the main page. */
  private isChosen = false;
  /** The tab has opened a screen that changes its content. */
  private isAway = false;
  /** The home's lists were reloaded while the tab was behind others. */
  private hasMissedSync = false;
  readonly adding = new Adding(this);

  /** Not hidden by another tab, or by a screen that changes its content. Behind the page of a room, it still reports what happens. */
  get isInFront(): boolean {
    return this.isChosen && (this.isFocused || !this.isAway);
  }

  get showsTiles(): boolean {
    return this.isInFront;
  }

  /** Its `MainTab`. */
  get tabNumber(): number {
    return MainTab.LIGHTS + roomKinds.indexOf(this.kind);
  }

  get whole(): RoomRef {
    return { groupId: this.room.currentRoomId, name: this.room.currentRoomName };
  }

  protected override mounted(): void {
    this.isChosen = !mainFrame.tab || mainFrame.tab === this.tabNumber;
    this.listenToHome();
    this.listenToDevices();
    this.adding.listen();
    this.on('add_device_room', ({ apperanceType }) => {
      if (apperanceType !== this.kind) return;
      this.adding.open(this.addingKind);
      this.choosePage(0);
    });
    this.addCleanup(onBackKey(() => this.isChosen && this.isFocused && this.sorting.cancel()));
    this.load();
  }

  private listenToHome(): void {
    // One event may stand for changes of several rooms and groups.
    this.on('home_group', () => this.room.loadRooms());
    this.on('create', step => {
      if (step === HomeChange.SWITCHED) this.room.clear();
      if (anotherHome.includes(step)) {
        this.leaveUnfinished();
        this.load();
      } else if (step === HomeChange.GROUPS && (this.kind !== 'light' || !PingUtil.awaitsDevices())) {
        this.room.loadRooms();
      }
    });
    this.on('sync_server_data', () => {
      if (this.isInFront) this.room.loadRooms();
      else this.hasMissedSync = true;
    });
    this.on('sort', () => this.room.loadRooms());
    this.on('setLanguage', () => {
      // Without a home, no list of rooms arrives that would update the name.
      if (this.state.isNoNetwork) this.room.currentRoomName = MessageCatalog.t('room0');
      this.setState({ locale: MessageCatalog.locale, roomName: this.room.currentRoomName });
      this.room.loadRooms();
    });
    this.on('home_list', () => void ServerUtil.getHomes());
    this.on('using_home_delete', () => {
      this.leaveUnfinished();
      this.load();
    });
    this.on('custom_tab_bar', tab => {
      this.isChosen = Number(tab) === this.tabNumber;
      if (this.isChosen) this.returned();
    });
  }

  /** Shows the room that was chosen on another tab. */
  protected follow(room: RoomRef): void {
    this.sorting.stop();
    this.room.choose(room);
    this.room.reload();
  }

  get addingRoom(): RoomRef {
    const { currentRoomId: groupId, currentRoomName: name } = this.room;
    return { groupId: groupId === -1 ? baseRoom(this.kind) : groupId, name };
  }

  added(): void {
    this.room.loadRooms();
  }

  protected load(): void {
    const isNoNetwork = !isDemo() && isUnset(ConfigStore.getValue('using'));
    this.setState({ isNoNetwork, isJoinMesh: !isNoNetwork && AppGlobals.JOIN_MESH === 1 });
    if (!isNoNetwork) return this.room.loadRooms();
    // The room's name belongs to the previous home.
    this.room.choose({ groupId: -1, name: MessageCatalog.t('room0') });
    this.room.clear();
  }

  showRoom(content: RoomContent): void {
    const { currentRoomId: roomId, currentRoomName: roomName, rooms } = this.room;
    // `sorted` stays as it is, so that the user can go on sorting.
    this.setState({ ...content, isRead: content !== emptyRoom, roomId, roomName, rooms });
  }

  openRooms(): void {
    if (this.state.isNoNetwork) return void refuse('toast4');
    this.room.loadRooms();
    this.setState({ dialog: 'rooms' });
  }

  chooseRoom(room: RoomRef): void {
    this.sorting.stop();
    this.closeDialog();
    this.room.choose(room);
    this.setState({ roomId: room.groupId, roomName: room.name });
    this.roomChosen(room);
  }

  /** Called when the user has chosen a room on this tab. */
  protected abstract roomChosen(room: RoomRef): void;

  async openRoomManagement(): Promise<void> {
    this.closeDialog();
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    // The rooms of sensors can be looked at offline, too.
    if (this.kind === 'sensor' || (await HttpUtil.hasNetwork())) this.open('RoomManagement', { type: roomKinds.indexOf(this.kind), router: 0 });
  }

  choosePage(tabIndex: 0 | 1): void {
    this.setState({ tabIndex });
    this.room.reload();
  }

  /** Asks the room's devices; their states come back as ordinary reports. */
  refresh(): void {
    this.setState({ refreshing: true });
    QxBleApi.pingGroup(this.whole.groupId);
    this.after('refresh', REFRESH_MS_PER_TILE * Math.max(this.state.tiles.length, this.state.rows.length, 1), () => this.setState({ refreshing: false }));
  }

  openRoom(row: RoomRow): void {
    if (!this.canConfigure()) return;
    const { roomId, name, apperanceType } = row;
    this.navigation.navigate('RoomDevice', { roomId, name, apperanceType, meshUid: 0, callback: () => this.returned() });
  }

  /** Opens a screen above the tab. Until it closes, the tab ignores events that only change its look. */
  open(route: RouteName, params: object): void {
    this.isAway = true;
    this.navigation.navigate(route, { ...params, callback: () => this.returned() });
  }

  /** Opened from the adding menu, which then opens again. */
  openHelp(): void {
    this.isAway = true;
    this.navigation.navigate('Help', {
      callback: () => {
        this.returned();
        this.adding.open();
      },
    });
  }

  protected override focused(): void {
    if (this.isAway) this.returned();
  }

  /** Reloads the room, however the user has returned. */
  private returned(): void {
    this.isAway = false;
    // The server may have refused the lists when the home was opened.
    const hasLoadFailed = isMember() && !readHome('homeGroup');
    if (this.hasMissedSync || hasLoadFailed) this.room.loadRooms();
    else this.room.reload();
    this.hasMissedSync = false;
  }
}
