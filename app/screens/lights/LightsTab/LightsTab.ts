import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { events, type RoomRef } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { isJoined, refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { Adding } from '../../../home/adding/Adding';
import { addingKinds } from '../../../home/adding/kinds';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { onLightsTab } from '../../../home/replacing/ways';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { onBackKey } from '../../../platform/backKey';
import { emptyRoom, isPinging } from '../tiles/TileData';
import { TileMenu } from '../tiles/TileMenu';
import { TilePage, type TilePageState } from '../tiles/TilePage';
import type { RoomContent, RoomRow } from '../tiles/types';
import { FaultAlerts } from './FaultAlerts';
import { RoomData } from './RoomData';

export type Dialog = 'rooms' | 'tileMenu' | 'delete' | 'help' | 'loadFault';

export interface LightsTabState extends TilePageState {
  /** No mesh is chosen. */
  isNoNetwork: boolean;
  roomId: number;
  roomName: string;
  rooms: RoomRef[];
  tabIndex: 0 | 1;
  dialog?: Dialog;
  refreshing: boolean;
  /** Draws all texts again after a change of language. */
  locale: string;
}

const anotherHome: readonly number[] = [HomeChange.SWITCHED, HomeChange.ADDED, HomeChange.GONE, HomeChange.DEMO];
const LIGHTS_TAB = 2;
const REFRESH_MS_PER_TILE = 100;

/** The lights tab. It stays mounted behind the other tabs, deaf to what only changes its picture. */
export class LightsTab extends TilePage<LightsTabState> {
  readonly tag = 'Page2';
  readonly kind = AppGlobals.LIGHT_TYPE;
  state: LightsTabState = {
    isJoinMesh: AppGlobals.JOIN_MESH === 1, isNoNetwork: false, roomId: -1, roomName: MessageCatalog.t('room0'), rooms: [],
    tabIndex: 0, refreshing: false, locale: MessageCatalog.locale, ...emptyRoom,
  };

  /** The tab is in front and no screen that it opened covers it. */
  tabActive = true;
  /** It opened a screen that changes what it shows. */
  private isAway = false;
  /** The home's lists were read anew while the tab was behind. */
  private hasMissedSync = false;
  readonly room = new RoomData(content => this.showRoom(content));
  readonly menu: TileMenu = new TileMenu(this, onLightsTab);
  readonly adding = new Adding(this);
  readonly faultAlerts = new FaultAlerts(this);
  /** A chosen room tells how many tiles it has. */
  private announceTileCount = false;

  get isActive(): boolean {
    return this.tabActive && this.state.tabIndex === 0;
  }

  get roomId(): number {
    return this.room.currentRoomId;
  }

  get whole(): RoomRef {
    return { groupId: this.room.currentRoomId, name: this.room.currentRoomName };
  }

  protected override mounted(): void {
    this.listenToHome();
    this.listenToDevices();
    this.listenToAdding();
    this.faultAlerts.listen();
    this.endWith(onBackKey(() => this.tabActive && this.isFocused && this.sorting.cancel()));
    this.load();
  }

  private listenToHome(): void {
    this.on('home_group', change => {
      if ((change.groupId ?? 0) < AppGlobals.GROUP_START_ID) this.room.loadRooms();
      else if (!this.isActive) this.room.updateGroup(change);
      else if (this.room.showsGroup(change.groupId)) this.room.reload();
    });
    this.on('create', step => {
      if (step === HomeChange.SWITCHED) this.room.clear();
      if (anotherHome.includes(step)) {
        this.leaveUnfinished();
        this.load();
      } else if (step === HomeChange.GROUPS && !isPinging()) {
        this.room.loadRooms();
      }
    });
    this.on('sync_server_data', () => {
      if (this.tabActive) this.room.loadRooms();
      else this.hasMissedSync = true;
    });
    this.on('light_rooms', ({ data }) => this.room.takeRooms(data));
    this.on('sort', () => this.room.loadRooms());
    this.on('setLanguage', () => {
      this.setState({ locale: MessageCatalog.locale });
      this.room.loadRooms();
    });
    this.on('home_list', () => void ServerUtil.getHomes());
    this.on('using_home_delete', () => {
      this.leaveUnfinished();
      this.room.clear();
      this.setState({ isJoinMesh: false, rooms: [] });
    });
    this.on('custom_tab_bar', tab => {
      if (Number(tab) === LIGHTS_TAB) this.returned();
      else this.tabActive = false;
    });
    this.on('change_curtain_room', ({ groupId, name }) => {
      this.sorting.stop();
      this.room.choose({ groupId: groupId - AppGlobals.LIGHT_GROUP_NUM, name });
      this.room.reload();
    });
  }

  private listenToAdding(): void {
    this.adding.listen();
    this.on('add_device_room', ({ apperanceType }) => {
      if (apperanceType !== AppGlobals.LIGHT_TYPE) return;
      this.choosePage(0);
      this.adding.open(addingKinds.lightOrSwitch);
    });
    this.on('add_air_hvac', () => this.adding.open(addingKinds.airPanel));
  }

  get addingRoom(): RoomRef {
    const { currentRoomId: groupId, currentRoomName: name } = this.room;
    return { groupId: Math.max(groupId, 0), name };
  }

  added(): void {
    this.room.loadRooms();
  }

  private load(): void {
    const isNoNetwork = !isDemo() && isUnset(ConfigStore.getValue('using'));
    this.setState({ isNoNetwork, isJoinMesh: !isNoNetwork && AppGlobals.JOIN_MESH === 1 });
    if (isNoNetwork) this.room.clear();
    else this.room.loadRooms();
  }

  private showRoom(content: RoomContent): void {
    const { currentRoomId: roomId, currentRoomName: roomName, rooms } = this.room;
    // A finger that sorts keeps its own list.
    this.setState({ ...content, roomId, roomName, rooms });
    if (!this.announceTileCount || this.room.isAllDevices) return;
    this.announceTileCount = false;
    toastShort(String(content.tiles.length));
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
    if (this.state.tabIndex === 0) {
      this.announceTileCount = true;
      this.room.reload();
    } else {
      events.emit('change_room', room.groupId);
    }
    events.emit('change_light_room', room);
  }

  async openRoomManagement(): Promise<void> {
    this.closeDialog();
    if (!isJoined() || !MeshUtil.authorityAdminOrUser()) return;
    if (await HttpUtil.hasNetwork()) this.open('RoomManagement', { type: 0, router: 0 });
  }

  choosePage(tabIndex: 0 | 1): void {
    this.setState({ tabIndex });
    if (tabIndex === 1) return events.emit('change_room', this.room.currentRoomId);
    this.announceTileCount = true;
    this.room.reload();
  }

  /** Asks the room's lamps; their states come back as ordinary reports. */
  refresh(): void {
    this.setState({ refreshing: true });
    QxBleApi.pingGroup(this.room.currentRoomId);
    this.after('refresh', REFRESH_MS_PER_TILE * Math.max(this.state.tiles.length, this.state.rows.length, 1), () => this.setState({ refreshing: false }));
  }

  /** What happens in the home meanwhile, this tab goes on telling. */
  openRoom(row: RoomRow): void {
    if (!this.canConfigure()) return;
    const { roomId, name, apperanceType } = row;
    this.navigation.navigate('RoomDevice', { roomId, name, apperanceType, meshUid: 0, callback: () => this.returned() });
  }

  /** Finds out which lamp is which; for the people who install them. */
  findLights(): void {
    if (isUnset(ConfigStore.getValue('using'))) return void refuse('toast4');
    if (MeshUtil.authorityAdminOrUser()) this.open('SearchLightInfo', { roomId: this.room.currentRoomId });
  }

  /** Opens a screen over the tab, which is deaf until it closes. */
  open(route: RouteName, params: object): void {
    this.isAway = true;
    this.navigation.navigate(route, { ...params, callback: () => this.returned() });
  }

  protected override blurred(): void {
    if (this.isAway) this.tabActive = false;
  }

  protected override focused(): void {
    if (this.isAway) this.returned();
  }

  /** In front again, however the person came back: the room is built anew. */
  private returned(): void {
    this.tabActive = true;
    this.isAway = false;
    if (this.hasMissedSync) this.room.loadRooms();
    else this.room.reload();
    this.hasMissedSync = false;
  }
}
