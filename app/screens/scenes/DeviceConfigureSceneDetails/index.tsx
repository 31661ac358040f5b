import { screen, type ViewProps } from '../../../core/Screen';
import { SceneValuesPage } from '../items/SceneValuesPage';
import { DeviceConfigureSceneDetails } from './DeviceConfigureSceneDetails';

const DeviceConfigureSceneDetailsView = ({ screen: page }: ViewProps<DeviceConfigureSceneDetails>) => <SceneValuesPage page={page} />;

export default screen(DeviceConfigureSceneDetails, DeviceConfigureSceneDetailsView);
