import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import type { UnitView } from '../../../core/types/mesh';
import { changeMembership } from '../../../home/configuration/changeMembership';
import { createGroup } from '../../../home/configuration/createGroup';
import { changeDemoGroup, addDemoGroup } from '../../../home/configuration/demoGroups';
import { settleNewGroup, shareGroupSettings } from '../../../home/configuration/shareGroupSettings';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HttpUtil } from '../../../home/HttpUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import type { Choice } from '../../choice/rooms';
import { keyOf, type RoomOrGroup } from '../../choice/targets';
import { GroupPage, type GroupParams, type GroupSection } from '../GroupPage';

interface Params extends GroupParams {
  /** The device whose settings opened the page. */
  btAddr: string;
  /** -1 for all units of the device. */
  unitIndex: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    ChooseDevice: Params;
  }
}

const PAUSE_MS = 30;

/** Makes a new group of units in a room, or adds them to an existing one. */
export class ChooseDevice extends GroupPage<Params> {
  protected override mounted(): void {
    super.mounted();
    if (!isDemo() && MeshUtil.mayEdit()) void ServerUtil.deleteGroupNoDevice();
  }

  protected isPreset({ controlId, index, isLine }: UnitView): boolean {
    const { btAddr, unitIndex } = this.params;
    return controlId === btAddr && (unitIndex === -1 || unitIndex === index) && isLine !== 0;
  }

  protected arrange(places: readonly RoomOrGroup[]): GroupSection[] {
    const { lone, groups } = this.choices(this.roomUnits, places);
    return [{ items: [...groups, ...lone] }];
  }

  /** Only one group can be ticked, as units join a single one. */
  override tickItem(item: Choice): void {
    super.tickItem(item);
    const { ticked } = this.state;
    if (!item.target.isGroup || !ticked.has(item.key)) return;
    const others = new Set(this.chosen.filter(({ target, key }) => target.isGroup && key !== item.key).map(({ key }) => key));
    this.setState({ ticked: new Set([...ticked].filter(key => !others.has(key))) });
  }

  private get chosenUnits(): UnitView[] {
    const keys = new Set(this.chosen.map(({ key }) => key));
    return this.units.filter(unit => keys.has(keyOf(unit)));
  }

  async confirm(): Promise<void> {
    const { chosen } = this;
    if (chosen.length < 2) return void refuse('toast9');
    if (!MeshUtil.authorityAdminOrUser()) return;
    const group = chosen.find(({ target }) => target.isGroup);
    if (group) await this.once(() => this.join(Number(group.target.controlId), false));
    else this.setState({ isNaming: true });
  }

  /** Also gives up a group that is being created, as a server without a response would hold the user for more than a minute. */
  cancelNaming(): void {
    if (this.state.isBusy) this.navigation.goBack();
    else this.setState({ isNaming: false });
  }

  create(name: string): Promise<void> {
    return this.once(async () => {
      const hasNetwork = await HttpUtil.hasNetwork();
      if (hasNetwork && this.isOpen && BleUtil.isName(name, AppGlobals.GROUP_NAME_LENGTH)) await this.begin(name);
    });
  }

  private async begin(name: string): Promise<void> {
    if (isDemo()) {
      const id = addDemoGroup(name);
      if (id !== undefined) return this.join(id, true);
      refuse('toast29');
      return this.leave();
    }
    const reply = await withProgress(createGroup(name, this.params.roomId));
    if (!this.isOpen) return;
    // Without an answer the user may try again with the same name.
    if (!reply.error || !reply.failure) this.setState({ isNaming: false });
    if (reply.error) toastShort(reply.error);
    else await this.join(reply.groupId, true);
  }

  private async join(groupId: number, isNew: boolean): Promise<void> {
    const { isOfLamps, chosenUnits: units } = this;
    if (isDemo()) {
      changeDemoGroup(groupId, { joined: units });
      events.emit('create', HomeChange.GROUPS);
      return this.leave();
    }
    const groups = [isOfLamps ? 0 : AppGlobals.LIGHT_GROUP_NUM, groupId, this.params.roomId];
    await this.change(units.length, async () => {
      const failed = await changeMembership(units, {
        send: ({ controlId, index }) => MeshUtil.addDeviceGroups(controlId, index, groups),
        isTaken: taken => taken.includes(groupId),
        pauseMs: PAUSE_MS,
        waitMs: 1000 * Math.max(3, Math.floor(units.length / 10)),
        goesOn: () => this.isMounted,
      });
      if (!this.isSameMesh()) return [];
      const joined = units.filter(unit => !failed.includes(unit));
      if (!isNew) await shareGroupSettings({ groupId, isOfLamps, joined });
      else if (isOfLamps) settleNewGroup(groupId, joined);
      return failed;
    });
  }
}
