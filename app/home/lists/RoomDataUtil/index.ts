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

  // Aliases: fixed names of functions that are called otherwise in this app.
  initRoomData: rooms.showStoredRooms,
  initRoom: rooms.showRooms,
  initAreas: rooms.loadAreas,
};
