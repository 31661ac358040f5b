import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isMember } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import type { RoomRef } from '../../core/events';
import { isJoined, refuse } from '../../core/guards';
import { HomeChange } from '../../core/HomeChange';
import { readHome } from '../../core/homeDocuments';
import { mainFrame } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { RouteName } from '../../core/routes';
import { Adding } from '../../home/adding/Adding';
import type { AddingKind } from '../../home/adding/kinds';
import { ServerUtil } from '../../home/data/ServerUtil';
import { HttpUtil } from '../../home/HttpUtil';
import { baseRoom, roomKinds, type RoomKind } from '../../home/lists/roomLists';
import { MeshUtil } from '../../home/MeshUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/road/PingUtil';
import { onBackKey } from '../../platform/backKey';
import { emptyRoom } from '../lights/tiles/TileData';
import { TilePage, type TilePageState } from '../lights/tiles/TilePage';
import type { RoomContent, RoomRow } from '../lights/tiles/types';
import type { RoomData } from './RoomData';

export interface RoomTabState extends TilePageState {
  /** No mesh is chosen. */
  isNoNetwork: boolean;
  /** What stands in the room is known, be it nothing. */
  isRead: boolean;
  roomId: number;
  roomName: string;
  rooms: RoomRef[];
  tabIndex: 0 | 1;
  refreshing: boolean;
  /** Draws all texts again after a change of language. */
  locale: string;
}

const anotherHome: readonly number[] = [HomeChange.SWITCHED, HomeChange.ADDED, HomeChange.GONE, HomeChange.DEMO];
const REFRESH_MS_PER_TILE = 100;

/** The tabs of the main page that show the devices of one room: lights, curtains, sensors. They stay mounted behind the others, deaf to what only changes their picture. */
export abstract class RoomTab extends TilePage<RoomTabState> {
  abstract override readonly kind: RoomKind;
  abstract override readonly room: RoomData;
  abstract readonly addingKind: AddingKind;

  state: RoomTabState = {
    isJoinMesh: AppGlobals.JOIN_MESH === 1, isNoNetwork: false, isRead: false, roomId: -1, roomName: MessageCatalog.t('room0'), rooms: [],
    tabIndex: 0, refreshing: false, locale: MessageCatalog.locale, ...emptyRoom,
  };

  /** On the tab bar, whatever covers the main page. */
  private isChosen = false;
  /** It opened a screen that changes what it shows. */
  private isAway = false;
  /** The home's lists were read anew while the tab was behind. */
  private hasMissedSync = false;
  readonly adding = new Adding(this);

  /** Neither another tab nor a screen that changes what it shows hides it. Behind the page of a room it goes on telling what happens in the home. */
  get isInFront(): boolean {
    return this.isChosen && (this.isFocused || !this.isAway);
  }

  get showsTiles(): boolean {
    return this.isInFront;
  }

  /** Its place among the tabs. */
  get tabNumber(): number {
    return roomKinds.indexOf(this.kind) + 2;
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
    this.endWith(onBackKey(() => this.isChosen && this.isFocused && this.sorting.cancel()));
    this.load();
  }

  private listenToHome(): void {
    this.on('home_group', change => {
      if ((change.groupId ?? 0) < AppGlobals.GROUP_START_ID) this.room.loadRooms();
      else if (!this.showsTiles) this.room.updateGroup(change);
      else this.room.reload();
    });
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
      // Without a home no list of rooms comes that would name it anew.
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

  /** Another tab has shown another room: this one follows. */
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
    // The name of a room belongs to the home that is gone.
    this.room.choose({ groupId: -1, name: MessageCatalog.t('room0') });
    this.room.clear();
  }

  showRoom(content: RoomContent): void {
    const { currentRoomId: roomId, currentRoomName: roomName, rooms } = this.room;
    // A finger that sorts keeps its own list.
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

  /** The person has chosen it here. */
  protected abstract roomChosen(room: RoomRef): void;

  async openRoomManagement(): Promise<void> {
    this.closeDialog();
    if (!isJoined() || !MeshUtil.authorityAdminOrUser()) return;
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

  /** Opens a screen over the tab, which is deaf until it closes. */
  open(route: RouteName, params: object): void {
    this.isAway = true;
    this.navigation.navigate(route, { ...params, callback: () => this.returned() });
  }

  /** From the adding menu, and back to it. */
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

  /** However the person came back, the room is built anew. */
  private returned(): void {
    this.isAway = false;
    // The server may have refused them when the home was opened.
    const isUnread = isMember() && !readHome('homeGroup');
    if (this.hasMissedSync || isUnread) this.room.loadRooms();
    else this.room.reload();
    this.hasMissedSync = false;
  }
}
