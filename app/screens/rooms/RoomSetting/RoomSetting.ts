import { isDemo, sameMeshCheck } from '../../../core/conditions';
import { choiceKindOf } from '../../../core/deviceKinds';
import { events } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { requireMesh } from '../../../core/guards';
import { announceWork, LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { GroupType } from '../../../core/types/cloud';
import type { ListedUnit, UnitView } from '../../../core/types/mesh';
import { moveIntoRoom, placeGroups } from '../../../home/configuration/moveIntoRoom';
import { publishUnits } from '../../../home/lists/deviceLists';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { groupTypes, readRooms, roomKinds, type RoomKind } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { withoutMembers, groupChoices, ungroupedChoices, type Choice } from '../../choice/rooms';
import { TargetChoice } from '../../choice/TargetChoice';
import { followUnits, isAirUnit, keyOf, readPlaces, unreachedUnits, type Target } from '../../choice/targets';
import { sectionsOf } from './sections';

interface RoomSettingParams {
  roomId: number;
  roomName: string;
  groupType: GroupType;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RoomSetting: RoomSettingParams;
  }
}

/** Time limit of the loading overlay for each device. */
const DEVICE_MS = 10_000;

/** Brings devices and user groups of one kind from other rooms into this one. Those that are here stay. */
export class RoomSetting extends TargetChoice<RoomSettingParams> {
  protected override readonly ticksFullRooms = true;
  /** Devices that have not confirmed that they are in the room. */
  readonly failed = observable<readonly UnitView[]>([]);
  /** Rows of the room itself, which can't be unticked. */
  fixed: ReadonlySet<string> = new Set();
  private members: readonly UnitView[] = [];
  /** User groups with members that the mesh can't reach. */
  private incomplete: ReadonlySet<number> = new Set();
  private isCovered = false;

  get kind(): RoomKind {
    return roomKinds.find(kind => groupTypes[kind] === this.params.groupType) ?? 'light';
  }

  protected override mounted(): void {
    followUnits(this, isDemo() ? 'room_devices' : 'devices', listed => {
      this.members = listed.filter(this.isListed);
      void this.show();
    });
    // Devices moved into a deleted room would appear in the next room with its number.
    this.on('home_group', () => (isGroupGone(this.params.roomId) ? this.closeAsDeleted() : void this.show()));
    // In the other home, this number belongs to another room.
    const isSameMesh = sameMeshCheck();
    this.on('create', () => void (isSameMesh() || this.navigation.goBack()));
    this.on('mesh_status', status => {
      if (status === 0) this.setState({ rooms: [] });
    });
  }

  private readonly isListed = (unit: ListedUnit): unit is UnitView => {
    const isPanelToo = this.kind === 'sensor' && DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(unit.pid, unit.cid);
    return !isAirUnit(unit) && choiceKindOf(unit.apperanceType) === this.kind && !isPanelToo;
  };

  protected override async show(): Promise<void> {
    const { kind, members, params: { roomId } } = this;
    const [rooms, places] = [await readRooms(kind), await readPlaces()];
    // A newer list may have arrived meanwhile.
    if (!rooms || !places || members !== this.members) return;
    this.incomplete = new Set(unreachedUnits().flatMap(({ group }) => group));
    const groups = groupChoices(members, places.groups).map(group => ({
      ...withoutMembers(group), isOffline: this.incomplete.has(Number(group.target.controlId)),
      // If a lamp didn't answer when the others were moved, its group can be ticked again to move it too.
      group: (group.members!.find(member => !member.group.includes(roomId)) ?? group).group,
    }));
    const sections = sectionsOf(rooms, kind, roomId, [...groups, ...ungroupedChoices(members, places.groups)]);
    this.fixed = new Set(sections.filter(({ key }) => key === `room ${roomId}`).flatMap(room => this.keysUnder(room)));
    this.setState({ ticked: new Set([...this.state.ticked].filter(key => !this.fixed.has(key))) });
    this.setRooms(sections);
  }

  protected override fault(target: Target): MessageKey | undefined {
    return target.isGroup && this.incomplete.has(target.controlId) ? 'group_has_offline_devices' : undefined;
  }

  override async confirm(): Promise<void> {
    const { kind, params: { roomId, roomName } } = this;
    if (this.state.isBusy || !requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    if (isGroupGone(roomId)) return this.closeAsDeleted();
    const chosen = (this.state.rooms ?? []).flatMap(({ items }) => items as Choice[]).filter(this.isTicked);
    const groupIds = new Set(chosen.flatMap(({ target }) => (target.isGroup ? target.controlId : [])));
    const units = this.members.filter(unit => this.isTicked({ key: keyOf(unit) }) || unit.group.some(id => groupIds.has(id)));

    const isSameMesh = sameMeshCheck();
    this.setState({ isBusy: true });
    this.showOverlay(units.length);
    const failed = await moveIntoRoom({ room: { roomId, name: roomName }, kind, units, goesOn: () => this.isMounted });
    this.setState({ isBusy: false });
    if (!isSameMesh()) return;
    const moved = [...groupIds].filter(id => !failed.some(({ group }) => group.includes(id)));
    const refusal = await placeGroups(moved, roomId);
    this.hideOverlay();
    this.failed.set(failed);
    if (!this.isMounted || failed.length) return;
    toastShort(refusal ?? MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }

  private showOverlay(devices: number): void {
    if (isDemo() || !devices) return;
    this.isCovered = true;
    announceWork(LoadingKind.CONFIGURE_GROUPS, devices * DEVICE_MS);
  }

  private hideOverlay(): void {
    if (this.isCovered) events.emit('loading', LoadingKind.NONE);
    this.isCovered = false;
  }

  /** If the user leaves before the end, the remaining devices stay where they are. */
  protected override unmounted(): void {
    this.hideOverlay();
  }

  /** Updates the list, so that it shows the devices where they really are. */
  closeFailed(): void {
    this.failed.set([]);
    publishUnits();
  }
}
