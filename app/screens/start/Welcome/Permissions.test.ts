import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { RequestPermissionUtil } from '../../../core/permissions';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { requestPermissions } from '../../../platform/permissions';
import { recordingNavigator } from '../../screen.fixture';
import { Permissions } from './Permissions';
import { Welcome } from './Welcome';

jest.mock('../../../platform/os', () => ({ ...jest.requireActual<object>('../../../platform/os'), isAndroid: true }));
jest.mock('../../../platform/permissions', () => ({ requestPermissions: jest.fn(), systemVersion: 33 }));

RecordingBridge.install();

test.each([
  ['an approximate location is enough', ['BLUETOOTH_SCAN', 'ACCESS_COARSE_LOCATION', 'READ_EXTERNAL_STORAGE'], 1],
  ['the search for Bluetooth devices is enough', ['BLUETOOTH_SCAN', 'READ_EXTERNAL_STORAGE'], 1],
  ['without either, the app keeps asking', ['READ_EXTERNAL_STORAGE'], 0],
])('%s', async (_, granted, times) => {
  jest.useFakeTimers();
  for (const flag of ['location', 'readWrite'] as const) ConfigStore.putValue(flag, '0');
  jest.mocked(requestPermissions).mockImplementation(async names => new Set(names.filter(name => granted.some(end => name.endsWith(end)))));
  const page = new Welcome({}, recordingNavigator());
  new Permissions(page).listen();
  const goesOn = jest.fn();
  const off = events.on('request_permissions', goesOn);
  await RequestPermissionUtil.requestPermission();
  await jest.advanceTimersByTimeAsync(5000);
  expect([goesOn.mock.calls.length, page.state.dialog]).toEqual([times, times ? undefined : 'permissions']);
  off();
  page.unmount();
  jest.useRealTimers();
});
