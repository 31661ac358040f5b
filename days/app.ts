import { DeleteDevices } from '../app/screens/devices/DeleteDevices/DeleteDevices';
import { DeviceSetting } from '../app/screens/devices/DeviceSetting/DeviceSetting';
import { SyncDevices } from '../app/screens/devices/SyncDevices/SyncDevices';
import { ChooseDevice } from '../app/screens/groups/ChooseDevice/ChooseDevice';
import { EditGroup } from '../app/screens/groups/EditGroup/EditGroup';
import { HomeTab } from '../app/screens/home/HomeTab/HomeTab';
import { RoomDevice } from '../app/screens/lights/RoomDevice/RoomDevice';
import { RoomManagement } from '../app/screens/rooms/RoomManagement/RoomManagement';
import { RoomSetting } from '../app/screens/rooms/RoomSetting/RoomSetting';
import { DeviceConfigureSceneDetails } from '../app/screens/scenes/DeviceConfigureSceneDetails/DeviceConfigureSceneDetails';
import { SceneChoice } from '../app/screens/scenes/DevicesSceneQuick/SceneChoice';
import { EditScene } from '../app/screens/scenes/EditScene/EditScene';
import { ScenePage } from '../app/screens/scenes/Scene/ScenePage';
import { SceneDetails } from '../app/screens/scenes/SceneDetails/SceneDetails';

/** What a day needs of the app. Each phone has a copy of its own, with all that the app remembers while it runs. */
export { AppState } from 'react-native';
export { MqttClientUtil } from '../app/cloud/MqttClientUtil';
export { encrypt } from '../app/cloud/tokenCipher';
export { AppGlobals } from '../app/core/AppGlobals';
export { ConfigStore } from '../app/core/ConfigStore';
export { feedback } from '../app/core/feedback';
export { readHome } from '../app/core/homeDocuments';
export { storeKeys } from '../app/core/store.fixture';
export { MeshUtil } from '../app/home/MeshUtil';
export { MultiMqttClientUtil } from '../app/home/roads/MultiMqttClientUtil';
export { onLightsTab } from '../app/home/replacing/ways';
export { replacing } from '../app/home/replacing/Replacing';
export { itemFor } from '../app/home/scenes/sceneStoring';
export { loadProducts } from '../app/mesh/devices/PidCidCache';
export { removeUnits, unitsNow } from '../app/mesh/devices/units';
export { unitNow } from '../app/mesh/devices/unitStates';
export { replaceBridge } from '../app/mesh/QxBleApi';
export { cancelPendingJoin } from '../app/mesh/road/join';
export { isOnBluetooth, isOnCloud, isOnLan } from '../app/mesh/road/road';
export { network } from '../app/platform/network';
export { position } from '../app/platform/position';
export { standingOf } from '../app/screens/home/HomeTab/Tiles';
export { Welcome } from '../app/screens/start/Welcome/Welcome';
export { HomeTab };

/** Pages that other pages open. */
export const known = {
  Main: HomeTab,
  RoomManagement, RoomSetting, RoomDevice, ChooseDevice, EditGroup, DeviceSetting, DeleteDevices, SyncDevices,
  Scene: ScenePage, EditScene, DevicesSceneQuick: SceneChoice, SceneDetails, DeviceConfigureSceneDetails,
};
