import { homeKitDevices } from '../../commands/homeKitDevices';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback } from '../../core/feedback';
import { store } from '../../home/cloudHome.fixture';
import { changeUnits } from '../../mesh/devices/units';
import { openJoinedHome, type JoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { SyncDevice } from './SyncDevice/SyncDevice';
import { SyncDeviceAndScene } from './SyncDeviceAndScene/SyncDeviceAndScene';
import { SyncScene } from './SyncScene';

let at: JoinedHome;
const navigator = recordingNavigator();

beforeEach(async () => {
  at = await openJoinedHome();
  navigator.visited.splice(0);
  const unit = { uid: 'u', systemType: 'air', onOff: true, mode: 2, windSpeed: 3, settingTemperature: 24, environmentTemperature: 25, versionType: 'system2', name: '' };
  store('homeAirSystemDevices', { airSystems: [{ ...unit, index: 2, airSystemName: 'Top_floor', groupId: 0 }, { ...unit, index: 3, airSystemName: 'Top_floor', groupId: 2 }] });
});
afterEach(async () => {
  jest.restoreAllMocks();
  await at.close();
});

const entry = (name: string, unit = '00') => at.home.devices.find(device => device.name === name)!.bdAddr.replaceAll(':', '') + unit;

/** Opens the picker with these entries, ticks rows and confirms. Resolves with the new entries. */
async function choose(data: string[], ...ticks: string[]): Promise<string[] | undefined> {
  let chosen: string[] | undefined;
  const page = await at.open(new SyncDevice({ data, callback: entries => void (chosen = entries) }, navigator));
  for (const name of ticks) {
    const [kind, row] = name.split(': ');
    const rooms = page.state.rooms!.filter(room => room.kind === kind);
    const room = rooms.find(known => known.name === row);
    if (room) page.tickRoom(room);
    else page.tickItem(rooms.flatMap(({ items }) => items.flatMap(item => [item, ...(item.members ?? [])])).find(known => known.name === row)!);
  }
  page.confirm();
  return chosen;
}

test('each lamp, group, group member, panel and air unit has one entry in HomeKit', async () => {
  const chosen = await choose([], 'light: Worktop 3', 'light: Ceiling', 'light: Reading lamp left', 'curtain: Curtain', 'air: 2(Top_floor)', 'air: 3(Top_floor)', 'switch: Kitchen switch');
  const entries = ['A0', entry('Worktop', '02'), entry('Reading lamp left'), entry('Curtain'), 'iraccs_Top_floor_2', 'iraccs_Top_floor_3', entry('Kitchen switch', 'FF')];
  expect(chosen?.sort()).toEqual(entries.sort());
});

test('a panel that the mesh does not reach has the same entry, and stands there once', async () => {
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name !== 'Door panel');
  expect(await choose([], 'switch: Living room')).toEqual([entry('Door panel', 'FF')]);
});

test('"All devices" adds all groups and lamps separately, even a lamp without a room', async () => {
  changeUnits(unit => (unit.name === 'Desk lamp' ? { ...unit, group: [0] } : unit));
  const chosen = await choose([], 'light: All devices');
  expect(chosen).toEqual(expect.arrayContaining(['A0', 'A1', entry('Desk lamp'), entry('Floor lamp')]));
  expect(chosen).not.toContain('00');
});

test('entries that no row shows are kept, unless their device has left the home', async () => {
  const unlisted = ['iraccs_Top_floor_3', '100', 'later form', entry('Kitchen sensor')];
  store('homeGroup', { groups: [...at.home.groups, { ...at.home.groups.at(-1)!, groupId: 256, name: 'Empty' }] });
  expect(await choose([entry('Floor lamp'), ...unlisted, 'A9', 'C82B99999999FF', 'iraccs_Gone_1'], 'light: Floor lamp')).toEqual(expect.arrayContaining(unlisted));
  expect(await choose([entry('Floor lamp'), 'A9', 'C82B99999999FF', 'iraccs_Gone_1'])).toEqual([entry('Floor lamp')]);
});

test('without a list of scenes the choice stays as it was', async () => {
  const callback = jest.fn();
  const choice = () => at.open(new SyncScene({ data: ['scene_1', 'scene_9'], callback }, navigator));
  at.installation.faults.push({ route: '/api-home/v5/homes/lakeside/scenes', kind: 'error' });
  (await choice()).confirm();
  expect([callback.mock.calls, navigator.visited]).toEqual([[], ['back']]);
  at.installation.faults.length = 0;
  const page = await choice();
  page.tick(2);
  page.confirm();
  expect(callback.mock.calls).toEqual([[['scene_1', 'scene_2']]]);
});

test('"Done" writes only what the user has changed, and nothing before the list was read', async () => {
  const lists: [told: string[] | undefined, now: string[]] = [undefined, ['A1', 'scene_4', 'A0', 'scene_1']];
  let written: string[] | undefined;
  jest.spyOn(homeKitDevices, 'read').mockImplementation(async () => lists[0]);
  jest.spyOn(homeKitDevices, 'change').mockImplementation(async edit => (written = edit(lists[1])));
  const unread = await at.open(new SyncDeviceAndScene({}, navigator));
  unread.chooseDevices();
  await unread.done();
  expect([written, navigator.visited, feedback.get().toast?.text]).toEqual([undefined, [], expect.stringContaining('powered properly')]);

  lists[0] = ['A1', '05', 'A0', 'scene_1'];
  const page = await at.open(new SyncDeviceAndScene({}, navigator));
  page.setState({ devices: ['A0', '05', 'A2'] });
  await page.done();
  // Meanwhile another user has removed group 5 and added a scene.
  expect([written, navigator.visited]).toEqual([['A0', 'A2', 'scene_4', 'scene_1'], ['back']]);
});
