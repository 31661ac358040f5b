import { AppGlobals } from '../../core/AppGlobals';
import { events, type RoomRef } from '../../core/events';
import { atEndOf } from '../../core/lifetimes';
import { mainFrame } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import { addingKinds } from '../../home/adding/kinds';
import { LoadFaults, type LoadFault } from '../../home/hub/LoadFaults';
import { baseRoom } from '../../home/lists/roomLists';
import { onCurtainsTab } from '../../home/replacing/replacementRules';
import { TileMenu } from '../lights/tiles/TileMenu';
import { RoomData } from './RoomData';
import { RoomTab } from './RoomTab';

/** A tab with two pages: the devices of a room, and those of the whole home. */
export abstract class DeviceTab extends RoomTab {
  private readonly faults = new LoadFaults();
  /** The fault that the dialog shows. */
  fault?: LoadFault;

  protected override mounted(): void {
    this.addCleanup(atEndOf('mesh', this.faults.forget));
    this.on('hard_fault', reply => {
      // Only one fault is shown at a time.
      const fault = this.isInFront && this.state.dialog !== 'loadFault' && this.faults.take(reply);
      if (!fault) return;
      this.fault = fault;
      this.setState({ dialog: 'loadFault' });
    });
    super.mounted();
  }

  override get whole(): RoomRef {
    return this.room.isWholeHome ? { groupId: baseRoom(this.kind), name: MessageCatalog.t('room0') } : super.whole;
  }

  override get canSort(): boolean {
    return !this.room.isWholeHome;
  }

  override choosePage(tabIndex: 0 | 1): void {
    this.room.isWholeHome = tabIndex === 1;
    super.choosePage(tabIndex);
  }

  /** Shows the lamp on the lights tab. */
  followFault(): void {
    const { fault } = this;
    this.closeDialog();
    if (fault) this.faults.follow(this, fault);
  }

  protected override roomChosen(_room: RoomRef): void {
    this.choosePage(0);
  }
}

/** Always shows the same room as the lights tab. */
export class CurtainsTab extends DeviceTab {
  readonly tag = 'Page3';
  readonly kind = 'curtain';
  readonly addingKind = addingKinds.curtain;
  readonly room = new RoomData('curtain', content => this.showRoom(content));
  readonly menu: TileMenu = new TileMenu(this, onCurtainsTab);

  protected override mounted(): void {
    const { LIGHT_ROOM_ID, LIGHT_GROUP_NUM } = AppGlobals;
    const lightRoom = LIGHT_ROOM_ID || (mainFrame.isAllChosen ? 0 : -1);
    if (lightRoom >= 0 && lightRoom < LIGHT_GROUP_NUM) this.room.currentRoomId = lightRoom + LIGHT_GROUP_NUM;
    this.on('change_light_room', ({ groupId, name }) => groupId < LIGHT_GROUP_NUM && this.follow({ groupId: groupId + LIGHT_GROUP_NUM, name }));
    super.mounted();
  }

  protected override roomChosen(room: RoomRef): void {
    super.roomChosen(room);
    // The lights tab may not have been opened yet.
    AppGlobals.LIGHT_ROOM_ID = room.groupId - AppGlobals.LIGHT_GROUP_NUM;
    events.emit('change_curtain_room', room);
  }
}

export class SensorsTab extends DeviceTab {
  readonly tag = 'Page4';
  readonly kind = 'sensor';
  readonly addingKind = addingKinds.sensor;
  readonly room = new RoomData('sensor', content => this.showRoom(content));
  readonly menu: TileMenu = new TileMenu(this, onCurtainsTab);
}
