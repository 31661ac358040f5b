import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { LoginStatus } from '../../core/conditions';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { chooseLanguage } from '../../core/language';
import { forgetMesh } from '../../core/lifetimes';
import { mainFrame } from '../../core/mainFrame';
import { storeHome, storeKeys } from '../../core/store.fixture';
import { HomeMeshService } from '../../home/transports/HomeMeshService';
import { bridge, unit } from '../../mesh/control/fakeMesh';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { openHome, openPage, rest } from '../lights/tiles/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { addingMenu } from './addingMenu';
import { CurtainsTab } from './DeviceTab';

const curtain = (controlId: string, room: number) => unit({ controlId, name: controlId, group: [32, room], apperanceType: 'curtain', appId: 1 });
const room = (groupId: number, name: string) => ({ groupId, name, groupType: 'curtainGroupType', sort: groupId });
const rooms = { groups: [room(32, 'All'), room(33, 'Study'), room(34, 'Attic')] };

let page: CurtainsTab;

async function open(): Promise<void> {
  page = await openPage(new CurtainsTab({}, recordingNavigator()));
}

beforeEach(() => {
  jest.spyOn(HomeMeshService, 'getHomeMeshList').mockResolvedValue({ error: 'none' });
  jest.spyOn(GroupService, 'getGroupList').mockResolvedValue({ error: 'none' });
  openHome([curtain('BB:00:00:00:00:00', 33), curtain('CC:00:00:00:00:00', 34)]);
  storeHome('home', { homeGroup: rooms });
  storeKeys({ homeUid: 'home', using: '1001' });
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner', LIGHT_ROOM_ID: 0 });
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
});
afterEach(() => {
  page.unmount();
  forgetMesh();
  jest.restoreAllMocks();
});

test.each([
  ['nothing yet', 0, false, 'Study'], ['a room', 2, false, 'Attic'], ['all devices', 0, true, 'All devices'],
])('the tab opens on what was chosen on the lights tab: %s', async (_, lightRoom, isAllChosen, name) => {
  AppGlobals.LIGHT_ROOM_ID = lightRoom;
  mainFrame.isAllChosen = isAllChosen;
  await open();
  mainFrame.isAllChosen = false;
  expect(page.state.roomName).toBe(name);
});

test('a load fault alerts up to four times, even while sorting, but only on the visible tab', async () => {
  await open();
  page.sorting.start();
  const report = () => {
    events.emit('hard_fault', { opcode: 0, data: [64], srcType: 2, addr: [0, 0, 0, 0, 0, 0xbb] });
    const { dialog } = page.state;
    page.closeDialog();
    return dialog;
  };
  expect([report(), report(), report(), report(), report()]).toEqual(['loadFault', 'loadFault', 'loadFault', 'loadFault', undefined]);
  events.emit('custom_tab_bar', 2);
  expect(report()).toBeUndefined();
});

test('following a load fault from the page of a room returns to the main page', async () => {
  await open();
  const { visited } = page.navigation as ReturnType<typeof recordingNavigator>;
  page.openRoom({ roomId: 33, name: 'Study', apperanceType: 'curtain' });
  page.blur();
  events.emit('hard_fault', { opcode: 0, data: [64], srcType: 2, addr: [0, 0, 0, 0, 0, 0xbb] });
  page.followFault();
  expect(visited).toEqual(['RoomDevice', 'Main']);
});

test('without a list of rooms all curtains show, and the first room opens once the list arrives', async () => {
  ConfigStore.putValue(homeKey('home', 'homeGroup'), '');
  await open();
  expect(page.state.rows).toMatchObject([{ roomId: -1 }]);
  page.choosePage(1);
  await rest();
  expect([page.addingRoom.groupId, page.state.tiles.length]).toEqual([32, 2]);
  storeHome('home', { homeGroup: rooms });
  events.emit('sync_server_data', 1);
  page.choosePage(0);
  await rest();
  expect([page.state.roomName, page.state.tiles.length]).toEqual(['Study', 1]);
});

test('rooms that the server refused are loaded when the tab is shown again', async () => {
  ConfigStore.putValue(homeKey('home', 'homeGroup'), '');
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_IN;
  await open();
  jest.mocked(GroupService.getGroupList).mockResolvedValue(rooms as never);
  events.emit('custom_tab_bar', page.tabNumber);
  await rest();
  expect(page.state.roomName).toBe('Study');
});

test('a room that is renamed while the devices are still being asked has its new name', async () => {
  await open();
  PingUtil.PING_STATUS = 0;
  AppGlobals.ALL_DEVICES_NUM = 9;
  storeHome('home', { homeGroup: { groups: [room(33, 'Library')] } });
  events.emit('create', HomeChange.GROUPS);
  await rest();
  expect(page.state.roomName).toBe('Library');
});

test('a user who was removed from the home no longer sees its rooms', async () => {
  await open();
  expect(page.state.roomName).toBe('Study');
  storeKeys({ homeUid: '0', using: '0' });
  events.emit('create', HomeChange.GONE);
  expect(page.state).toMatchObject({ roomName: 'All devices', rooms: [], tiles: [] });
});

test('the title is translated even without a home', async () => {
  storeKeys({ homeUid: '0', using: '0' });
  await open();
  await chooseLanguage(3);
  events.emit('setLanguage', 3);
  expect(page.state.roomName).toBe('全部裝置');
  await chooseLanguage(2);
});

test('pull to refresh pings only the devices that are shown', async () => {
  await open();
  const asked = () => {
    page.refresh();
    return bridge.sent();
  };
  expect(asked()).toEqual([['pingGroup', 33]]);
  page.choosePage(1);
  expect(asked()).toEqual([['pingGroup', 32]]);
});

test('after the help for adding a device, the menu for adding is open', async () => {
  await open();
  const opened = jest.spyOn(page.navigation, 'navigate');
  addingMenu(page).at(-1)!.onPress();
  const [route, params] = opened.mock.lastCall as unknown as [string, { callback: () => void }];
  params.callback();
  expect([route, page.adding.state.get().step]).toEqual(['Help', 'menu']);
});
