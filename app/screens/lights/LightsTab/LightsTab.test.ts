import { GroupService } from '../../../cloud/services/GroupService';
import { DeviceUtil } from '../../../cloud/services/DeviceUtil';
import { SortSyncService } from '../../../cloud/services/SortSyncService';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { HomeChange } from '../../../core/HomeChange';
import { readHome } from '../../../core/homeDocuments';
import { forgetMesh } from '../../../core/lifetimes';
import { mainFrame } from '../../../core/mainFrame';
import { storeHome, storeKeys } from '../../../core/store.fixture';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { bridge, unit } from '../../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { replaceUnits } from '../../../mesh/devices/unitStates';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { setTransport } from '../../../mesh/transport/transport';
import { network } from '../../../platform/network';
import { recordingNavigator } from '../../screen.fixture';
import { levelTile, toggleShown } from '../tiles/control';
import { address, openHome, openPage, rest, toast } from '../tiles/home.fixture';
import { tileState, wholeRoom } from '../tiles/tileState';
import type { LightTile } from '../tiles/types';
import { LightsTab } from './LightsTab';

const MUSIC = { pid: 161 };
const WELMORA = { pid: 107, cid: 32778 };
const ALL_UNITS = AppGlobals.UNIT_MASK_ALL;

/** A lamp in room 1, dimmable, and the server's record of it. */
const lamp = (name: string, own: Partial<DeviceUnitRecord> = {}): DeviceUnitRecord =>
  unit({ controlId: address(name), name, group: [0, 1], isLevel: true, ...own });

let page: LightsTab;
const navigation = recordingNavigator();
const opened = () => navigation.visited.splice(0);
const tile = (name: string) => page.state.tiles.find(shown => shown.name === name)!;
const levelOf = (shown: LightTile) => {
  const { onOff, level } = tileState(shown);
  return onOff ? level : 'off';
};
const levels = () => Object.fromEntries(page.state.tiles.map(shown => [shown.name, levelOf(shown)]));
const whole = () => wholeRoom(page.state.units);

async function open(units: DeviceUnitRecord[], silent = 0): Promise<void> {
  openHome(units, silent);
  page = await openPage(new LightsTab({}, navigation));
}

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValue({ error: 'none' });
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  storeKeys({ homeUid: 'home', using: 'home' });
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner', LAST_TOUCH_TIME: 0, LIGHT_ROOM_ID: 0 });
  setTransport('bluetooth');
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS = false;
});
afterEach(() => {
  page.unmount();
  forgetMesh();
  toast();
  opened();
  jest.restoreAllMocks();
});

test('switching a lamp needs the mesh and the lamp online; a group is switched even with offline lamps', async () => {
  await open([lamp('A'), lamp('B', { group: [0, 1, 160] }), lamp('C', { group: [0, 1, 160] }), lamp('D')], 2);
  const offline = tile('D');
  toggleShown(offline, 'icon');
  expect([toast(), bridge.sent(), tile('D')]).toEqual(['Device is offline', [], offline]);
  expect(tile('Spots').isLine).toBe(0);
  toggleShown(tile('Spots'), 'icon');
  expect([toast(), bridge.sent()[0].slice(0, 3), tileState(tile('Spots')).onOff]).toEqual([undefined, ['onoffSetWithAutoGroup', 160, true], true]);
  AppGlobals.JOIN_MESH = 0;
  toggleShown(offline, 'icon');
  expect([toast(), bridge.sent()]).toEqual(['Please join the network first', []]);
});

test('the tab doesn\'t react to device updates before it is opened for the first time', async () => {
  mainFrame.tab = 1;
  await open([lamp('A')]);
  expect([page.isInFront, page.state.tiles.map(({ name }) => name)]).toEqual([false, expect.arrayContaining(['A'])]);
  replaceUnits([lamp('A'), lamp('B')]);
  events.emit('devices_change', 1);
  await rest();
  expect(tile('B')).toBeUndefined();
  events.emit('custom_tab_bar', 2);
  await rest();
  expect([page.isInFront, tile('B')?.name]).toEqual([true, 'B']);
  mainFrame.tab = 0;
});

test('while the first ping runs, lamps count as online and can be switched, but nothing is configured', async () => {
  await open([lamp('A'), lamp('P', { apperanceType: 'switch', pid: 16 })], 1);
  PingUtil.PING_STATUS = 0;
  AppGlobals.ALL_DEVICES_NUM = 2;
  page.room.reload();
  await rest();
  expect(page.state.tiles.map(({ isLine }) => isLine)).toEqual([1, 1]);
  toggleShown(tile('A'), 'icon');
  expect(bridge.sent()).toHaveLength(1);
  page.openSwitch(tile('P'));
  expect([opened(), toast()]).toEqual([[], 'Data synchronization, try again later']);
  // After the ping, devices that haven't answered are offline.
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  events.emit('devices_change', 1);
  await rest();
  expect(tile('P').isLine).toBe(0);
  page.openSwitch(tile('P'));
  expect(opened()).toEqual(['SwitchSetting']);
});

test.each<[string, Partial<DeviceUnitRecord>, 'icon' | 'strip', boolean, string, number | undefined]>([
  ['a lamp', {}, 'icon', false, 'onoffSetWithAuto', 0],
  ['the music lamp by its icon', WELMORA, 'icon', false, 'onoffSetWithAuto', ALL_UNITS],
  ['the music lamp by its strip', WELMORA, 'strip', false, 'onoffSetWithAuto', 0],
  ['the music lamp by its strip, with a load fault', WELMORA, 'strip', true, 'onoffSetWithAuto', ALL_UNITS],
  ['a music controller by its icon', MUSIC, 'icon', false, 'vendorSend', undefined],
  ['a music controller by its strip', MUSIC, 'strip', false, 'onoffSetWithAuto', 0],
])('%s is switched in its own way', async (_, own, from, isHard, call, index) => {
  await open([lamp('A', own)]);
  toggleShown({ ...tile('A'), isHard } as LightTile, from);
  const [sent] = bridge.sent();
  expect(sent[0]).toBe(call);
  if (index !== undefined) expect(sent[2]).toBe(index);
  expect(tileState(tile('A')).onOff).toBe(true);
});

test('a drag sends at most one level every 200 ms, and always the last one', async () => {
  await open([lamp('A', { onOff: true, level: 40 }), lamp('B', { onOff: true, level: 60 })]);
  const clock = jest.spyOn(Date, 'now');
  const moves = [[0, 41], [150, 45], [201, 50], [350, 60], [402, 70]];
  for (const [ms, level] of moves) {
    clock.mockReturnValue(1_000_000 + ms);
    levelTile(tile('A'), level, 0);
  }
  expect(levels()).toEqual({ A: 40, B: 60 });
  levelTile(tile('A'), 80, 1);
  clock.mockRestore();
  const percent = (level: number) => 655 * level;
  expect(bridge.sent().map(([, , , level]) => level)).toEqual([50, 70, 80].map(percent));
  expect([levels(), whole().allValue, AppGlobals.LAST_TOUCH_TIME]).toEqual([{ A: 80, B: 60 }, 80, 0]);
  levelTile(tile('A'), 0, 1);
  expect([levels(), whole().allValue]).toEqual([{ A: 'off', B: 60 }, 60]);
});

test('full control switches the online lamps of a room, or the whole home', async () => {
  await open([lamp('A', { onOff: true, level: 40 }), lamp('B'), lamp('C', { group: [0, 2], onOff: true, level: 90 }), lamp('D')], 1);
  page.toggleAll();
  expect([levels(), whole()]).toMatchObject([{ A: 'off', B: 'off', D: 'off' }, { allValue: 0, allOnOff: false }]);
  page.levelAll(30, 1);
  expect([levels(), whole()]).toMatchObject([{ A: 30, B: 30, D: 'off' }, { allValue: 30, allOnOff: true }]);
  page.chooseRoom({ groupId: 0, name: 'All devices' });
  await rest();
  expect(page.state.rows.map(({ name }) => name)).toEqual(['Study', 'Attic']);
  bridge.sent();
  page.toggleAll();
  page.toggleAll();
  expect(bridge.sent().map(call => call.slice(1, 3))).toEqual([[0, false], [0, true]]);
});

test('the tab is not updated while hidden, and catches up when it is shown again', async () => {
  await open([lamp('A')]);
  const found = async (...names: string[]) => {
    replaceUnits(names.map(name => lamp(name)));
    events.emit('devices_change', 1);
    await rest();
    return page.state.tiles.length;
  };
  expect(await found('A', 'B')).toBe(2);
  events.emit('custom_tab_bar', 3);
  expect(await found('A', 'B', 'C')).toBe(2);
  events.emit('custom_tab_bar', 2);
  await rest();
  expect(page.state.tiles.length).toBe(3);

  page.openColourOfAll();
  page.blur();
  expect(await found('A')).toBe(3);
  page.focus();
  await rest();
  expect(page.state.tiles.length).toBe(1);

  page.unmount();
  expect(await found('A', 'B')).toBe(1);
});

const rooms = (...ids: number[]) => {
  const data = ids.map(groupId => ({ groupId, name: `Room ${groupId}` }));
  events.emit('light_rooms', { room: data.map(({ name }) => name), ids, data });
};

test('after a change of home the tab opens on the first room, and shows no empty room before it is read', async () => {
  await open([lamp('A'), lamp('B', { group: [0, 2] })]);
  page.chooseRoom({ groupId: 9, name: 'Cellar' });
  expect([page.state.isRead, page.state.tiles]).toEqual([true, []]);
  const giveUp: (() => void)[] = [];
  jest.spyOn(ServerUtil, 'loadHomeUnits').mockImplementation(() => new Promise(resolve => giveUp.push(resolve)));
  jest.spyOn(GroupService, 'getGroupList').mockResolvedValue({ error: 'none' });
  storeHome('home', { homeGroup: undefined, homeDeviceUnitGroups: undefined });
  events.emit('create', HomeChange.SWITCHED);
  expect([page.state.isRead, page.state.roomName]).toEqual([false, 'All devices']);
  rooms(0);
  await rest();
  rooms(1, 2, 0);
  giveUp[0]();
  await rest();
  expect([page.state.roomId, page.state.tiles.map(({ name }) => name)]).toEqual([1, ['A']]);
});

test('a room without known lamps only counts as empty once the server has answered', async () => {
  await open([lamp('A')], 1);
  let answer = () => {};
  jest.spyOn(ServerUtil, 'loadHomeUnits').mockReturnValue(new Promise(resolve => (answer = resolve)));
  storeHome('home', { homeDeviceUnitGroups: undefined });
  jest.useFakeTimers();
  page.chooseRoom({ groupId: 2, name: 'Attic' });
  await jest.advanceTimersByTimeAsync(10_000);
  jest.useRealTimers();
  expect([page.state.isRead, page.state.tiles]).toEqual([false, []]);
  answer();
  await rest();
  expect(page.state.isRead).toBe(true);
});

test('the chosen room stays while the home has it', async () => {
  await open([lamp('A')]);
  page.chooseRoom({ groupId: 2, name: 'Attic' });
  rooms(1, 2, 0);
  await rest();
  expect([page.state.roomId, page.state.roomName, AppGlobals.LIGHT_ROOM_ID]).toEqual([2, 'Room 2', 2]);
  rooms(1, 0);
  await rest();
  expect(page.state.roomId).toBe(1);
  events.emit('change_curtain_room', { groupId: 32, name: 'All devices' });
  await rest();
  expect(page.state.roomId).toBe(0);
});

test('choosing a room shows its number of lamps, but never over another page', async () => {
  await open([lamp('A'), lamp('B')]);
  page.chooseRoom({ groupId: 1, name: 'Study' });
  await rest();
  expect(toast()).toBe('2');
  // From the menu of another tab.
  page.choosePage(1);
  events.emit('add_device_room', { groupId: 1, apperanceType: 'light' });
  await rest();
  expect([page.state.tabIndex, page.adding.state.get().step, toast()]).toEqual([0, 'found', undefined]);
  page.adding.close();
  page.chooseRoom({ groupId: 0, name: 'All devices' });
  await rest();
  events.emit('custom_tab_bar', 3);
  events.emit('change_curtain_room', { groupId: 33, name: 'Study' });
  await rest();
  expect([page.state.roomId, toast()]).toEqual([1, undefined]);
  // Another language gives the pages other names, which brings the first one back.
  page.choosePage(0);
  await rest();
  expect(toast()).toBeUndefined();
});

test('a visitor, who has no records of the home, sees no load that its owner has hidden', async () => {
  Object.assign(AppGlobals, { AUTHORITY: 'visiter', VISITER_ROOMS: [{ roomId: 1, name: 'Study', groups: [], sort: 0 }] });
  await open([lamp('A'), lamp('B', { group: [] })]);
  page.chooseRoom({ groupId: 0, name: 'All devices' });
  await rest();
  expect(page.state.rows.map(({ name }) => name)).toEqual(['Study']);
  AppGlobals.VISITER_ROOMS = [];
});

test('sorting and the dialog of a lamp end when the home changes', async () => {
  await open([lamp('A'), lamp('B')]);
  page.sorting.start();
  events.emit('create', 1);
  expect(page.state.sorted).toBeUndefined();
  await page.menu.open(tile('A'));
  page.menu.askToDelete();
  events.emit('create', 6);
  expect(page.state.dialog).toBeUndefined();
});

test('lamps deleted elsewhere disappear from the room, even while it is being sorted', async () => {
  await open([lamp('A'), lamp('B'), lamp('C')]);
  page.sorting.start();
  for (const name of ['B', 'C']) events.emit('delete_device', address(name));
  const names = (tiles: LightTile[] = []) => tiles.filter(({ isGroup }) => !isGroup).map(({ name }) => name);
  expect([names(page.state.sorted), names(page.state.tiles)]).toEqual([['A'], ['A']]);
});

test('the menu of a group closes when somebody else deletes the group', async () => {
  await open([lamp('A'), lamp('B', { group: [0, 1, 160] }), lamp('C', { group: [0, 1, 160] })]);
  await page.menu.open(page.state.tiles.find(({ isGroup }) => isGroup)!);
  const dialogs = [page.state.dialog];
  const { groups } = readHome('homeGroup')!;
  storeHome('home', { homeGroup: { groups: groups.filter(({ groupId }) => groupId !== 160) } });
  events.emit('home_group', { resourceType: 'Group', action: 'delete', groupId: 160 });
  expect([...dialogs, page.state.dialog]).toEqual(['tileMenu', undefined]);
});

test('a new group and the new name of the room show when somebody else has made them, also when the notice names another group', async () => {
  await open([lamp('A', { group: [0, 1, 161] }), lamp('B', { group: [0, 1, 161] }), lamp('C')]);
  const { groups } = readHome('homeGroup')!;
  const renamed = groups.map(group => (group.groupId === 1 ? { ...group, name: 'Nest' } : group));
  storeHome('home', { homeGroup: { groups: [...renamed, { ...groups.at(-1)!, groupId: 161, name: 'Corner' }] } });
  events.emit('home_group', { resourceType: 'Group', action: 'update', groupId: 160 });
  await rest();
  expect([page.state.roomName, ...page.state.tiles.map(({ name }) => name).sort()]).toEqual(['Nest', 'C', 'Corner']);
});

test('an order and a name that somebody else has given show at once', async () => {
  await open([lamp('A'), lamp('B')]);
  const { deviceUnits } = readHome('homeDeviceUnitGroups')!;
  storeHome('home', { homeDeviceUnitGroups: { deviceUnits: deviceUnits.map(record => ({ ...record, name: `${record.name}!`, sort: 2 - record.sort })) } });
  events.emit('home_device_unit_group', { resourceType: 'DeviceUnit', action: 'update' });
  expect(page.state.tiles.map(({ name }) => name)).toEqual(['B!', 'A!']);
});

test('the menu needs rights, and deleting needs a local connection and all lamps of a group online', async () => {
  await open([lamp('A'), lamp('B', { group: [0, 1, 160] }), lamp('C', { group: [0, 1, 160] })], 1);
  AppGlobals.AUTHORITY = 'user';
  await page.menu.open(tile('A'));
  expect(page.state.dialog).toBeUndefined();
  AppGlobals.AUTHORITY = 'owner';
  await page.menu.open(tile('Spots'));
  expect(page.state.dialog).toBe('tileMenu');
  page.menu.askToDelete();
  expect([page.state.dialog, toast()]).toEqual([undefined, 'There are offline devices in the group, please check! ']);
  setTransport('cloud');
  await page.menu.open(tile('A'));
  page.menu.askToDelete();
  expect([page.state.dialog, toast()]).toEqual([undefined, 'Remote connection does not support configuration']);
});

test('a user who has lost the right to change the home can neither delete a lamp nor save the order', async () => {
  await open([lamp('A'), lamp('B')]);
  const saved = jest.spyOn(SortSyncService, 'deviceGroupSceneSort').mockResolvedValue({});
  await page.menu.open(tile('A'));
  page.menu.askToDelete();
  bridge.sent();
  AppGlobals.AUTHORITY = 'user';
  await page.menu.confirmDelete();
  page.sorting.start();
  await page.sorting.save();
  expect([bridge.sent(), saved.mock.calls, page.state.sorted?.length]).toEqual([[], [], 2]);
});

test('the question before a deletion names all lamps of the device', async () => {
  await open([lamp('A'), lamp('A', { index: 1, name: 'A2' }), lamp('B')]);
  await page.menu.open(tile('A2'));
  expect(page.menu.deletedNames).toBe('A2, A');
});

test('a lamp that comes online while its deletion is being confirmed is removed from the mesh too', async () => {
  const lamps = [lamp('A'), lamp('B')];
  await open(lamps, 1);
  await page.menu.open(tile('B'));
  page.menu.askToDelete();
  replaceUnits(lamps);
  events.emit('devices_change', 1);
  await page.menu.confirmDelete();
  expect(bridge.sent().map(([name]) => name)).toContain('deleteDevice');
});

test('a lamp keeps its records if the phone loses the mesh while the deletion is being confirmed', async () => {
  await open([lamp('A')]);
  const forgotten = jest.spyOn(DeviceUtil, 'deleteDevice').mockResolvedValue({});
  await page.menu.open(tile('A'));
  page.menu.askToDelete();
  AppGlobals.JOIN_MESH = 0;
  replaceUnits([]);
  events.emit('mesh_status', 0);
  await rest();
  await page.menu.confirmDelete();
  expect([forgotten.mock.calls, toast()]).toEqual([[], 'Please join the network first']);
});

test('a short circuit alerts in any room, and marks the lamp until it has been quiet for a while', async () => {
  await open([lamp('A'), lamp('BB', { group: [0, 2], appId: 1 })]);
  jest.useFakeTimers({ now: 1_000_000_000 });
  const report = () => {
    page.closeDialog();
    events.emit('hard_fault', { opcode: 0, data: [64], srcType: 2, addr: [0, 0, 0, 0, 0, 0xbb] });
    return page.state.dialog;
  };
  const isMarkedAfter = async (seconds: number) => {
    await jest.advanceTimersByTimeAsync(seconds * 1000);
    return tile('BB').isHard;
  };
  page.sorting.start();
  expect(report()).toBeUndefined();
  page.sorting.stop();
  expect(report()).toBe('loadFault');
  expect(page.faultAlerts.fault).toEqual({ hardName: 'BB', hardRoomId: 2, hardRoomName: 'Attic' });
  // The user reads for longer than a mark lasts.
  await jest.advanceTimersByTimeAsync(20_000);
  page.faultAlerts.follow();
  expect([await isMarkedAfter(6), page.state.roomName]).toEqual([true, 'Attic']);
  expect([report(), report(), report(), report()]).toEqual(['loadFault', 'loadFault', 'loadFault', undefined]);
  // The marks are looked through every 15 s; 9 s of silence are too few.
  expect([await isMarkedAfter(9), await isMarkedAfter(14), await isMarkedAfter(1)]).toEqual([true, true, false]);
  expect(report()).toBe('loadFault');
  events.emit('custom_tab_bar', 1);
  expect(report()).toBeUndefined();
  jest.useRealTimers();
});
