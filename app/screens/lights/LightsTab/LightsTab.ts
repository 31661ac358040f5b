import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, isUnset } from '../../../core/ConfigStore';
import { events, type RoomRef } from '../../../core/events';
import { toastShort } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { mainFrame } from '../../../core/mainFrame';
import { addingKinds } from '../../../home/adding/kinds';
import { MeshUtil } from '../../../home/MeshUtil';
import { onLightsTab } from '../../../home/replacing/replacementRules';
import { RoomTab } from '../../tabs/RoomTab';
import { TileMenu } from '../tiles/TileMenu';
import type { RoomContent } from '../tiles/types';
import { FaultAlerts } from './FaultAlerts';
import { LightRoomData } from './LightRoomData';

/** Lamps, loads and panels of a room, and on a second page its scenes. */
export class LightsTab extends RoomTab {
  readonly tag = 'Page2';
  readonly kind = 'light';
  readonly addingKind = addingKinds.lightOrSwitch;
  readonly room = new LightRoomData(content => this.showRoom(content));
  readonly menu: TileMenu = new TileMenu(this, onLightsTab);
  readonly faultAlerts = new FaultAlerts(this);
  /** After a room was chosen, a toast shows its number of tiles as soon as they are there. */
  private announceTileCount = false;

  override get showsTiles(): boolean {
    return this.isInFront && this.state.tabIndex === 0;
  }

  protected override mounted(): void {
    if (AppGlobals.LIGHT_ROOM_ID > 0) this.room.currentRoomId = AppGlobals.LIGHT_ROOM_ID;
    this.on('light_rooms', ({ data }) => this.room.takeRooms(data));
    this.on('change_curtain_room', ({ groupId, name }) => this.follow({ groupId: groupId - AppGlobals.LIGHT_GROUP_NUM, name }));
    this.on('add_air_hvac', () => this.adding.open(addingKinds.airPanel));
    this.faultAlerts.listen();
    super.mounted();
  }

  override showRoom(content: RoomContent): void {
    super.showRoom(content);
    // No toast if another tab's menu brought the user here to look for a new lamp, and not at the room.
    const isSeen = this.isInFront && !this.adding.state.get().step;
    if (this.announceTileCount && isSeen && !this.room.isAllDevices) toastShort(String(content.tiles.length));
    this.announceTileCount = false;
  }

  protected override roomChosen(room: RoomRef): void {
    if (this.state.tabIndex === 0) {
      this.announceTileCount = true;
      this.room.reload();
    } else {
      events.emit('change_room', room.groupId);
    }
    mainFrame.isAllChosen = this.room.isAllDevices;
    events.emit('change_light_room', room);
  }

  override choosePage(tabIndex: 0 | 1): void {
    this.setState({ tabIndex });
    if (tabIndex === 1) return events.emit('change_room', this.room.currentRoomId);
    this.announceTileCount = true;
    this.room.reload();
  }

  /** Finds out which lamp is which; for the people who install them. */
  findLights(): void {
    if (isUnset(ConfigStore.getValue('using'))) return void refuse('toast4');
    if (MeshUtil.authorityAdminOrUser()) this.open('SearchLightInfo', {});
  }
}
