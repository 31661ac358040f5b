import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import type { UnitView } from '../../../core/types/mesh';
import { changeMembership } from '../../../home/configuration/changeMembership';
import { changeDemoGroup, deleteDemoGroup } from '../../../home/configuration/demoGroups';
import { removeGroup } from '../../../home/configuration/deviceRemoval';
import { shareGroupSettings } from '../../../home/configuration/shareGroupSettings';
import { HttpUtil } from '../../../home/HttpUtil';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { MeshUtil } from '../../../home/MeshUtil';
import { choiceOf, type Choice } from '../../choice/rooms';
import { keyOf, type RoomOrGroup } from '../../choice/targets';
import { GroupPage, type GroupParams, type GroupSection } from '../GroupPage';

interface Params extends GroupParams {
  /** Only "DeviceSetting" lets the group be edited. */
  tag: string;
  groupId: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    EditGroup: Params;
  }
}

interface Change {
  joined: UnitView[];
  left: UnitView[];
  /** Groups whose units join this one. */
  merged: number[];
}

/** The members of a group. If opened from the group's settings, also the rest of the room, so that units can join or leave. */
export class EditGroup extends GroupPage<Params> {
  get isEditing(): boolean {
    return this.params.tag === 'DeviceSetting';
  }

  protected isPreset({ group }: UnitView): boolean {
    return this.isEditing && group.includes(this.params.groupId);
  }

  private isMember = ({ group }: UnitView): boolean => group.includes(this.params.groupId);

  protected override isGone(): boolean {
    return super.isGone() || isGroupGone(this.params.groupId);
  }

  protected override readGroups(): Promise<readonly RoomOrGroup[] | undefined> {
    return this.isEditing ? super.readGroups() : Promise.resolve([]);
  }

  protected arrange(places: readonly RoomOrGroup[]): GroupSection[] {
    // Includes members in other rooms, as a member without a tick would be removed.
    const members = { items: this.units.filter(this.isMember).map(choiceOf) };
    if (!this.isEditing) return [members];
    const { lone, groups } = this.choices(this.roomUnits, places.filter(({ groupId }) => groupId !== this.params.groupId));
    const isOther = ({ group }: Choice) => !group.includes(this.params.groupId);
    return [members, { title: 'room_no_group_devices', items: [...lone.filter(isOther), ...groups] }];
  }

  openMember({ target, isOffline }: Choice): void {
    if (isOffline) return void refuse('toast21');
    const { controlId, name, isHsl, isCtl } = target;
    this.navigation.navigate('MemberColorControl', { controlId: String(controlId), name, isHsl, isCtl, item: target, callback() {} });
  }

  async done(): Promise<void> {
    // Units that aren't listed yet have no tick, and would be removed from the group.
    if (!this.state.sections || !MeshUtil.authorityAdminOrUser()) return;
    await this.once(async () => {
      if (!(await HttpUtil.hasNetwork()) || !this.isOpen) return;
      if (this.chosen.length < 2) this.dissolve();
      else await this.save(this.wanted);
    });
  }

  /** Deletes the group, as a single unit is no group. */
  private dissolve(): void {
    const { groupId } = this.params;
    if (isDemo()) deleteDemoGroup(groupId);
    else void removeGroup(groupId);
    events.emit('create', HomeChange.GROUPS);
    this.leave();
  }

  private get wanted(): Change {
    const merged = this.chosen.filter(({ target }) => target.isGroup).map(({ target }) => Number(target.controlId));
    const chosen = new Set(this.chosen.map(({ key }) => key));
    const isWanted = (unit: UnitView) => chosen.has(keyOf(unit)) || unit.group.some(id => merged.includes(id));
    return {
      merged,
      joined: this.units.filter(unit => !this.isMember(unit) && isWanted(unit)),
      left: this.units.filter(unit => this.isMember(unit) && !isWanted(unit)),
    };
  }

  private async save(change: Change): Promise<void> {
    const { joined, left, merged } = change;
    if (isDemo()) {
      changeDemoGroup(this.params.groupId, change);
      merged.forEach(deleteDemoGroup);
      this.leave();
    } else if (joined.length || left.length || merged.length) {
      await this.change(joined.length + left.length, () => this.give(change));
    } else {
      this.leave();
    }
    if (this.isSameMesh()) events.emit('create', HomeChange.GROUPS);
  }

  private async give({ joined, left, merged }: Change): Promise<UnitView[]> {
    const { isOfLamps, params: { groupId } } = this;
    const sending = { isOneByOne: true, goesOn: () => this.isMounted };
    const failed = [
      ...await changeMembership(left, {
        ...sending,
        send: ({ controlId, index }) => MeshUtil.deleteDeviceGroup(groupId, controlId, index),
        isTaken: groups => !groups.includes(groupId),
      }),
      ...await changeMembership(joined, {
        ...sending,
        send: ({ controlId, index }) => MeshUtil.addDeviceGroup(groupId, controlId, index),
        isTaken: groups => groups.includes(groupId),
      }),
    ];
    // A merged group is deleted once all its units are here. That removes its scenes, so it must happen before they get the new ones.
    const ended = merged.filter(id => !failed.some(({ group }) => group.includes(id)));
    for (const id of ended) if (this.isSameMesh()) await removeGroup(id);
    if (!this.isSameMesh()) return [];
    const hasTaken = (unit: UnitView) => !failed.includes(unit);
    await shareGroupSettings({ groupId, isOfLamps, joined: joined.filter(hasTaken), left: left.filter(hasTaken) });
    return failed;
  }
}
