import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import { readHome } from '../../../core/homeDocuments';
import { settled, store } from '../../../home/cloudHome.fixture';
import { publishUnits } from '../../../home/lists/deviceLists';
import { bridge } from '../../../mesh/control/fakeMesh';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { DeleteDevices } from './DeleteDevices';

let home: JoinedHome;
let page: DeleteDevices;
const navigation = recordingNavigator();

beforeEach(async () => {
  home = await openJoinedHome();
  AppGlobals.JOIN_MESH = 1;
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  navigation.visited.splice(0);
});

afterEach(async () => {
  jest.useRealTimers();
  jest.restoreAllMocks();
  await home.close();
});

const recordsOf = (btAddr: string) => home.home.units.filter(({ bdAddr }) => bdAddr === btAddr);
const addressOf = (name: string) => home.home.units.find(record => record.name === name)!.bdAddr;

async function open(type?: string): Promise<void> {
  page = await home.open(new DeleteDevices({ type }, navigation));
  bridge.sent();
  home.arrived();
}

const items = () => page.state.rooms!.flatMap(room => room.items);

async function confirm(...names: string[]): Promise<void> {
  for (const name of names) page.tickItem(items().find(item => item.name === name)!);
  await page.confirm();
  if (page.isAsking.get()) void page.delete();
}

const answer = (btAddr: string, status = 0) =>
  events.emit('delete_all_device', { status, srcType: 2, addr: btAddr.split(':').reverse().map(byte => parseInt(byte, 16)) });

const results = () => Object.fromEntries([...page.state.run!.progress.get().results].map(([{ name }, result]) => [name, result]));
const toast = () => feedback.get().toast?.text;

test.each<[string | undefined, string]>([[undefined, 'light'], ['light', 'light'], ['curtain', 'curtain']])('for type %s the deletion page lists every %s, those without a room first', async (type, kind) => {
  const lone = home.home.units.find(({ appearanceType }) => appearanceType === kind)!;
  const deviceUnits = readHome('homeDeviceUnitGroups')!.deviceUnits;
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => controlId !== lone.bdAddr);
  store('homeDeviceUnitGroups', { deviceUnits: deviceUnits.map(unit => (unit.bdAddr === lone.bdAddr ? { ...unit, group: [0, 32, 31] } : unit)) });
  await open(type);
  const [whole, loose, ...rooms] = page.state.rooms!;
  expect([whole.isWhole, loose.name, loose.items.map(({ name, isOffline }) => [name, isOffline])[0]]).toEqual([true, 'Unallocated room device', [lone.name, expect.anything()]]);
  expect([...loose.items, ...rooms.flatMap(room => room.items)].every(item => item.kind === kind)).toBe(true);
  for (const item of rooms[0].items) page.tickItem(item);
  expect([whole, loose, rooms[0]].map(room => page.state.ticked.has(room.key))).toEqual([false, false, true]);
  page.tickRoom(whole);
  expect(page.chosenUnits).toHaveLength(items().length);
});

test('a lamp that comes into a ticked room is not deleted with it', async () => {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  const records = readHome('homeDeviceUnitGroups')!;
  const late = addressOf('Bed light');
  AppGlobals.ALL_DEVICES_UNITS = units.filter(({ controlId }) => controlId !== late);
  store('homeDeviceUnitGroups', { deviceUnits: records.deviceUnits.filter(({ bdAddr }) => bdAddr !== late) });
  await open();
  page.tickRoom(page.state.rooms!.find(({ isWhole }) => isWhole)!);
  const chosen = page.chosenUnits.length;
  AppGlobals.ALL_DEVICES_UNITS = units;
  store('homeDeviceUnitGroups', records);
  publishUnits();
  await settled();
  expect([items().length, page.chosenUnits.length]).toEqual([chosen + 1, chosen]);
});

test('devices keep their records if the phone loses the mesh while the deletion is being confirmed', async () => {
  await open();
  page.tickItem(items().find(({ name }) => name === 'Floor lamp')!);
  await page.confirm();
  Object.assign(AppGlobals, { JOIN_MESH: 0, ALL_DEVICES_UNITS: [] });
  events.emit('sync_server_data', undefined as never);
  await settled();
  await page.delete();
  await settled();
  expect([home.written(), toast()]).toEqual([[], 'Please join the network first']);
});

test('an online device keeps its records until it has left; a silent and a refusing one stay, and are tried again', async () => {
  await open();
  const [gone, silent, refusing] = ['Floor lamp', 'Light strip', 'Bed light'].map(addressOf);
  home.home.scenes[0].items = [gone, gone, silent].map(bdAddr => ({ ...home.home.scenes[0].items[0], destType: 'unit', bdAddr }));
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
  await confirm('Floor lamp', 'Light strip', 'Bed light');
  expect(bridge.sent().map(([name]) => name)).toEqual(['removeDevice', ...Array(3).fill(['deleteDevice', 'clearStoreDevice']).flat()]);
  expect([AppGlobals.LOADING_TYPE, AppGlobals.DELETE_ALL_TIME, home.written()]).toEqual([14, 10_000, []]);
  answer(gone);
  answer(refusing, 1);
  expect(results()).toEqual({ 'Floor lamp': 'done', 'Light strip': 'running', 'Bed light': 'failed' });
  jest.advanceTimersByTime(5000);
  jest.useRealTimers();
  await settled();
  expect([results(), page.state.run!.progress.get().isOver, AppGlobals.LOADING_TYPE]).toEqual([{ 'Floor lamp': 'done', 'Light strip': 'failed', 'Bed light': 'failed' }, true, -1]);
  expect([recordsOf(gone).length, home.home.scenes[0].items.map(({ bdAddr }) => bdAddr)]).toEqual([0, [silent]]);
  expect(items().map(({ name }) => name)).toEqual(expect.arrayContaining(['Light strip', 'Bed light']));

  expect(AppGlobals.DELETE_ALL_BTADDR).toEqual([gone]);

  // The answer arrives late, as an ordinary deletion event.
  events.emit('delete_device', silent);
  await settled();
  expect([recordsOf(silent), recordsOf(refusing).length, results()['Light strip']]).toEqual([[], 1, 'done']);

  // The time of a retry depends on the devices that are left.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
  void page.state.run!.start();
  expect(bridge.sent().filter(([name]) => name === 'deleteDevice')).toHaveLength(1);
  jest.advanceTimersByTime(10_000);
  jest.useRealTimers();
  await settled();
  expect(page.state.run!.progress.get().isOver).toBe(true);

  void page.state.run!.start();
  answer(refusing);
  await settled();
  expect([toast(), navigation.visited]).toEqual(['Successful operation', ['back']]);
});

test('without the mesh no device counts as offline, and no record is deleted', async () => {
  await open();
  const { bdAddr, name } = home.home.units.find(({ name }) => name === 'Floor lamp')!;
  AppGlobals.ALL_DEVICES_UNITS = [];
  Object.assign(PingUtil, { PING_STATUS: 0 });
  events.emit('sync_server_data', 1);
  await settled();
  AppGlobals.JOIN_MESH = 0;
  await confirm(name);
  expect([toast(), page.isAsking.get()]).toEqual(['Please join the network first', false]);
  AppGlobals.JOIN_MESH = 1;
  await confirm();
  await settled();
  expect([recordsOf(bdAddr).length, bridge.sent().filter(([call]) => call === 'deleteDevice').length]).toEqual([1, 1]);
});

test('offline devices are deleted at once with all their units, and stay if the server refuses', async () => {
  const { bdAddr } = home.home.units.find(({ unit, appearanceType }) => unit === 1 && appearanceType === 'light')!;
  const [name] = recordsOf(bdAddr).map(unit => unit.name);
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => controlId !== bdAddr);
  await open();
  await confirm();
  expect([toast(), page.isAsking.get()]).toEqual(['Please choose', false]);

  home.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'locked', times: 1 });
  await confirm(name);
  await settled();
  expect([toast(), navigation.visited, recordsOf(bdAddr).length > 1]).toEqual(['locked', [], true]);
  expect(page.chosenUnits.map(unit => unit.name)).toEqual(recordsOf(bdAddr).map(unit => unit.name));
  await confirm();
  await settled();
  expect([toast(), navigation.visited, recordsOf(bdAddr)]).toEqual(['Successful operation', ['back'], []]);
  expect(bridge.sent()).toEqual([]);
});
