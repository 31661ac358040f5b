import * as hvac from './hvac';
import * as panelList from './panelList';
import * as rooms from './rooms';
import * as unitNames from './unitNames';

/** What the tabs share about the rooms of the current home. */
export const RoomDataUtil = {
  ...rooms,
  ...hvac,
  ...unitNames,
  ...panelList,

  // Fixed names, for functions that go by others in here.
  initRoomData: rooms.showStoredRooms,
  initRoom: rooms.showRooms,
  initAreas: rooms.loadAreas,
};
