import { AppGlobals } from '../../core/AppGlobals';
import { events, type RoomRef } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { addAllDevices, addAllDeviceStop } from '../../mesh/control/deviceOperations';

const MOST_NOS = 3;

/** Everything nearby that is in no mesh comes into one room. Lamps flash until they are in the mesh, and only the person sees it. */
export class AddingAll {
  isRunning = false;
  private nos = 0;

  start({ groupId, name }: RoomRef): void {
    Object.assign(AppGlobals, {
      DELETE_BTADDR: '', DELETE_ALL_BTADDR: [], ADD_ALL_ROOM_ID: groupId, ADD_ALL_ROOM_NAME: name,
    } satisfies Partial<typeof AppGlobals>);
    this.isRunning = true;
    this.nos = 0;
    events.emit('loading', LoadingKind.ADD_ALL);
    addAllDevices();
  }

  /** Whether the lamps still flash is asked only so often. */
  haveStopped(isSo: boolean): void {
    if (!isSo && ++this.nos < MOST_NOS) return events.emit('loading', LoadingKind.ADD_ALL);
    this.isRunning = false;
    addAllDeviceStop();
  }
}
