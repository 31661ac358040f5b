import { screen } from '../../../core/Screen';
import { RoomsPage } from '../../rooms/RoomsPage';
import { AddRoom } from './AddRoom';

export default screen(AddRoom, RoomsPage);
