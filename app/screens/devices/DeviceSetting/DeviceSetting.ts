import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { events } from '../../../core/events';
import { refuse } from '../../../core/guards';
import { HomeChange } from '../../../core/HomeChange';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { deleteDemoGroup } from '../../../home/configuration/demoGroups';
import { removeGroup } from '../../../home/configuration/deviceRemoval';
import { saveGroup, saveUnit, type WantedRoom } from '../../../home/configuration/saveDevice';
import { isGroupGone } from '../../../home/lists/groupsAndRooms';
import { followRooms, unlessDeleted, type Room } from '../../../home/lists/roomLists';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { askWhenReached } from '../../askWhenReached';
import { recordedName, renamed } from '../../currentName';
import { FirmwareOffer } from '../../FirmwareOffer';
import { mayChangeHome } from '../../mayChangeHome';
import { LampSettings } from './LampSettings';
import { OwnPages } from './OwnPages';
import { RangePreview } from './RangePreview';
import { Subject, type DeviceSettingParams } from './Subject';

declare module '../../../core/routes' {
  interface RouteParams {
    DeviceSetting: DeviceSettingParams;
  }
}

interface State {
  rooms?: readonly Room[];
  dialog?: 'help' | 'ungroup';

  // what the user has chosen
  name?: string;
  roomId?: number;
  /** Takes precedence over `roomId`. */
  newRoom: string;
}

const { GROUP_NAME_LENGTH, DEVICE_NAME_LENGTH } = AppGlobals;

/** All that a user sets for a lamp, a curtain or a group of them. */
export class DeviceSetting extends Screen<State, DeviceSettingParams> {
  state: State = { newRoom: '' };

  readonly subject = new Subject(this.params);
  readonly lamp = new LampSettings(this, this.subject);
  readonly preview = new RangePreview(this.subject, this.lamp);
  readonly pages = new OwnPages(this.navigation, this.subject, this.lamp, () => this.name);
  readonly firmware = new FirmwareOffer(this, () => {
    const { subject: { target: { controlId }, appId }, lamp: { driver: { pid, cid } } } = this;
    return { btAddr: String(controlId), pid, cid, appId, version: this.version };
  });
  private readonly recorded = recordedName(this.subject.target);
  private readonly firstRoomId = this.subject.roomId;
  private isSaved = false;
  private version = this.params.version;

  protected override mounted(): void {
    this.on('gate_way_ota', () => this.navigation.goBack());
    this.on('reset_model_power', () => this.lamp.runsAs());
    followRooms(this, this.subject.kind, rooms => this.setState({ rooms, roomId: unlessDeleted(rooms, this.state.roomId) }));
    // Asked again, as another model may have more settings.
    askWhenReached(this, () => this.lamp.ask());
    const { isGroup, controlId } = this.subject.target;
    if (isGroup) return this.on('home_group', () => isGroupGone(controlId) && this.closeAsDeleted());
    this.closeWithDevice(controlId);
    this.firmware.follow(version => void (this.version = version));
    void this.firmware.check();
  }

  protected override focused(): void {
    // The wiring is changed on its own page, and not every lamp has one.
    if (this.lamp.has.wiring) void this.lamp.probe(['wiring']);
  }

  protected override blurred(): void {
    this.preview.end();
  }

  protected override unmounted(): void {
    this.params.callback?.();
  }

  get name(): string {
    return this.state.name ?? this.knownName;
  }

  /** Someone else may rename it while the page is open. */
  private get knownName(): string {
    return renamed(this.params.updateName, this.recorded, recordedName(this.subject.target));
  }

  /** The room that will be saved; undefined until the rooms are loaded. */
  get wantedRoom(): WantedRoom | undefined {
    const { target, unit, roomId: currentId } = this.subject;
    // The mesh doesn't report a device that is restarting, for example with new firmware.
    const { rooms, roomId = target.isGroup || unit ? currentId : this.firstRoomId, newRoom } = this.state;
    if (newRoom.trim()) return { name: newRoom.trim() };
    return rooms && (rooms.find(room => room.roomId === roomId) ?? { roomId: 0, name: MessageCatalog.t('room0') });
  }

  /** With a downloaded theme, a device that was opened from its room can't be moved to another one. */
  get canMove(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL || this.params.tag !== 'RoomDevice' || !this.subject.roomId;
  }

  type(typed: Pick<State, 'name'> | Pick<State, 'newRoom'>): void {
    if (MeshUtil.authorityAdminOrUser()) this.setState(typed);
  }

  chooseRoom(): void {
    if (!MeshUtil.authorityAdminOrUser()) return;
    const callback = (roomId: number, rooms: readonly Room[]) => this.setState({ roomId: roomId || undefined, rooms, newRoom: '' });
    this.navigation.navigate('RoomSelect', { roomId: this.wantedRoom?.roomId ?? 0, apperanceType: this.subject.kind, callback });
  }

  turn(isOn: boolean): void {
    const { isGroup, controlId, index } = this.subject.target;
    if (isGroup) MeshUtil.onOffGroup(controlId, isOn);
    else MeshUtil.onOff(controlId, index, isOn);
  }

  /** Deletes the group. Its members stay in the room as single devices. */
  async ungroup(): Promise<void> {
    const { target } = this.subject;
    this.setState({ dialog: undefined });
    if (!target.isGroup || !(await mayChangeHome())) return;
    if (isDemo()) {
      deleteDemoGroup(target.controlId);
      events.emit('create', HomeChange.GROUPS);
    } else {
      void removeGroup(target.controlId);
    }
    this.navigation.goBack();
  }

  async save(): Promise<void> {
    if (!(await mayChangeHome()) || this.isSaved) return;
    const name = this.name.trim();
    const newRoom = this.state.newRoom.trim();
    const { target, unit, roomId } = this.subject;
    if (!BleUtil.isName(name, target.isGroup ? GROUP_NAME_LENGTH : DEVICE_NAME_LENGTH) || (newRoom && !BleUtil.isName(newRoom, GROUP_NAME_LENGTH))) return;
    // The unit has left the mesh meanwhile.
    if (!target.isGroup && !unit) return void refuse('toast21');
    this.isSaved = true;

    const { wantedRoom: room, lamp } = this;
    // Also a unit without a room moves into a new one.
    const isMoved = newRoom || (room?.roomId && room.roomId !== roomId);
    const changes = { ...(name !== this.knownName && { name }), ...(isMoved && { room }) };
    const { fade, current } = lamp.values.get();
    if (target.isGroup) {
      void saveGroup({ groupId: target.controlId, ...changes, transitionTime: fade?.ms });
    } else if (unit) {
      const range = this.preview.save();
      void saveUnit({
        unit, ...changes,
        light: {
          ...(range && { minBrightness: range.min, maxBrightness: range.max }),
          ...(fade && { transitionTime: fade.ms }),
          ...(current && { ...current, maxPower: lamp.driver.maxPower }),
        },
      });
    }
    this.navigation.goBack();
  }
}
