import { screen } from '../../../core/Screen';
import { ChoicePage } from '../../choice/ChoicePage';
import { RhythmSyncDevices } from './RhythmSyncDevices';

export default screen(RhythmSyncDevices, ChoicePage);
