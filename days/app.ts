import { SwitchChooseDetails } from '../app/screens/buttons/SwitchChooseDetails';
import { SwitchChooseDevice } from '../app/screens/buttons/SwitchChooseDevice';
import { SwitchChooseScene } from '../app/screens/buttons/SwitchChooseScene/SwitchChooseScene';
import { CurtainControl } from '../app/screens/curtains/CurtainControl/CurtainControl';
import { DeleteDevices } from '../app/screens/devices/DeleteDevices/DeleteDevices';
import { DeviceSetting } from '../app/screens/devices/DeviceSetting/DeviceSetting';
import { SyncDevices } from '../app/screens/devices/SyncDevices/SyncDevices';
import { ChooseDevice } from '../app/screens/groups/ChooseDevice/ChooseDevice';
import { EditGroup } from '../app/screens/groups/EditGroup/EditGroup';
import { HomeTab } from '../app/screens/home/HomeTab/HomeTab';
import { ColorControl } from '../app/screens/lights/ColorControl/ColorControl';
import { RoomDevice } from '../app/screens/lights/RoomDevice/RoomDevice';
import { RoomManagement } from '../app/screens/rooms/RoomManagement/RoomManagement';
import { RoomSetting } from '../app/screens/rooms/RoomSetting/RoomSetting';
import { DeviceConfigureSceneDetails } from '../app/screens/scenes/DeviceConfigureSceneDetails/DeviceConfigureSceneDetails';
import { SceneChoice } from '../app/screens/scenes/DevicesSceneQuick/SceneChoice';
import { DynamicChangeDevice } from '../app/screens/scenes/DynamicChangeDevice';
import { EditDynamicScene } from '../app/screens/scenes/EditDynamicScene/EditDynamicScene';
import { EditScene } from '../app/screens/scenes/EditScene/EditScene';
import { ScenePage } from '../app/screens/scenes/Scene/ScenePage';
import { SceneDetails } from '../app/screens/scenes/SceneDetails/SceneDetails';
import { EditSensorConstantIlluminance } from '../app/screens/sensors/EditSensorConstantIlluminance/EditSensorConstantIlluminance';
import { EditSensorExist } from '../app/screens/sensors/EditSensorExist/EditSensorExist';
import { EditSensorMode } from '../app/screens/sensors/EditSensorMode';
import { EditSensorNew } from '../app/screens/sensors/EditSensorNew/EditSensorNew';
import { EditSensorNormal } from '../app/screens/sensors/EditSensorNormal/EditSensorNormal';
import { SensorChangeDevice } from '../app/screens/sensors/SensorChangeDevice';
import { SensorDetails } from '../app/screens/sensors/SensorDetails/SensorDetails';
import { AddTimer } from '../app/screens/timers/AddTimer/AddTimer';
import { EditTimer } from '../app/screens/timers/EditTimer/EditTimer';
import { TimerChangeDevice } from '../app/screens/timers/TimerChangeDevice';
import { TimerDetails } from '../app/screens/timers/TimerDetails/TimerDetails';

/** The parts of the app that random days need. Each phone loads its own copy, with its own global state. */
export { AppState } from 'react-native';
export { MqttClientUtil } from '../app/cloud/MqttClientUtil';
export { encrypt } from '../app/cloud/tokenCipher';
export { removeScene } from '../app/commands/sceneDocument';
export { AppGlobals } from '../app/core/AppGlobals';
export { ConfigStore } from '../app/core/ConfigStore';
export { feedback } from '../app/core/feedback';
export { readHome } from '../app/core/homeDocuments';
export { storeKeys } from '../app/core/store.fixture';
export { MeshUtil } from '../app/home/MeshUtil';
export { deleteRoom } from '../app/home/configuration/changeRooms';
export { createRoom } from '../app/home/configuration/createRoom';
export { removeDevice, removeGroup } from '../app/home/configuration/deviceRemoval';
export { openRecords } from '../app/home/configuration/unfinishedRecords';
export { pendingDeletions } from '../app/home/deletions/pendingDeletions';
export { replacing } from '../app/home/replacing/Replacing';
export { onLightsTab } from '../app/home/replacing/replacementRules';
export { MultiMqttClientUtil } from '../app/home/transports/MultiMqttClientUtil';
export { AdvanceSceneUtil, controlScene, gatewayScenes } from '../app/home/scenes/AdvanceSceneUtil';
export { deletePlainScene, knownPlainScenes } from '../app/home/scenes/plainScenes';
export { itemFor } from '../app/home/scenes/sceneStoring';
export { DeviceFunctionByPidCidUtil } from '../app/mesh/devices/DeviceFunctionByPidCidUtil';
export { loadProducts } from '../app/mesh/devices/PidCidCache';
export { unitNow } from '../app/mesh/devices/unitStates';
export { removeUnits, unitsNow } from '../app/mesh/devices/units';
export { cancelPendingJoin } from '../app/mesh/transport/join';
export { isOnBluetooth, isOnCloud, isOnLan } from '../app/mesh/transport/transport';
export { network } from '../app/platform/network';
export { position } from '../app/platform/position';
export { AutoScene } from '../app/screens/automations/AutoScene/AutoScene';
export { timerRows } from '../app/screens/automations/rows';
export { SwitchButtonSetting } from '../app/screens/buttons/SwitchButtonSetting/SwitchButtonSetting';
export { needsTargets } from '../app/screens/buttons/functions';
export { TargetChoice } from '../app/screens/choice/TargetChoice';
export { TargetValues } from '../app/screens/choice/TargetValues';
export { keyOf } from '../app/screens/choice/targets';
export { ChooseDevice } from '../app/screens/groups/ChooseDevice/ChooseDevice';
export { EditGroup } from '../app/screens/groups/EditGroup/EditGroup';
export { quickTileState } from '../app/screens/home/HomeTab/Tiles';
export { EditDynamicScene } from '../app/screens/scenes/EditDynamicScene/EditDynamicScene';
export { EditScene } from '../app/screens/scenes/EditScene/EditScene';
export { EditSensor } from '../app/screens/sensors/EditSensor/EditSensor';
export { sensorRoute } from '../app/screens/sensors/sensorRoute';
export { Welcome } from '../app/screens/start/Welcome/Welcome';
export {
  AddTimer, EditSensorConstantIlluminance, EditSensorExist, EditSensorMode, EditSensorNew, EditSensorNormal, EditTimer, HomeTab, SceneDetails,
  SwitchChooseScene, TimerDetails,
};

/** Pages that other pages open. */
export const known = {
  AddTimer, ChooseDevice, ColorControl, CurtainControl, DeleteDevices, DeviceConfigureSceneDetails, DeviceSetting, DevicesSceneQuick: SceneChoice,
  DynamicChangeDevice, EditDynamicScene, EditGroup, EditScene, EditSensorConstantIlluminance, EditSensorExist, EditSensorMode, EditSensorNew,
  EditSensorNormal, EditTimer, Main: HomeTab, RoomDevice, RoomManagement, RoomSetting, Scene: ScenePage, SceneDetails, SensorChangeDevice,
  SensorDetails, SwitchChooseDetails, SwitchChooseDevice, SwitchChooseScene, SyncDevices, TimerChangeDevice, TimerChangeScene: SwitchChooseScene,
  TimerDetails,
};
