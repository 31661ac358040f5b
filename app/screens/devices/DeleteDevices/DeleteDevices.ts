import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { toastShort } from '../../../core/feedback';
import { refuse, requireMesh } from '../../../core/guards';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { UnitView } from '../../../core/types/mesh';
import { deleteDeviceRecords, removeFromMesh } from '../../../home/configuration/batchRemoval';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { isOnCloud } from '../../../mesh/transport/transport';
import { DeviceChoice } from '../../choice/DeviceChoice';
import { choiceOf, NO_ROOM, nearFirst, type Choice, type Kind } from '../../choice/rooms';
import { unreachedUnits, type RoomOrGroup, type Target, type UnitTarget } from '../../choice/targets';
import { Page2Demo } from '../../lights/demoHome';

interface DeleteDevicesParams {
  /** Lights, unless it says curtains. */
  type?: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    DeleteDevices: DeleteDevicesParams;
  }
}

type Device = Target & UnitTarget;

/** Includes devices whose state isn't known yet, as they may be there. */
const canAnswer = ({ isLine, pid, cid }: Device): boolean => isLine !== 0 && !DeviceFunctionByPidCidUtil.isPower(pid, cid);

/** Deletes many lights, or many curtains, each with all its units. */
export class DeleteDevices extends DeviceChoice<DeleteDevicesParams> {
  override readonly title: MessageKey = 'batch_deletion';
  override readonly failure: MessageKey = 'toast7';
  override readonly kinds: readonly Kind[] = [this.params.type === AppGlobals.CURTAIN_TYPE ? 'curtain' : 'light'];
  protected override readonly ticksFullRooms = true;
  readonly isAsking = observable(false);

  protected override mounted(): void {
    super.mounted();
    // Another user may have deleted devices.
    this.on('home_device_unit_group', ({ action }) => action === 'delete' && MeshUtil.publishUnits());
    this.on('delete_device', address => this.state.run?.acceptLate(address));
  }

  protected override arrange(rooms: readonly RoomOrGroup[]): RoomOrGroup[] {
    const loose = { groupId: NO_ROOM, name: MessageCatalog.t('devices_no_rooms'), sort: -1 };
    return nearFirst(isDemo() ? rooms : [...rooms, loose]);
  }

  protected override choices(units: readonly UnitView[]): Choice[] {
    return [...units, ...unreachedUnits()].filter(({ pid, cid }) => !DeviceFunctionByPidCidUtil.isSwitchWithLoad(pid, cid)).map(choiceOf);
  }

  /** A device is deleted with all its units, so they are ticked together. In the demo home, each unit is deleted by itself. */
  protected override turn(row: Pick<Choice, 'key' | 'target'>, keys: readonly string[]): void {
    const items = this.state.rooms!.flatMap(room => room.items);
    const devices = new Set(items.filter(({ key }) => keys.includes(key)).map(({ target }) => target?.controlId));
    const siblings = isDemo() ? [] : items.filter(({ target }) => devices.has(target?.controlId));
    super.turn(row, [...keys, ...siblings.map(({ key }) => key)]);
  }

  get devices(): Device[] {
    return [...new Map(this.chosenUnits.map(unit => [unit.controlId, unit])).values()];
  }

  protected override confirmed(): void {
    this.setState({ isBusy: false });
    if (!this.chosenUnits.length) return void refuse('toast9');
    // The phone may have lost the mesh since the page was opened, and then every device looks as if it were gone.
    if (isDemo() || (requireMesh() && (!isOnCloud() || refuse('remote_control_tips3')))) this.isAsking.set(true);
  }

  async delete(): Promise<void> {
    this.isAsking.set(false);
    if (isDemo()) return this.deleteFromDemo();
    // Without the mesh, the devices would only be removed from the records.
    if (!requireMesh() || !MeshUtil.authorityAdminOrUser()) return;
    const { devices } = this;
    const answering = devices.filter(canAnswer);
    const others = devices.filter(device => !answering.includes(device)).map(({ controlId }) => controlId);
    this.setState({ isBusy: true });
    let refusal = others.length ? await deleteDeviceRecords(others) : undefined;
    if (refusal) {
      toastShort(refusal);
      return this.setState({ isBusy: false });
    }
    if (!this.isMounted) return;
    if (!answering.length) toastShort(MessageCatalog.t('toast28'));
    this.startRun(answering, {
      ...removeFromMesh(answering),
      accepted: async gone => {
        refusal = await deleteDeviceRecords(gone.map(({ controlId }) => controlId));
        // They have left the mesh, but not the lists.
        if (refusal) MeshUtil.getAllDevices('DeleteDevices');
      },
      done: () => {
        if (refusal) toastShort(refusal);
        this.navigation.goBack();
      },
    });
  }

  private deleteFromDemo(): void {
    for (const { controlId, index } of this.chosenUnits) Page2Demo.deleteDevice(false, controlId, index);
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
    MeshUtil.getAllDevices('DeleteDevices');
  }
}
