import { AppGlobals } from '../../core/AppGlobals';
import { events, type RoomRef } from '../../core/events';
import { LoadingKind } from '../../core/LoadingKind';
import { addAllDevices, addAllDeviceStop } from '../../mesh/control/deviceOperations';

const MOST_NOS = 3;

/** Adds all new devices nearby to one room. Lamps flash until they have joined the mesh, which only the user can see. */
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

  /** Limits how often the user is asked whether the lamps have stopped flashing. */
  answerFlashing(isSo: boolean): void {
    if (!isSo && ++this.nos < MOST_NOS) return events.emit('loading', LoadingKind.ADD_ALL);
    this.isRunning = false;
    addAllDeviceStop();
  }
}
