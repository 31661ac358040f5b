import { fireEvent, render, screen } from '@testing-library/react-native';
import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { storeKeys } from '../../../core/store.fixture';
import type { HomeNetItem, QuickOperationItem } from '../../../core/types/home';
import { type CloudHomeFixture, hear, openCloudHome, settled } from '../../../home/cloudHome.fixture';
import { unit } from '../../../mesh/control/fakeMesh';
import { RecordingBridge } from '../../../mesh/QxBleApi/recording';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { setTransport } from '../../../mesh/transport/transport';
import { network } from '../../../platform/network';
import { position } from '../../../platform/position';
import { Dialogs } from './Dialogs';
import { HomeTab } from './HomeTab';
import { quickIcon } from './pictures';
import { QuickTile } from './QuickTile';
import { quickTileState, type ControlTile } from './Tiles';

const LAMP = 'C8:2B:03:E9:00:02';

const tile = (fields: Partial<ControlTile> = {}): ControlTile => ({
  quickId: LAMP, index: 0, name: 'Lamp', onOff: false, isHsl: false, isCtl: false, isLevel: false, isGroup: false, apperanceType: 'light', appId: 0, isLine: true, ...fields,
}) as ControlTile;

let at: CloudHomeFixture;
let bridge: RecordingBridge;
let page: HomeTab;
const navigate = jest.fn();
const isOnline = jest.spyOn(network, 'state');

const opened = () => navigate.mock.calls.splice(0).map(([route]) => route);
const toast = () => {
  const text = feedback.get().toast?.text;
  hideToast();
  return text;
};
const sent = () => bridge.sent().map(([name]) => name);

beforeEach(async () => {
  at = await openCloudHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, LOGIN_STATUS: 2, MOVE_HOME: `${AppGlobals.BASE_URL}api/homeUser/v1/move`, ADD_ALL_ROOM_ID: -1 });
  bridge = RecordingBridge.install();
  isOnline.mockResolvedValue({ type: 'WIFI', isConnected: true });
  ConfigStore.putValue('goToHomeApp', '1');
  page = new HomeTab({}, { navigate, push: jest.fn(), goBack: jest.fn(), pop: jest.fn(), popToTop: jest.fn() });
  page.setState({ useName: 'Lakeside' });
});
afterEach(async () => {
  page.unmount();
  toast();
  opened();
  await at.close();
});

describe('tiles', () => {
  test('a tap switches the lamp or the group, and shows it at once', () => {
    const units = [{ controlId: LAMP, index: 0 }, { controlId: LAMP, index: 1 }, { controlId: 'AA:02', index: 0, group: [160], onOff: true }];
    AppGlobals.ALL_DEVICES_UNITS = units.map(fields => unit(fields));
    const shown = [tile(), tile({ index: 1 }), tile({ quickId: 160, isGroup: true })];
    const states = () => shown.map(item => quickTileState(item).onOff);
    expect(states()).toEqual([false, false, true]);
    page.tiles.toggle(shown[0]);
    page.tiles.toggle(shown[2]);
    expect([states(), sent()]).toEqual([[true, false, false], ['onoffSetWithGroups', 'onoffSetGroupWithGroups']]);
  });

  test('nothing goes to a lamp that cannot be reached', () => {
    page.tiles.toggle(tile({ isLine: false }));
    expect([toast(), sent()]).toEqual(['Device is offline', []]);
    AppGlobals.JOIN_MESH = 0;
    page.tiles.toggle(tile({ isLine: false }));
    expect([toast(), sent()]).toEqual(['Please join the network first', []]);
  });

  test('scenes are recalled by a tap, all on and all off switch the whole home', () => {
    page.setState({ sceneData: [{ sceneId: 3, name: 'Evening', icon: 1 }, { sceneId: -1 }] });
    const isLit = () => page.state.sceneData.map(scene => 'flag' in scene && scene.flag);
    page.tiles.pressScene(3, true);
    expect(isLit()).toEqual([true, false]);
    // The phone may lose the mesh while the finger rests on the tile.
    AppGlobals.JOIN_MESH = 0;
    page.tiles.pressScene(3, false);
    expect(isLit()).toEqual([false, false]);
    page.tiles.recall(3);
    expect([toast(), sent()]).toEqual(['Please join the network first', []]);
    AppGlobals.JOIN_MESH = 1;
    for (const scene of [256, 257, 3]) page.tiles.recall(scene);
    // After a quick tap, the release may be reported late.
    page.tiles.pressScene(3, false);
    expect(isLit()).toEqual([true, false]);
    for (const scene of [256, 257, 3]) page.tiles.recallByHand(scene);
    const all = ['onoffSetGroupWithGroups', 0];
    expect(bridge.sent().map(([name, ...values]) => (name === all[0] ? [name, ...values.slice(0, 2)] : [name, values[2], values[6]])))
      .toEqual([[...all, true], [...all, false], ['sceneRecallWithGroups', 3, true], ['sceneRecallWithGroups', 3, false]]);
  });

  test.each([
    ['no home', { useName: 'No network' }, {}, ['HomeManagement', 'HomeManagement', 'HomeManagement'], undefined],
    ['no home after a visit next door', { useName: 'No network' }, { AUTHORITY: 'visiter' }, ['HomeManagement', 'HomeManagement', 'HomeManagement'], undefined],
    ['no account', { useName: 'No network' }, { LOGIN_STATUS: 1 }, ['NetManagement', 'NetManagement', 'NetManagement'], undefined],
    ['no mesh', {}, { JOIN_MESH: 0 }, [], 'Please join the network first'],
    ['a member', {}, { AUTHORITY: 'user' }, ['Scene'], undefined],
    ['an owner', {}, {}, ['Scene', 'EditScene', 'DevicesSceneQuick'], undefined],
    ['an owner without a network', {}, {}, ['Scene'], 'Please check the network!'],
    ['the virtual experience without a network', {}, { MESH_DEMO: 1, AUTHORITY: 'manage' }, ['Scene', 'EditScene', 'DevicesSceneQuick'], undefined],
  ])('open the right pages for scenes, a new scene and a new shortcut with %s', async (who, state, globals, routes, text) => {
    Object.assign(AppGlobals, globals);
    page.setState(state);
    if (who.includes('without')) isOnline.mockResolvedValue({ type: 'NONE', isConnected: false });
    page.tiles.openScenes();
    await page.tiles.addScene();
    await page.tiles.addQuick();
    expect([opened(), toast()]).toEqual([routes, text]);
  });

  test('have a name and a state for screen readers', () => {
    AppGlobals.ALL_DEVICES_UNITS = [unit({ controlId: LAMP, onOff: true })];
    const tiles: QuickOperationItem[] = [tile(), tile({ name: 'Unheard lamp', quickId: 'AA:04' }), tile({ name: 'Far lamp', quickId: 'AA:03', isLine: false }), { btAddr: -1, apperanceType: -1 }];
    render(<>{tiles.map((item, index) => <QuickTile key={index} tile={item} page={page} locale="en" />)}</>);
    expect(screen.getByRole('switch', { name: 'Lamp', checked: true })).toBeTruthy();
    expect([screen.queryByText('Off'), screen.getByText('–')]).toEqual([null, expect.anything()]);
    fireEvent.press(screen.getByRole('switch', { name: 'Far lamp, Offline' }));
    expect(toast()).toBe('Device is offline');
    expect(screen.getByRole('button', { name: 'Add shortcuts' })).toBeTruthy();
  });

  test('have an icon for the kind and state of the device; a downloaded theme chooses some differently', () => {
    const curtains = tile({ isGroup: true, quickId: 33, apperanceType: 'curtain', isHsl: true });
    const kinds = [curtains, tile({ isGroup: true, quickId: 159, onOff: true }), tile({ isGroup: true, quickId: 160 }), tile({ isHsl: true, isCtl: true }), tile({ isLevel: true, onOff: true }), tile()];
    const shown = () => kinds.map(quickIcon);
    expect(shown()).toEqual(['HOME_ICON_CHUANG1_CLOSE', 'HOME_HOME_SCENE_PRE', 'LAMP_OFF_BRIGHTG', 'LAMP_RGB_NOR', 'LAMP_BRIGHT_PRE', 'LAMP_ON_NOR']);
    AppGlobals.IS_THEME_IMAGE_LOCAL = false;
    expect(shown()[0]).toBe('HOME_HOME_SCENE');
    AppGlobals.IS_THEME_IMAGE_LOCAL = true;
  });
});

test('scenes and shortcuts show as loading until the home is known to have none', () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  const awaited = () => [page.state.awaitsScenes, page.state.awaitsShortcuts];
  page.mount();
  // Over a slow network.
  jest.advanceTimersByTime(20_000);
  jest.useRealTimers();
  const before = awaited();
  events.emit('scene_data', [{ sceneId: -1 }]);
  events.emit('quick_data', [{ btAddr: -1, apperanceType: -1 }]);
  expect([before, awaited()]).toEqual([[true, true], [false, false]]);
});

test('tiles are not updated behind a page that may change them, and are reloaded when it closes', () => {
  const quick = jest.spyOn(page, 'showShortcuts').mockImplementation(() => {});
  page.focus();
  page.openAway('Scene');
  expect(page.isInFront).toBe(true);
  page.blur();
  expect(page.isInFront).toBe(false);
  page.focus();
  navigate.mock.calls[0][1].callback();
  expect([page.isInFront, quick.mock.calls.length]).toEqual([true, 1]);
  page.blur();
  expect(page.isInFront).toBe(true);
});

describe('dialogs', () => {
  beforeEach(() => jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] }));
  afterEach(() => jest.useRealTimers());

  test('wait for the answer about the personal version, which providers are not asked for', () => {
    AppGlobals.HOME_LIST = [{ uuid: 'lakeside', name: 'Lakeside', homes: [] }];
    ConfigStore.putValue('goToHomeApp', '0');
    page.showModal('homes');
    expect(page.state.dialog).toBeUndefined();
    page.showModal('personalVersion');
    page.onRequestClose();
    expect(page.state.dialog).toBe('personalVersion');
    page.answers.keepThisVersion();
    expect(page.state.dialog).toBeUndefined();
    ConfigStore.putValue('goToHomeApp', '0');
    AppGlobals.AUTHORITY = 'dealer';
    page.showModal('homes');
    expect(page.state.dialog).toBe('homes');
  });

  test('the first home still shows as loading if the user answers late', () => {
    AppGlobals.HOME_LIST = [{ uuid: 'lakeside', name: 'Lakeside', homes: [] }];
    storeKeys({ goToHomeApp: '0', homeUid: '0', using: '0' });
    page.mount();
    jest.advanceTimersByTime(9000);
    page.answers.keepThisVersion();
    jest.advanceTimersByTime(5000);
    expect(page.state.awaitsScenes).toBe(true);
    jest.advanceTimersByTime(5000);
    expect(page.state.awaitsScenes).toBe(false);
  });

  test('a lost home is reported once, between the personal-version question and the start dialog', () => {
    Object.assign(AppGlobals, { HOME_LIST: [], LOST_HOME: 'Lakeside' });
    storeKeys({ goToHomeApp: '0', using: '0' });
    page.hub.start.isHud();
    const { rerender } = render(<Dialogs page={page} state={page.state} />);
    const reads = (text: string | RegExp) => {
      rerender(<Dialogs page={page} state={page.state} />);
      expect(screen.getByText(text)).toBeTruthy();
    };
    reads('Lumeno Personal Version');
    page.answers.keepThisVersion();
    reads('Your account no longer has access to this family');
    fireEvent.press(screen.getByText('Close'));
    reads(/^No family has been created/);
    page.hub.start.isHud();
    reads(/^No family has been created/);
  });

  test('"Connect to" ends 10 s after it was last opened, and closes nothing else', () => {
    page.showModal('connecting');
    jest.advanceTimersByTime(9000);
    page.showModal('connecting');
    jest.advanceTimersByTime(9999);
    expect([page.state.dialog, toast()]).toEqual(['connecting', undefined]);
    jest.advanceTimersByTime(1);
    expect([page.state.dialog, toast()]).toEqual([undefined, 'Please try again']);
    page.showModal('connecting');
    page.showModal('dataSync');
    jest.advanceTimersByTime(20_000);
    expect([page.state.dialog, toast()]).toEqual(['dataSync', undefined]);
  });

  test('a running batch configuration can\'t be dismissed, and its progress is reset afterwards', () => {
    AppGlobals.ADD_ALL_ROOM_ID = 3;
    page.setState({ configNum: 4, allConfigNum: 9 });
    page.showModal('batch');
    page.onRequestClose();
    expect(page.state).toMatchObject({ dialog: 'batch', configNum: 4, allConfigNum: 9 });
    AppGlobals.ADD_ALL_ROOM_ID = -1;
    page.showModal('help');
    expect(page.state).toMatchObject({ dialog: 'help', configNum: 0, allConfigNum: 0 });
  });
});

describe('the home list', () => {
  const row = (fields: Partial<HomeNetItem> = {}): HomeNetItem => ({ netId: '1001', name: 'Lakeside', pwd: '4711', uuid: 'lakeside', netName: 'Default region', isHome: true, ...fields });
  const choose = jest.fn();

  beforeEach(() => {
    choose.mockClear();
    jest.spyOn(page.hub.switching, 'chooseHome').mockImplementation(choose);
    storeKeys({ readWrite: '1', location: '1', homeUid: 'lakeside', using: '1001' });
  });

  test('marks the current home and network', () => {
    const rows = [row(), row({ netId: '1005' }), row({ isHome: false }), row({ isHome: false, netId: '1005' }), row({ uuid: 'hillcrest', netId: '1002' })];
    expect(rows.map(item => page.homes.isCurrent(item))).toEqual([true, true, true, false, false]);
    AppGlobals.JOIN_MESH = 0;
    expect(page.homes.isCurrent(row())).toBe(false);
  });

  test('offers the homes that are already known, even if the cloud fails', async () => {
    AppGlobals.HOME_LIST = [{ uuid: 'lakeside', name: 'Lakeside', homes: [{ meshId: '1001', password: '4711', name: 'Area' }] }];
    at.installation.faults.push({ route: '/cloud', kind: 'error' });
    const lists = hear('home_data');
    page.homes.open();
    await settled();
    expect(lists).toEqual([[expect.objectContaining({ name: 'Lakeside' })]]);
  });

  test('does not switch to a home without stored data while offline, nor during remote management', () => {
    page.homes.choose(row());
    expect(choose).toHaveBeenCalledTimes(1);
    AppGlobals.NETWORK_ERROR = 1;
    page.homes.choose(row({ uuid: 'never-read' }));
    AppGlobals.NETWORK_ERROR = 0;
    expect(toast()).toBe('The current network is unavailable, please check your network settings');
    RemoteUtil.IS_PROVIDER_REMOTE = true;
    page.homes.choose(row());
    RemoteUtil.IS_PROVIDER_REMOTE = false;
    expect([toast(), choose.mock.calls.length]).toEqual(['Remote management mode does not support operations', 1]);
  });

  test('a network is joined under its own record on the server', () => {
    AppGlobals.HOME_MESH_LIST = [{ meshId: '1005', uid: 'mesh-5', pwd: '1357', name: 'Upper floor' }];
    page.setState({ isJoinMesh: true });
    page.homes.choose(row({ isHome: false, netId: '1005', pwd: '1357' }));
    expect(AppGlobals).toMatchObject({ MESH_ID: '1005', MESH_UID: 'mesh-5', MESH_PWD: '1357' });
    expect(page.state).toMatchObject({ dialog: 'connecting', isJoinMesh: false });
  });

  test('leads a provider to the current home and everybody else to all homes', () => {
    page.homes.manage();
    AppGlobals.AUTHORITY = 'serviceProvider';
    Object.assign(AppGlobals, { USING_NAME: 'Lakeside', HOME_MESH_LIST: [{ meshId: '1001', uid: 'lakeside-1', pwd: '4711', name: 'Default region' }] });
    page.homes.manage();
    expect(navigate.mock.calls[1][1]).toMatchObject({ uuid: 'lakeside', meshs: [{ meshName: 'Default region', name: 'Lakeside', uuid: 'lakeside' }] });
    AppGlobals.MESH_DEMO = 1;
    page.homes.manage();
    expect(opened()).toEqual(['HomeManagement', 'HomeDetails']);
  });
});

describe('answers', () => {
  test('a home is handed over to an account that exists; the overlay always ends', async () => {
    const loading = hear('loading');
    await page.answers.transferHome('', 'robin');
    expect([toast(), loading.length]).toEqual(['Please input user name', 0]);
    isOnline.mockResolvedValue({ type: 'NONE', isConnected: false });
    await page.answers.transferHome('Robin', 'member@lumeno.example');
    expect([toast(), loading.splice(0)]).toEqual(['Please check the network!', []]);
    isOnline.mockResolvedValue({ type: 'WIFI', isConnected: true });
    at.home.members = at.home.members.map(member => ({ ...member, authorities: ['server'] }));
    at.installation.log.length = 0;
    await page.answers.transferHome('Nobody', 'nobody@lumeno.example');
    expect([toast(), loading.pop()]).toEqual(['The user does not exist, please register first!', -1]);
    expect(at.installation.log.at(-1)!.details).toEqual({ homeUid: 'lakeside', userName: 'nobody@lumeno.example', name: 'Nobody' });
  });

  test('only users who may change the home can delete a tile', async () => {
    AppGlobals.AUTHORITY = 'user';
    page.tiles.askToDelete(tile({ quickId: 160, isGroup: true }));
    expect(page.state.dialog).toBeUndefined();
    AppGlobals.AUTHORITY = 'owner';
    page.tiles.askToDelete(tile({ quickId: 160, isGroup: true }));
    expect(page.state.dialog).toBe('deleteQuick');
    await page.answers.deleteQuick();
    expect(at.written()).toEqual(['PUT /api-home/v5/homes/lakeside/groups/groupId/160']);
    expect(page.state.dialog).toBeUndefined();
    await settled();
  });
});

test('the phone\'s position is remembered for each home', async () => {
  const read = jest.spyOn(position, 'read');
  const find = async (found?: { longitude: number; latitude: number }) => {
    read.mockResolvedValue(found);
    page.isMounted = true;
    page.geolocationInit();
    await settled();
    return page.state.place;
  };
  expect(await find()).toBe('');
  expect(await find({ longitude: 113.5, latitude: 22.25 })).toBe('113.5,22.25');
  page.setState({ place: '' });
  expect(await find()).toBe('113.5,22.25');
  expect(AppGlobals).toMatchObject({ LONGITUDE: 113.5, LATITUDE: 22.25 });

  setTransport('cloud');
  const elsewhere = { longitude: 139.75, latitude: 35.5 };
  expect(await find(elsewhere)).toBe('113.5,22.25');
  setTransport('bluetooth');
  const { UUID } = AppGlobals;
  const finding = find(elsewhere);
  AppGlobals.UUID = 'other';
  expect(await finding).toBe('113.5,22.25');
  AppGlobals.UUID = UUID;
});
