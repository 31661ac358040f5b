import { HomeTab } from '../app/screens/home/HomeTab/HomeTab';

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
export { loadProducts } from '../app/mesh/devices/PidCidCache';
export { unitsNow } from '../app/mesh/devices/units';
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
export const known = { Main: HomeTab };
