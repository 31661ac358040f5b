import { screen } from '../../../core/Screen';
import { RoomsPage } from '../RoomsPage';
import { RoomManagement } from './RoomManagement';

export default screen(RoomManagement, RoomsPage);
