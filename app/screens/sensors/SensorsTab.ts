import { screen } from '../../core/Screen';
import { SensorsTab } from '../tabs/DeviceTab';
import { DeviceTabView } from '../tabs/DeviceTabView';

export default screen(SensorsTab, DeviceTabView);
