import { AppGlobals } from '../../core/AppGlobals';
import { feedback } from '../../core/feedback';
import { storeKeys } from '../../core/store.fixture';
import { HomeCreation } from '../../home/newHome/HomeCreation';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { setTransport } from '../../mesh/transport/transport';
import { recordingNavigator } from '../screen.fixture';
import { CreateHome } from './CreateHome/CreateHome';
import { NetManagement } from './NetManagement/NetManagement';
import { nearbyNetworks } from './NetManagement/networks';

const bridge = RecordingBridge.install();
const calls = () => bridge.sent().map(([name]) => name);

describe('the page for a new home', () => {
  const create = jest.spyOn(HomeCreation.prototype, 'create');
  const enter = jest.spyOn(HomeCreation.prototype, 'enter').mockReturnValue();

  test.each([
    ['leaves the mesh, and returns to it if no home is created', { JOIN_MESH: 1, MESH_DEMO: 0 }, 'refused', ['exitNet', 'joinNet']],
    ['leaves the mesh for good once a home is created', { JOIN_MESH: 1, MESH_DEMO: 0 }, undefined, ['exitNet']],
    ['does nothing to the mesh if the phone is in none', { JOIN_MESH: 0, MESH_DEMO: 0 }, 'refused', []],
    ['does nothing to the mesh in the virtual experience', { JOIN_MESH: 1, MESH_DEMO: 1 }, 'refused', []],
  ])('%s', async (_, place, refusal, expected) => {
    setTransport('bluetooth');
    Object.assign(AppGlobals, place);
    calls();
    enter.mockClear();
    create.mockResolvedValue(refusal);
    const navigation = recordingNavigator();
    const page = new CreateHome({}, navigation);
    page.mount();
    page.setState({ name: 'Seaside' });
    await page.create();
    page.unmount();
    expect([calls(), navigation.visited, enter.mock.calls.length]).toEqual([expected, refusal ? [] : ['Main'], refusal ? 0 : 1]);
  });
});

test('of the networks nearby the account\'s own come first, by their own names', () => {
  AppGlobals.HOME_LIST = [{ uuid: 'home', name: 'Home', homes: [] }];
  const found = [{ homeid: '7', name: 'null' }, { homeid: '8', name: 'Shop' }, { homeid: '12', name: 'x' }] as Parameters<typeof nearbyNetworks>[0];
  const saved = { password: '1', home: 'Home' };
  expect(nearbyNetworks(found, [{ homeUid: 'home', meshId: '0012', password: '1', name: 'Area' }]))
    .toEqual([{ meshId: '0012', name: 'Area', saved }, { meshId: '7', name: 'Network7' }, { meshId: '8', name: 'Shop' }]);
  // The area was created after the start, so it is not among the stored networks.
  storeKeys({ homeMesh: [] });
  AppGlobals.HOME_LIST = [{ uuid: 'home', name: 'Home', homes: [{ meshId: '8', password: '1', name: 'Garden' }] }];
  expect(nearbyNetworks(found)[0]).toEqual({ meshId: '8', name: 'Garden', saved });
});

test('the search for networks reports that Bluetooth is off', () => {
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  const page = new NetManagement({}, recordingNavigator());
  page.mount();
  page.unmount();
  expect(feedback.get().toast?.text).toBe('Please turn on bluetooth');
});
