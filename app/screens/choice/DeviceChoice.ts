import { HttpUtil } from '../../cloud/HttpUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isJoined, refuse } from '../../core/guards';
import type { RoomRef } from '../../core/events';
import type { MessageKey } from '../../core/MessageCatalog';
import { Screen } from '../../core/Screen';
import type { GroupRecord } from '../../core/types/cloud';
import type { ListedUnit, UnitView } from '../../core/types/mesh';
import type { TickRoom } from '../../components/RoomTicks';
import { MeshUtil } from '../../mesh/MeshUtil';
import { furnish, roomsAndGroups, WHOLE_HOME, type Choice, type ChoiceRoom, type UnitTarget } from './rooms';

export interface ChoiceState {
  /** Undefined until the lists have come. */
  rooms?: ChoiceRoom[];
  /** Keys of rooms and devices; they outlive every new list. */
  ticked: ReadonlySet<string>;
  isBusy: boolean;
  /** Those that did not answer, while the person reads of them. */
  failed?: readonly Choice[];
}

/** A page on which rooms and devices are chosen. What can be chosen, and what "Confirm" does with it, is its own. */
export abstract class DeviceChoice<Params extends object> extends Screen<ChoiceState, Params> {
  state: ChoiceState = { ticked: new Set(), isBusy: false };
  readonly title: MessageKey = 'sync';

  /** Which of the home's rooms stand there. Room 0 is the whole home. */
  protected isListed({ groupType }: GroupRecord): boolean {
    return groupType === AppGlobals.GROUP_TYPE_LIGHT;
  }
  protected abstract choices(units: readonly UnitView[], groups: readonly RoomRef[]): Choice[];
  protected abstract confirmed(): void;

  protected override mounted(): void {
    // Comes again whenever a device changes.
    this.on('all_devices', units => void this.show(units));
    this.on('sync_server_data', () => this.askForDevices());
    this.askForDevices();
  }

  private askForDevices(): void {
    if (AppGlobals.MESH_DEMO === 1) MeshUtil.getAllDevices('DeviceChoice');
    else MeshUtil.initDevicesData();
  }

  private async show(listed: readonly ListedUnit[]): Promise<void> {
    const home = await roomsAndGroups(group => this.isListed(group));
    const units = listed.filter((unit): unit is UnitView => unit.apperanceType !== AppGlobals.AIR_HVAC_TYPE);
    this.setState({ rooms: home ? furnish(home.rooms, this.choices(units, home.groups)) : [] });
  }

  private readonly isTicked = ({ key }: { key: string }): boolean => this.state.ticked.has(key);

  /** All that is ticked, in the order of the list. */
  get chosen(): (ChoiceRoom | Choice)[] {
    return (this.state.rooms ?? []).flatMap(room => [room, ...room.items]).filter(this.isTicked);
  }

  get chosenUnits(): (Choice & UnitTarget)[] {
    return this.chosen.filter(choice => !choice.isGroup);
  }

  /** The fewest targets that reach all that is ticked. */
  get targets(): (ChoiceRoom | Choice)[] {
    const { rooms = [] } = this.state;
    const home = this.chosen.find(({ key }) => key === WHOLE_HOME);
    return home ? [home] : rooms.flatMap<ChoiceRoom | Choice>(room => (this.isTicked(room) ? room : room.items.filter(this.isTicked)));
  }

  tickRoom(room: TickRoom<Choice>): void {
    const ticked = new Set(this.state.ticked);
    const isOn = !ticked.has(room.key);
    for (const { key } of (room.key === WHOLE_HOME ? this.state.rooms! : [room]).flatMap(one => [one, ...one.items])) {
      if (isOn) ticked.add(key);
      else ticked.delete(key);
    }
    this.setState({ ticked });
  }

  /** Whoever chooses single devices means no whole room. */
  tickItem({ key }: Choice): void {
    const ticked = new Set(this.state.ticked);
    for (const room of this.state.rooms ?? []) ticked.delete(room.key);
    if (!ticked.delete(key)) ticked.add(key);
    this.setState({ ticked });
  }

  /** Switches the device, so that the person sees which one it is. */
  find({ isGroup, controlId, index, onOff }: Choice): void {
    if (!isJoined()) return;
    if (isGroup) MeshUtil.onOffGroup(controlId, !onOff);
    else MeshUtil.onOff(controlId, index, !onOff);
  }

  async confirm(): Promise<void> {
    this.setState({ isBusy: true });
    const isConnected = await HttpUtil.getNetInfo();
    if (!isConnected) this.setState({ isBusy: refuse('check_net') });
    else if (this.isMounted) this.confirmed();
  }
}
