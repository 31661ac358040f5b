import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { RoomRef } from '../../../core/events';
import { refuse, requireMesh } from '../../../core/guards';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { hasAngle } from '../../curtains/product';
import { sensorRoute } from '../../sensors/sensorRoute';
import { Sorting } from './Sorting';
import type { TileData } from './TileData';
import type { TileMenu } from './TileMenu';
import { colourPage } from './tilePages';
import { shownTile, wholeRoom } from './tileState';
import type { LightTile, RoomContent } from './types';

export interface TilePageState extends RoomContent {
  isJoinMesh: boolean;
  dialog?: string;
  /** The tiles in their new order, while they are being sorted. */
  sorted?: LightTile[];
}

/** A page of tiles: its actions, and how it follows changes to its devices. */
export abstract class TilePage<State extends TilePageState = TilePageState, Params extends object = object> extends Screen<State, Params> {
  /** Tells the pages that this one opens where they were opened from. */
  abstract readonly tag: RouteName;
  abstract readonly room: TileData;
  abstract readonly menu: TileMenu;
  readonly sorting = new Sorting(this);

  /** The tiles are in front. Otherwise events that only change their look are ignored. */
  abstract get showsTiles(): boolean;
  /** "light" or "curtain", if only devices of that kind are shown. */
  abstract get kind(): string | undefined;
  /** The user can put its tiles in order. */
  get canSort(): boolean {
    return true;
  }

  /** The group that "Full control" acts on. */
  abstract get whole(): RoomRef;
  /** Opens a page above this one; when it closes, this page reloads. */
  abstract open(route: RouteName, params: object): void;

  protected listenToDevices(): void {
    // Reported over Bluetooth; the other transports emit `mesh_status`.
    this.addCleanup(QxBleApi.on('onMeshStatus', status => status === MeshState.JOINED && this.show({ isJoinMesh: true })));
    this.on('mesh_status', status => {
      this.show({ isJoinMesh: status === 1 });
      if (status === 0) this.room.reload();
    });
    this.on('devices_change', change => {
      if (!this.showsTiles || this.state.sorted || (AppGlobals.JOIN_MESH === 1 && PingUtil.awaitsDevices())) return;
      // Each tile reads the state of its lamps itself.
      if (change === 1) this.room.reload();
    });
    this.on('room_devices', units => {
      if (isDemo() && !this.state.sorted && this.showsTiles) this.room.takeDemoUnits(units);
    });
    this.on('groups_info', groups => isDemo() && this.room.takeDemoGroups(groups));
    this.on('delete_device', address => this.removeDevice(address));
    this.on('home_group', () => {
      const { target } = this.menu;
      if (target?.isGroup && isGroupGone(target.controlId)) this.menu.closeIfDeleted(target.controlId);
    });
    this.on('home_device_unit', change => this.showsTiles && change.action !== 'delete' && this.room.updateDeviceUnit(change));
    this.on('home_device_unit_group', change => this.showsTiles && this.room.updateDeviceUnit(change));
  }

  private removeDevice(address: string): void {
    this.sorting.removeDeleted(address);
    this.menu.closeIfDeleted(address);
    this.room.removeDevice(address);
  }

  /** Sets the state that all pages of tiles have. */
  private show(change: Partial<TilePageState>): void {
    this.setState(change as Partial<State>);
  }

  closeDialog(): void {
    this.show({ dialog: undefined });
  }

  /** Sorting and dialogs refer to the devices of the previous home. */
  protected leaveUnfinished(): void {
    this.sorting.stop();
    this.closeDialog();
  }

  toggleAll(): void {
    MeshUtil.onOffGroup(this.whole.groupId, !wholeRoom(this.state.units).allOnOff);
  }

  levelAll(level: number, type: Gesture): void {
    if (BleUtil.isSend(type)) MeshUtil.levelGroup(this.whole.groupId, level, type);
  }

  openMenu(tile: LightTile): void {
    void this.menu.open(tile);
  }

  openColour(tile: LightTile): void {
    const page = colourPage(tile, this.tag);
    if (page) this.open(page.route, page.params);
  }

  openColourOfAll(): void {
    const { groupId: controlId, name } = this.whole;
    this.open('ColorControl', { controlId, isGroup: true, name, router: 0, isHsl: wholeRoom(this.state.units).allHsl });
  }

  openSwitch(tile: LightTile): void {
    if (tile.isGroup || !this.canConfigure()) return;
    const { controlId: btAddr, name, appId, isLine, version, pid, cid, layout } = tile;
    this.open('SwitchSetting', { btAddr, name, appId, isLine, version, pid, cid, layout });
  }

  openCurtain(tile: LightTile): void {
    // Also refuses a group if one of its curtains is offline and wouldn't move with the others.
    if (!tile.isLine) refuse('toast21');
    else if (hasAngle(tile)) this.open('CurtainControl', { item: shownTile(tile), tag: this.tag });
  }

  openSensor(tile: LightTile): void {
    if (tile.isGroup || !this.canConfigure()) return;
    const { controlId: btAddr, index: unitIndex, name, isLine, version } = tile;
    this.open(sensorRoute(tile), { btAddr, unitIndex, name, isLine, version, tag: this.tag });
  }

  canConfigure(): boolean {
    return requireMesh() && (!PingUtil.awaitsDevices() || refuse('ping_toast1'));
  }
}
