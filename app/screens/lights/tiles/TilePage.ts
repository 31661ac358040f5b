import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import type { RoomRef } from '../../../core/events';
import { isJoined, refuse } from '../../../core/guards';
import type { RouteName } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { MeshState } from '../../../mesh/QxBleApi/meshState';
import { PingUtil } from '../../../mesh/road/PingUtil';
import { hasAngle } from '../../curtains/product';
import { sensorRoute } from '../../sensors/sensorRoute';
import { colourPage } from './opened';
import { Sorting } from './Sorting';
import { shownTile, wholeRoom } from './standing';
import type { TileData } from './TileData';
import type { TileMenu } from './TileMenu';
import type { LightTile, RoomContent } from './types';

export interface TilePageState extends RoomContent {
  isJoinMesh: boolean;
  dialog?: string;
  /** Tiles in the order under the person's fingers, while sorting. */
  sorted?: LightTile[];
}

/** A page of tiles: what their touches do, and what happens to their devices meanwhile. */
export abstract class TilePage<State extends TilePageState = TilePageState, Params extends object = object> extends Screen<State, Params> {
  /** What the pages that it opens know it by. */
  abstract readonly tag: RouteName;
  abstract readonly room: TileData;
  abstract readonly menu: TileMenu;
  readonly sorting = new Sorting(this);

  /** Its tiles are in front. Otherwise it is deaf to what only changes their picture. */
  abstract get showsTiles(): boolean;
  /** "light" or "curtain", where all that is shown is of that kind. */
  abstract get kind(): string | undefined;
  /** The person can put its tiles in order. */
  get canSort(): boolean {
    return true;
  }

  /** The group that "Full control" acts on. */
  abstract get whole(): RoomRef;
  /** Opens a page above this one, which is built anew when that closes. */
  abstract open(route: RouteName, params: object): void;

  protected listenToDevices(): void {
    // By Bluetooth; the other roads tell with `mesh_status`.
    this.endWith(QxBleApi.on('onMeshStatus', status => status === MeshState.JOINED && this.show({ isJoinMesh: true })));
    this.on('mesh_status', status => {
      this.show({ isJoinMesh: status === 1 });
      if (status === 0) this.room.reload();
    });
    this.on('devices_change', change => {
      if (!this.showsTiles || this.state.sorted || (AppGlobals.JOIN_MESH === 1 && PingUtil.awaitsDevices())) return;
      // How the lamps stand, each tile reads by itself.
      if (change === 1) this.room.reload();
    });
    this.on('room_devices', units => {
      if (isDemo() && !this.state.sorted && this.showsTiles) this.room.takeDemoUnits(units);
    });
    this.on('groups_info', groups => isDemo() && this.room.takeDemoGroups(groups));
    this.on('delete_device', address => this.removeDevice(address));
    this.on('home_group', () => {
      const { target } = this.menu;
      if (target?.isGroup && isGroupGone(target.controlId)) this.menu.leave(target.controlId);
    });
    this.on('home_device_unit', change => this.showsTiles && change.action !== 'delete' && this.room.updateDeviceUnit(change));
    this.on('home_device_unit_group', change => this.showsTiles && this.room.updateDeviceUnit(change));
  }

  private removeDevice(address: string): void {
    this.sorting.leave(address);
    this.menu.leave(address);
    this.room.removeDevice(address);
  }

  /** What every page of tiles has in its state. */
  private show(change: Partial<TilePageState>): void {
    this.setState(change as Partial<State>);
  }

  closeDialog(): void {
    this.show({ dialog: undefined });
  }

  /** An order or a question belongs to the devices of the home before. */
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
    // Also of a group, when one of its curtains does not move with the others.
    if (!tile.isLine) refuse('toast21');
    else if (hasAngle(tile)) this.open('CurtainControl', { item: shownTile(tile), tag: this.tag });
  }

  openSensor(tile: LightTile): void {
    if (tile.isGroup || !this.canConfigure()) return;
    const { controlId: btAddr, index: unitIndex, name, isLine, version } = tile;
    this.open(sensorRoute(tile), { btAddr, unitIndex, name, isLine, version, tag: this.tag });
  }

  canConfigure(): boolean {
    return isJoined() && (!PingUtil.awaitsDevices() || refuse('ping_toast1'));
  }
}
