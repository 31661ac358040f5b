import { requestPermissions } from '../platform/permissions';
import { ConfigStore } from './ConfigStore';
import { events } from './events';
import { RequestPermissionUtil } from './permissions';

const system = { version: 0 };
jest.mock('../platform/permissions', () => ({
  requestPermissions: jest.fn(),
  get systemVersion() {
    return system.version;
  },
}));
const platform = jest.mocked(requestPermissions);

const grant = (...granted: string[]) =>
  platform.mockImplementation(async names => new Set(names.filter(name => granted.some(end => name.endsWith(`.${end}`)))));
const flags = () => (['location', 'readWrite'] as const).filter(key => ConfigStore.getValue(key) === '1');

beforeEach(() => {
  platform.mockReset();
  for (const key of ['location', 'readWrite', 'read', 'coarseLocation', 'fineLocation', 'camera'] as const) ConfigStore.putValue(key, '0');
  RequestPermissionUtil.REQUEST_PERMISSION = false;
});

test.each<[string, number, string[], string[], boolean]>([
  ['Android 12 only needs the permission to scan', 31, ['BLUETOOTH_SCAN'], ['location'], true],
  ['Android 13 needs the permission to scan besides the location', 33, ['ACCESS_FINE_LOCATION'], [], false],
  ['Android 13 is satisfied with location and scan', 33, ['ACCESS_FINE_LOCATION', 'BLUETOOTH_SCAN'], ['location'], true],
  ['Android 10 needs more than the storage permission', 29, ['READ_EXTERNAL_STORAGE'], ['readWrite'], false],
  ['without any permission, none is stored as granted', 33, [], [], false],
])('%s', async (_name, version, granted, stored, mayRequest) => {
  system.version = version;
  grant(...granted);
  await RequestPermissionUtil.requestPermission();
  expect(flags()).toEqual(stored);
  expect(RequestPermissionUtil.REQUEST_PERMISSION).toBe(mayRequest);
});

test('the app requests only permissions that the Android version knows, after announcing the request', async () => {
  const order: string[] = [];
  const off = events.on('requst_permission', () => order.push('told'));
  const asked = async (version: number) => {
    system.version = version;
    platform.mockImplementation(async names => {
      order.push('asked');
      return new Set(names);
    });
    await RequestPermissionUtil.requestPermission();
    return platform.mock.lastCall![0].map(name => name.split('.').pop()!);
  };
  const storage = ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'];
  const location = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'];
  expect(await asked(22)).toEqual([...storage, ...location]);
  expect(await asked(29)).toEqual([...storage, 'CAMERA', 'BLUETOOTH', ...location]);
  expect(await asked(31)).toEqual([...storage, 'CAMERA', 'BLUETOOTH_SCAN', 'BLUETOOTH_ADVERTISE', 'BLUETOOTH_CONNECT', ...location]);
  expect(order.slice(0, 2)).toEqual(['told', 'asked']);
  off();
});

test('a refused permission ends the series of single requests, and a failing system grants nothing', async () => {
  grant('READ_EXTERNAL_STORAGE', 'ACCESS_COARSE_LOCATION');
  await RequestPermissionUtil.requestReadPermission();
  expect((['read', 'coarseLocation', 'fineLocation', 'camera'] as const).map(ConfigStore.getValue)).toEqual(['1', '1', '0', '0']);

  const failure = jest.spyOn(console, 'error').mockImplementation();
  platform.mockRejectedValue(new Error('no activity'));
  await RequestPermissionUtil.requestPermission();
  expect(flags()).toEqual([]);
  expect(failure).toHaveBeenCalled();
  failure.mockRestore();
});
