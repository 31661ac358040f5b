import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import { forgetMesh } from '../../../core/lifetimes';
import { onLightsTab, onRoomPage } from '../../../home/replacing/replacementRules';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { setTransport } from '../../../mesh/transport/transport';
import { position } from '../../../platform/position';
import { Migration } from './Migration';

const old = { btAddr: 'AA:00:00:00:00:01', pid: 8, cid: 32771, apperanceType: 'light' as const };
const found = (btAddr: string, pid: number, apperance: number, cid = 32771) => ({ btAddr, pid, cid, apperance, level: 1, rssi: -50 });
const [SAME, LAMP, SWITCH, DRIVER] = [found('S', 8, 1984), found('L', 37, 1984), found('W', 82, 1218), found('D', 45, 1984)];

let bridge: RecordingBridge;
const leavePage: (() => void)[] = [];
const open = (way = onLightsTab) => new Migration({ addCleanup: ending => void leavePage.push(ending) }, way);

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  bridge = RecordingBridge.install();
  setTransport('bluetooth');
});

test.each([
  ['the lights tab, for a lamp', onLightsTab, 8, ['S', 'L', 'D']],
  ['the lights tab, for a load of a wall switch', onLightsTab, 27, ['W']],
  ['the lights tab, for a load of a wall switch that runs as a sensor', onLightsTab, 68, ['W']],
  ['the page of a room', onRoomPage, 8, ['S']],
  ['the page of a room, for a driver in another mode than a new one', onRoomPage, 81, ['D']],
])('%s: each possible replacement is listed once', (_, way, pid, offered) => {
  const migration = open(way);
  migration.ask({ ...old, pid });
  migration.search();
  for (const device of [SAME, LAMP, SWITCH, SAME, found('X', 83, 1218, 7), DRIVER]) events.emit('scan_data', device);
  expect(migration.scan.state.get().found.map(({ btAddr }) => btAddr)).toEqual(offered);
  migration.close();
});

test('with Bluetooth off, the user is told that it is needed, and nothing is searched', () => {
  setTransport('lan');
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  const migration = open();
  migration.ask(old);
  RemoteUtil.BLE_MANAGER_STATE = 'on';
  expect(migration.dialog.get()).toBe('tooFar');
});

test('nothing is replaced from afar, nor before one is chosen; and the scan ends with the page or the mesh', () => {
  const start = jest.fn();
  const migration = open({ ...onLightsTab, start });
  setTransport('cloud');
  migration.ask(old);
  expect(migration.dialog.get()).toBe('tooFar');

  setTransport('bluetooth');
  for (const leave of [forgetMesh, () => leavePage.forEach(end => end())]) {
    migration.ask(old);
    migration.search();
    events.emit('scan_data', LAMP);
    migration.confirm();
    expect(feedback.get().toast?.text).toBe('Please choose');
    bridge.sent();
    leave();
    expect([bridge.sent().map(([name]) => name), migration.dialog.get(), AppGlobals.IS_SCAN_DEVICE]).toEqual([['scanStopDevice'], undefined, false]);
    events.emit('scan_data', LAMP);
    expect(migration.scan.state.get().found).toEqual([]);
  }
  expect(start).not.toHaveBeenCalled();
});

test('a dead device that is alive again comes back by itself', () => {
  const start = jest.fn();
  const migration = open({ ...onLightsTab, start });
  migration.ask(old);
  migration.search();
  const returned = found(old.btAddr, old.pid, 1984);
  for (const device of [LAMP, returned, returned]) events.emit('scan_data', device);
  expect([start.mock.calls, migration.dialog.get()]).toEqual([[[old, returned]], undefined]);
});

test('the phone reads its location while the user chooses a replacement, for the new lamp\'s sunrise', async () => {
  Object.assign(AppGlobals, { LONGITUDE: 0, LATITUDE: 0 });
  jest.spyOn(position, 'read').mockResolvedValue({ longitude: 8, latitude: 50 });
  const migration = open();
  migration.ask(old);
  migration.search();
  await new Promise(setImmediate);
  migration.close();
  expect([AppGlobals.LONGITUDE, AppGlobals.LATITUDE]).toEqual([8, 50]);
});
