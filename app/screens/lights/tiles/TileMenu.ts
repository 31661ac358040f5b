import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { hideSwitchLoad, removeDevice, removeGroup } from '../../../home/configuration/deviceRemoval';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import type { ReplacementRules } from '../../../home/replacing/replacementRules';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { isOnCloud } from '../../../mesh/transport/transport';
import { mayChangeHome } from '../../mayChangeHome';
import { Page2Demo } from '../demoHome';
import { Migration } from '../migration/Migration';
import type { TilePage } from './TilePage';
import { settingOf } from './tilePages';
import type { LightTile } from './types';

/** The menu of a long-pressed tile and what it can do to it. */
export class TileMenu {
  private pressed?: LightTile;
  readonly migration: Migration;

  constructor(private readonly page: TilePage, way: ReplacementRules) {
    this.migration = new Migration(page, way);
  }

  /** The tile in its present state, as a lamp may come online or be renamed while the menu is open. */
  get target(): LightTile | undefined {
    const { page, pressed } = this;
    return page.state.tiles.find(({ uid }) => uid === pressed?.uid) ?? pressed;
  }

  async open(tile: LightTile): Promise<void> {
    if (!isDemo()) {
      if (!requireMesh() || !MeshUtil.authorityAdminOrUser() || !this.page.canConfigure()) return;
      if (!(await HttpUtil.hasNetwork())) return;
    }
    this.pressed = tile;
    this.page.setState({ dialog: 'tileMenu' });
  }

  /** Closes the menu if another user has deleted the device or the group: a new group may get the same number and be deleted instead. */
  closeIfDeleted(controlId: string | number): void {
    const { dialog = '' } = this.page.state;
    if (this.target?.controlId === controlId && ['tileMenu', 'delete'].includes(dialog)) this.page.closeDialog();
  }

  edit(): void {
    const tile = this.target;
    if (!tile || tile.apperanceType === AppGlobals.SWITCH_TYPE) return;
    this.page.closeDialog();
    if (!tile.isLine) return void refuse('group_has_offline_devices');
    this.page.open('DeviceSetting', settingOf(tile, this.page.tag));
  }

  /** An offline lamp can't be edited, only replaced. */
  get canEdit(): boolean {
    return !!this.target && (this.target.isGroup || this.target.isLine === 1);
  }

  get canMigrate(): boolean {
    return !isDemo() && !this.canEdit && this.target?.apperanceType !== AppGlobals.SWITCH_TYPE;
  }

  migrate(): void {
    const tile = this.target;
    this.page.closeDialog();
    if (tile && !tile.isGroup) this.migration.ask({ ...tile, btAddr: tile.controlId });
  }

  deleteMany(): void {
    this.page.closeDialog();
    if (isOnCloud()) refuse('remote_control_tips3');
    else this.page.open('DeleteDevices', { type: this.page.kind });
  }

  askToDelete(): void {
    const tile = this.target;
    this.page.closeDialog();
    if (!tile) return;
    if (!isDemo()) {
      if (tile.isGroup && !tile.isLine) return void refuse('group_has_offline_devices');
      if (!tile.isGroup && isOnCloud()) return void refuse('remote_control_tips3');
    }
    this.page.setState({ dialog: 'delete' });
  }

  /** The names of all that is deleted with the tile: a device goes with all its units. */
  get deletedNames(): string | undefined {
    const { target: tile } = this;
    if (!tile || tile.isGroup || isDemo() || DeviceFunctionByPidCidUtil.isSwitchWithLoad(tile.pid, tile.cid)) return tile?.name;
    const records = (cachedCloudUnits()?.ofDevice.get(tile.controlId) ?? []).filter(({ visible }) => visible);
    return [...new Set([tile, ...records].map(({ name }) => name))].join(', ');
  }

  async confirmDelete(): Promise<void> {
    const tile = this.target;
    this.page.closeDialog();
    if (!tile) return;
    if (isDemo()) {
      Page2Demo.deleteDevice(tile.isGroup, tile.controlId, tile.isGroup || tile.members ? undefined : tile.index);
      return this.page.room.reload();
    }
    // Without the mesh every lamp seems offline, and only its records would be deleted.
    if (!requireMesh() || !(await mayChangeHome())) return;
    if (tile.isGroup) return removeGroup(tile.controlId);
    if (DeviceFunctionByPidCidUtil.isSwitchWithLoad(tile.pid, tile.cid)) {
      const error = await hideSwitchLoad(tile.controlId, tile.index);
      return error ? toastShort(error) : this.page.room.reload();
    }
    removeDevice(tile.controlId, tile.isLine === 1);
  }
}
