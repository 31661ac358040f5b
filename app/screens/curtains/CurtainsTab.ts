import { screen } from '../../core/Screen';
import { CurtainsTab } from '../tabs/DeviceTab';
import { DeviceTabView } from '../tabs/DeviceTabView';

export default screen(CurtainsTab, DeviceTabView);
