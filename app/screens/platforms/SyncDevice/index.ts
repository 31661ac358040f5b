import { screen } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { SyncDevice } from './SyncDevice';

export default screen(SyncDevice, ChoicePage);
