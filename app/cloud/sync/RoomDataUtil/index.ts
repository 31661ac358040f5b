import * as hvac from './hvac';
import * as panelList from './panelList';
import * as rooms from './rooms';
import * as unitNames from './unitNames';

/** What the tabs share about the rooms of the current home. */
export const RoomDataUtil = {
  /** The room list under way to a panel with a screen, which takes it in pieces. */
  ROOM_DEVICES_SCENES: [] as number[],

  ...rooms,
  ...hvac,
  ...unitNames,
  ...panelList,
};
