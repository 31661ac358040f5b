import { HomeApiV5Table } from '../../../cloud/services/HomeApiV5Table';
import { AppGlobals } from '../../../core/AppGlobals';
import { Screen } from '../../../core/Screen';
import type { DeviceRecord } from '../../../core/types/cloud';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { isWithoutDevices } from '../../../home/transports/storedHome';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { recordingNavigator } from '../../screen.fixture';
import type { HomeListRow } from '../homeList';
import { FoundHomes } from './FoundHomes';

const rest = () => new Promise(resolve => setTimeout(resolve));

let bridge: RecordingBridge;
let page: Screen<object>;
let rows: HomeListRow[];

function scan(): void {
  bridge = RecordingBridge.install();
  page = new (class extends Screen<object> { state = {}; })({}, recordingNavigator());
  page.mount();
  rows = [];
  const found = new FoundHomes(page, shown => (rows = shown), () => {});
  found.listen();
  found.scan();
}

afterEach(() => {
  page.unmount();
  jest.restoreAllMocks();
  AppGlobals.HOME_LIST = [];
});

test('homes nearby are looked up in parallel, and listed in the order in which they were found', async () => {
  scan();
  const answers = new Map<string, () => void>();
  jest.spyOn(HomeMeshService, 'getMeshList').mockImplementation((_, meshId) => new Promise(resolve => {
    const homeUid = meshId === '0009' ? 'villa' : 'hotel';
    answers.set(meshId, () => resolve({ meshs: [{ uid: `mesh ${meshId}`, homeUid, meshId, pwd: '1', name: meshId }] }));
  }));
  const names = jest.spyOn(HomeMeshService, 'getHome').mockImplementation(uid => Promise.resolve({ uid, name: uid }));
  bridge.report('onHomeidFound', ['3101', '9', '3102'].map(homeid => ({ homeid, name: '', centralAddr: 'AA:01' })));
  for (const meshId of ['3102', '0009', '3101']) answers.get(meshId)!();
  await rest();
  expect(rows.map(({ name, meshs }) => [name, meshs.map(({ meshId }) => meshId)])).toEqual([['hotel', ['3101', '3102']], ['villa', ['0009']]]);
  expect(names).toHaveBeenCalledTimes(2);
});

test('without the server, only the account\'s own homes nearby are listed', async () => {
  AppGlobals.HOME_LIST = [{ uuid: 'villa', name: 'Villa', homes: [{ meshId: '9', password: '1', name: 'Area' }] }];
  jest.spyOn(HomeMeshService, 'getMeshList').mockResolvedValue({ error: 'Please check the network!', failure: 'offline' });
  scan();
  bridge.report('onHomeidFound', ['3101', '9'].map(homeid => ({ homeid, name: '', centralAddr: 'AA:01' })));
  await rest();
  expect(rows).toMatchObject([{ uuid: 'villa', name: 'Villa', meshs: [{ meshId: '9', pwd: '1' }] }]);
});

test('homes without devices are listed although no phone can find them nearby, the newest being checked first', async () => {
  const home = (uuid: string, meshId: string) => ({ uuid, name: uuid, homes: [{ meshId, password: '1', name: 'Area' }] });
  AppGlobals.HOME_LIST = [home('hotel', '9'), home('new', '10'), home('unfinished', '11')];
  AppGlobals.HOME_LIST[2].homes = [];
  const devices = jest.spyOn(HomeApiV5Table, 'deviceList').mockImplementation(async ({ homeUid }) => ({ devices: homeUid === 'hotel' ? [{} as DeviceRecord] : [] }));
  scan();
  await rest();
  expect([rows.map(({ name }) => name), devices.mock.calls.length]).toEqual([['new'], 2]);
  AppGlobals.UUID = 'new';
  expect(isWithoutDevices()).toBe(true);

  // Someone else has added a lamp there: now the phone has to join it.
  devices.mockResolvedValue({ devices: [{} as DeviceRecord] });
  scan();
  await rest();
  expect([rows, isWithoutDevices()]).toEqual([[], false]);

  const asked: string[] = [];
  devices.mockImplementation(({ homeUid }) => (asked.push(String(homeUid)), new Promise(() => {})));
  AppGlobals.HOME_LIST = Array.from({ length: 100 }, (_, i) => home(`home ${i}`, `${i}`));
  scan();
  expect([asked[0], asked.length < 6]).toEqual(['home 99', true]);
});
