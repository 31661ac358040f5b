import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import { isControlled } from '../../../core/deviceKinds';
import type { RoomRef } from '../../../core/events';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { RouteName } from '../../../core/routes';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { onRoomPage } from '../../../home/replacing/replacementRules';
import { cachedGroups, emptyRoom, TileData } from '../tiles/TileData';
import { TileMenu } from '../tiles/TileMenu';
import { TilePage, type TilePageState } from '../tiles/TilePage';
import type { GroupTile, RoomContent, UnitTile } from '../tiles/types';
import { contentOf, NO_ROOM, placeOf, type Shown } from './place';

interface Params extends Shown {
  name: string;
  /** The page closes. */
  callback?: () => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RoomDevice: Params;
  }
}

interface State extends TilePageState {
  /** The lists have been read. */
  isRead: boolean;
}

/** Ids of all rooms; undefined in the virtual home, whose rooms always exist. Without a list, all lamps count as being in no room. */
function knownRooms(): ReadonlySet<number> | undefined {
  if (isDemo()) return undefined;
  if (isVisitor()) return new Set(AppGlobals.VISITER_ROOMS.map(({ roomId }) => roomId));
  const groups = cachedGroups() ?? [];
  return new Set(groups.filter(({ groupType }) => groupType !== AppGlobals.GROUP_TYPE_GROUP).map(({ groupId }) => groupId));
}

class RoomDeviceData extends TileData {
  constructor(private readonly page: { params: Shown }, onChange: (content: RoomContent) => void) {
    super(onChange);
  }

  protected get place() {
    return placeOf(this.page.params);
  }

  protected override get devices(): ReadonlySet<string> | undefined {
    const { meshUid } = this.page.params;
    return meshUid ? new Set(ServerUtil.getMeshDevicesByMeshUid(String(meshUid)).map(({ bdAddr }) => bdAddr)) : undefined;
  }

  protected arrange(units: UnitTile[], groups: GroupTile[]): RoomContent {
    return contentOf(this.page.params, units, groups, knownRooms());
  }
}

/** The devices of one room, or those in no room. */
export class RoomDevice extends TilePage<State, Params> {
  readonly tag = 'RoomDevice';
  state: State = { ...emptyRoom, isRead: false, isJoinMesh: AppGlobals.JOIN_MESH === 1 };
  readonly room = new RoomDeviceData(this, content => this.setState({ ...content, isRead: content !== emptyRoom }));
  readonly menu: TileMenu = new TileMenu(this, onRoomPage);
  private home = '';

  get showsTiles(): boolean {
    return this.isFocused;
  }

  get roomId(): number {
    return this.params.roomId;
  }

  get kind(): string | undefined {
    return this.params.apperanceType;
  }

  /** Devices in no room have no group of their own, so "Full control" acts on all lights, or all curtains, of the home. */
  get whole(): RoomRef {
    const { roomId, name, apperanceType } = this.params;
    if (roomId !== NO_ROOM) return { groupId: roomId, name };
    return { groupId: apperanceType === AppGlobals.LIGHT_TYPE ? 0 : AppGlobals.LIGHT_GROUP_NUM, name: MessageCatalog.t('room0') };
  }

  get hasFullControl(): boolean {
    const { tiles, sorted } = this.state;
    return isControlled(this.kind ?? '') && tiles.length > 0 && !sorted && (this.roomId !== NO_ROOM || !AppGlobals.IS_THEME_IMAGE_LOCAL);
  }

  protected override mounted(): void {
    this.home = AppGlobals.UUID;
    this.listenToDevices();
    // Another home has other rooms.
    this.on('create', () => (AppGlobals.UUID === this.home ? this.room.reload() : this.navigation.goBack()));
    this.on('home_group', () => {
      if (isGroupGone(this.roomId)) this.closeAsDeleted();
      else if (this.showsTiles) this.room.reload();
    });
    this.on('sort', () => this.showsTiles && this.room.reload());
  }

  open(route: RouteName, params: object): void {
    this.navigation.navigate(route, { ...params, callback: () => {} });
  }

  protected override focused(): void {
    this.room.reload();
  }

  /** The old order stays. */
  override onBack(): boolean {
    return this.sorting.cancel();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }
}
