import { AppGlobals } from '../../core/AppGlobals';
import { writeJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { hideToast } from '../../core/feedback';
import { mainFrame } from '../../core/mainFrame';
import { storeHome } from '../../core/store.fixture';
import type { QuickUnitTile } from '../../core/types/home';
import type { BridgeDevice, DeviceUnitRecord } from '../../core/types/mesh';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { setTransport, type Transport } from '../../mesh/transport/transport';
import { updateDeviceName } from '../configuration/configurationDevices';
import { closeHome } from '../transports/leaveAccount';
import { hub } from './hub.fixture';

const LAMP = 'AA:BB:CC:00:00:01';
const OTHER = 'AA:BB:CC:00:00:02';
const COMPANY = 32771;

const { open, calls, toast, overlay, wait } = hub;

const hear = <Name extends Parameters<typeof events.on>[0]>(name: Name) => {
  const heard: unknown[] = [];
  hub.page.on(name, payload => void heard.push(payload));
  return heard;
};

describe('status reports', () => {
  const report = (event: 'onOnoffStatus' | 'onLevelStatus') => hub.bridge.report(event, {} as never);

  test('in quick succession request all states only twice, at the start and at the end', () => {
    open();
    hub.bridge.sent();
    for (let i = 0; i < 10; i++) {
      report('onOnoffStatus');
      wait(50);
    }
    expect(calls('allDevicesStatus')).toHaveLength(1);
    wait(949);
    expect(calls('allDevicesStatus')).toEqual([]);
    wait(5000);
    expect(calls('allDevicesStatus')).toHaveLength(1);
    report('onOnoffStatus');
    wait(5000);
    expect(calls('allDevicesStatus')).toHaveLength(1);
  });

  test('about levels are ignored while a slider is moved, and all of them in the virtual home', () => {
    open();
    hub.bridge.sent();
    AppGlobals.SLIDER_IS_MOVE = true;
    report('onLevelStatus');
    expect(calls('allDevicesStatus')).toEqual([]);
    report('onOnoffStatus');
    expect(calls('allDevicesStatus')).toHaveLength(1);
    wait(1000);
    AppGlobals.MESH_DEMO = 1;
    report('onOnoffStatus');
    expect(calls('allDevicesStatus')).toEqual([]);
  });
});

describe('the mesh', () => {
  test.each([
    ['the gateway', () => events.emit('mesh_status', 1)],
    ['Bluetooth', () => hub.bridge.report('onMeshStatus', 1)],
  ])('reached through %s only closes the dialogs about the connection', (_, reach) => {
    open();
    const left = (['connecting', 'joinFailed', 'noHome', 'transfer', 'homes', 'newScene'] as const).filter(dialog => {
      hub.page.showModal(dialog);
      reach();
      return hub.page.state.dialog;
    });
    expect(left).toEqual(['transfer', 'homes', 'newScene']);
  });

  test.each<[status: number, kind: number, dialog: string | undefined, message: string | undefined]>([
    [1, 1, undefined, 'Joined successful'],
    [4, 1, 'connecting', undefined],
    [4, 4, 'joinFailed', undefined],
    [9, 1, undefined, 'Wrong password'],
  ])('with status %i during work of kind %i shows the dialog %s and the message %s', (status, kind, dialog, message) => {
    AppGlobals.JOIN_MESH = 0;
    open();
    hideToast();
    AppGlobals.LOADING_TYPE = kind;
    hub.bridge.report('onMeshStatus', status);
    expect([hub.page.state.dialog, toast()]).toEqual([dialog, message]);
  });

  test.each([
    ['opened by the first device of a home', 0, 'Added successful'],
    ['joined again after a device couldn\'t be added', 1, 'Add failed, please try again'],
  ])('%s shows no message over that', (_, status, message) => {
    AppGlobals.JOIN_MESH = 0;
    open();
    hub.bridge.report('onDeviceAddStatus', { status, addr: 'AA:BB:CC:00:00:01' });
    hub.bridge.report('onMeshStatus', 1);
    expect(toast()).toBe(message);
  });

  test.each<[when: string, kind: number, isTold: boolean]>([
    ['when the user enters it', 1, true],
    ['after a device couldn\'t be added', 4, true],
    ['even if the bridge never gives up', 1, false],
  ])('of a home without devices shows no failed join %s', (_, kind, isTold) => {
    AppGlobals.JOIN_MESH = 0;
    storeHome('home', { homeDevice: 'over Bluetooth' });
    open();
    AppGlobals.LOADING_TYPE = kind;
    hub.bridge.report('onMeshStatus', 3);
    storeHome('home', { homeDevice: { devices: [] } });
    if (isTold) hub.bridge.report('onMeshStatus', 4);
    const isOver = !hub.page.state.dialog;
    wait(10_000);
    expect([isOver, hub.page.state.dialog, toast()]).toEqual([isTold, undefined, undefined]);
  });

  test('opened by the first of many new devices keeps the question whether the others still flash', () => {
    AppGlobals.JOIN_MESH = 0;
    open();
    const heard = hear('show_add_all_devices_tips');
    events.emit('loading', 6);
    hub.bridge.report('onMeshStatus', 3);
    wait(1000);
    hub.bridge.report('onMeshStatus', 1);
    wait(10_000);
    expect([heard, overlay()]).toEqual([[1], undefined]);
  });

  test('keeps its devices when it is lost briefly, but not after 20 seconds', () => {
    open();
    const heard = hear('mesh_status');
    AppGlobals.ALL_DEVICES_UNITS = [{ controlId: LAMP } as DeviceUnitRecord];
    hub.bridge.report('onMeshStatus', 0);
    wait(19_000);
    hub.bridge.report('onMeshStatus', 1);
    wait(20_000);
    expect([heard, AppGlobals.ALL_DEVICES_UNITS.length]).toEqual([[], 1]);
    hub.bridge.report('onMeshStatus', 0);
    wait(20_000);
    expect([heard, AppGlobals.ALL_DEVICES_UNITS.length, hub.page.state.isJoinMesh]).toEqual([[0], 0, false]);
  });

  test.each<[what: string, isEnded: boolean, road?: Transport]>([
    ['', false], ['although the end of the ping is reported', true], ['through the cloud', true, 'cloud'],
  ])('doesn\'t count as joined if it is lost during its ping: %s', (_, isEnded, transport = 'bluetooth') => {
    open();
    setTransport(transport);
    AppGlobals.ALL_DEVICES_NUM = 7;
    hub.bridge.report('load', 0);
    if (transport === 'cloud') events.emit('mesh_status', 0);
    AppGlobals.JOIN_MESH = 0;
    hub.bridge.report('onMeshStatus', 0);
    if (isEnded) hub.bridge.report('load', 1);
    wait(5000);
    expect([AppGlobals.JOIN_MESH, AppGlobals.ALL_DEVICES_NUM]).toEqual([0, 0]);
    wait(15_000);
    expect(hub.page.state.isJoinMesh).toBe(false);
  });

  test('doesn\'t count as joined if the user leaves the home during its ping', () => {
    open();
    hub.bridge.report('load', 0);
    closeHome();
    wait(5000);
    expect([AppGlobals.JOIN_MESH, PingUtil.PING_STATUS]).toEqual([0, 0]);
  });

  test('shows the progress of its first ping without rendering the page for each answer', () => {
    open();
    const drawn = jest.fn();
    const { progress } = hub.page.hub.ping;
    PingUtil.IS_FIRST_JOIN_MESH_SHOW_PING_NUM = true;
    AppGlobals.ALL_DEVICES_NUM = 4;
    // With the sensors in front.
    mainFrame.tab = 4;
    hub.bridge.report('pingNum', 1);
    expect(hub.page.state.dialog).toBeUndefined();
    mainFrame.tab = 0;
    hub.bridge.report('pingNum', 1);
    expect(hub.page.state.dialog).toBe('dataSync');
    hub.page.addCleanup(hub.page.watch(drawn));
    wait(250);
    expect(progress.get()).toEqual({ pingNum: 1, pingProgress: 0.25 });
    for (const count of [2, 3, 4]) hub.bridge.report('pingNum', count);
    expect([progress.get().pingNum, drawn.mock.calls.length]).toEqual([1, 0]);
    wait(1000);
    expect([progress.get().pingNum, hub.page.state.dialog]).toEqual([-1, undefined]);
    hub.bridge.report('pingNum', 5);
    expect(hub.page.state.dialog).toBeUndefined();
  });
});

test('a new list of tiles renders the page only if the tiles themselves have changed, not their state', () => {
  open();
  const drawn = jest.fn();
  const list = (name: string, onOff: boolean) => events.emit('quick_data', [{ quickId: LAMP, index: 0, name, onOff } as QuickUnitTile, { btAddr: -1, apperanceType: -1 }]);
  // The first list also ends the placeholders.
  list('', false);
  hub.page.addCleanup(hub.page.watch(drawn));
  const drawsOf = (name: string, onOff: boolean) => {
    list(name, onOff);
    return drawn.mock.calls.length;
  };
  expect([drawsOf('Lamp', false), drawsOf('Lamp', true), drawsOf('Desk', true), drawsOf('Desk', false)]).toEqual([1, 1, 2, 2]);
});

describe('the device list', () => {
  const device = (btAddrStr: string, productId: number) => ({
    btAddrStr, productId, companyId: COMPANY, vAddr: [1, 2, 3, 4], appId: 1, versionMajor: 1, versionMinor: 0, ver: '', profileVer: 0, rssi: 0, vendorList: [],
    unitInfoList: [{ onoff: 0, groupList: [0], level: 0, restoreLevel: 0 }],
  }) as unknown as BridgeDevice;

  beforeEach(() => loadProducts([
    { productId: 1, companyId: COMPANY, deviceType: '1984', functions: [2], attributes: {} },
    { productId: 2, companyId: COMPANY, deviceType: '1984', functions: [2], attributes: { timeSet: true } },
  ]));

  test('determines with every report whether a device has a clock', () => {
    open();
    for (const products of [[1, 2], [1, 2], [1]]) {
      hub.bridge.report('allDevices', products.map(pid => device(`AA:BB:CC:00:00:0${pid}`, pid)));
      expect([AppGlobals.ALL_DEVICES_UNITS.length, AppGlobals.IS_SET_TIME_SWITCH]).toEqual([products.length, products.length === 2]);
    }
  });

  test('contains the home gateway, which is then asked for its LAN address', () => {
    loadProducts([{ productId: 60, companyId: COMPANY, deviceType: '1280', functions: [], attributes: { gatewayType: 'homekit' } }]);
    open();
    for (let i = 0; i < 2; i++) hub.bridge.report('allDevices', [device(LAMP, 1), device(OTHER, 60)]);
    expect(calls('getIpInfo')).toHaveLength(1);
  });

  test('counts as complete after the ping, even if some devices haven\'t answered', () => {
    open();
    AppGlobals.ALL_DEVICES_NUM = 2;
    const answered = () => {
      hub.bridge.report('allDevices', [device(LAMP, 1)]);
      return PingUtil.PING_STATUS === PingUtil.PING_FINISH;
    };
    expect(answered()).toBe(false);
    hub.bridge.report('load', 0);
    wait(1000);
    expect(answered()).toBe(true);
  });

  test.each([['without a mesh', { JOIN_MESH: 0 }], ['while many devices are deleted', { LOADING_TYPE: 14 }], ['in the virtual home', { MESH_DEMO: 1 }]])(
    'stays as it was %s', (_, state) => {
      open();
      Object.assign(AppGlobals, state);
      hub.bridge.report('allDevices', [device(LAMP, 1)]);
      expect(AppGlobals.ALL_DEVICES).toEqual([]);
    });
});

describe('a device that is being deleted', () => {
  const answer = (status: number, srcType = 2, addr = [1, 0, 0, 0xcc, 0xbb, 0xaa]) => hub.bridge.report('onDeviceDeleted', { status, srcType, addr });

  beforeEach(() => {
    open();
    AppGlobals.DELETE_BTADDR = LAMP;
    events.emit('loading', 3);
  });

  test.each([['its own address', 2], ['a virtual address that the mesh no longer knows', 1]])('is removed when it confirms with %s', (_, srcType) => {
    const heard = hear('delete_device');
    AppGlobals.ALL_DEVICES_UNITS = [LAMP, LAMP, OTHER].map((controlId, index) => ({ controlId, index }) as DeviceUnitRecord);
    answer(0, srcType);
    expect([heard, toast(), overlay()]).toEqual([[LAMP], 'Successful deleted', undefined]);
    expect(AppGlobals.ALL_DEVICES_UNITS.map(({ controlId }) => controlId)).toEqual([OTHER]);
    wait(5000);
    expect([AppGlobals.DELETE_BTADDR, AppGlobals.DELETE_ALL_BTADDR]).toEqual(['', []]);
  });

  test('stays if it rejects the deletion, and the user sees an error', () => {
    const heard = hear('delete_device');
    answer(1);
    expect([heard, toast(), overlay()]).toEqual([[], 'Delete failed, please try again', undefined]);
  });

  test.each([0, 1])('is still waited for when a device deleted by another phone answers %i', status => {
    const before = toast();
    answer(status, 2, [2, 0, 0, 0xcc, 0xbb, 0xaa]);
    expect([overlay(), toast(), AppGlobals.DELETE_BTADDR]).toEqual(['Please wait', before, LAMP]);
    wait(4999);
    answer(0);
    expect([toast(), overlay()]).toEqual(['Successful deleted', undefined]);
  });

  test('is still waited for when another phone moves a lamp or renames a room', () => {
    hub.bridge.report('onGroupStatus', { status: 0, groupId: 1 });
    hub.bridge.report('groupNameManagementGet', 'null');
    wait(4999);
    expect(overlay()).toBe('Please wait');
    wait(1);
    expect([toast(), overlay()]).toEqual(['Delete failed, please try again', undefined]);
  });

  test('with many others is only reported to the screen that deletes them', () => {
    const [single, many] = [hear('delete_device'), hear('delete_all_device')];
    events.emit('loading', -1);
    AppGlobals.LOADING_TYPE = 14;
    // The phone's way into the mesh was one of the deleted lamps, and the bridge pings again after the next join.
    hub.bridge.report('load', 2);
    answer(0);
    expect([single, many.length, overlay()]).toEqual([[], 1, undefined]);
  });
});

test('the answer to a renaming only affects the phone that renamed the device', () => {
  open();
  hideToast();
  const answer = (status: number) => hub.bridge.report('onDeviceNameChanged', { status, srcType: 2, addr: [1, 0, 0, 0xcc, 0xbb, 0xaa] });
  const ends = hear('loading');
  answer(0);
  answer(1);
  expect([ends, toast()]).toEqual([[], undefined]);
  updateDeviceName(LAMP, 'Arc lamp');
  answer(0);
  expect([ends, toast()]).toEqual([[-1], undefined]);
  updateDeviceName(LAMP, 'Arc lamp');
  answer(1);
  expect(toast()).toBe('Failed to modify the name, please try again');
});

test('the user is asked about flashing lamps even if the app names a climate panel meanwhile', () => {
  open();
  const asked = hear('show_add_all_devices_tips');
  AppGlobals.ADD_ALL_ROOM_ID = 1;
  events.emit('loading', 6);
  updateDeviceName(LAMP, 'Panel');
  hub.bridge.report('onDeviceNameChanged', { status: 0, srcType: 2, addr: [1, 0, 0, 0xcc, 0xbb, 0xaa] });
  wait(5000);
  AppGlobals.ADD_ALL_ROOM_ID = -1;
  expect(asked).toEqual([1]);
});

test('a visitor loads the device list again once after others have renamed devices', () => {
  open();
  AppGlobals.AUTHORITY = AppGlobals.VISITER;
  hub.bridge.sent();
  for (const last of [1, 2]) hub.bridge.report('onDeviceNameChanged', { status: 0, srcType: 2, addr: [last, 0, 0, 0xcc, 0xbb, 0xaa] });
  wait(1000);
  expect(calls('allDevices')).toEqual(['allDevices']);
});

test('a load fault is shown with device and room at most four times, and only on the home tab', () => {
  open();
  const unit = { controlId: LAMP, index: 0, name: 'Lamp', appId: 1, group: [0, 3, 160] } as unknown as DeviceUnitRecord;
  AppGlobals.ALL_DEVICES_UNITS = [unit, { ...unit, controlId: OTHER, appId: 61751 }];
  storeHome('home', { homeGroup: { groups: [{ groupId: 3, name: 'Study', groupType: 'lightGroupType' }] } });
  const alerts = (last: number) => {
    hub.page.setState({ dialog: undefined });
    events.emit('hard_fault', { opcode: 0, data: [64], srcType: 2, addr: [last, 0, 0, 0xcc, 0xbb, 0xaa] });
    return hub.page.state.dialog === 'loadFault';
  };
  events.emit('custom_tab_bar', 2);
  expect(alerts(1)).toBe(false);
  events.emit('custom_tab_bar', 1);
  expect([1, 1, 1, 1, 1, 2, 9].map(alerts)).toEqual([true, true, true, true, false, false, false]);
  expect(hub.page.state).toMatchObject({ hardName: 'Lamp', hardRoomId: 3, hardRoomName: 'Study' });
  expect(hub.page.hub.faults.records).toMatchObject([{ btAddr: LAMP, num: 4 }]);
});

test('a home switch and a new scene that are requested by the native side are carried out', () => {
  const { state } = hub.open();
  expect(state.useName).toBe('Home');
  writeJson('homeRoles', { cabin: AppGlobals.OWNER });
  hub.bridge.report('switch_home', { uuid: 'cabin', netId: '2002', pwd: '1234', name: 'Cabin', netName: 'Area' });
  hub.bridge.report('add_scene', undefined);
  expect([AppGlobals.UUID, hub.page.state.useName, hub.page.state.dialog]).toEqual(['cabin', 'Cabin', 'newScene']);
  AppGlobals.AUTHORITY = AppGlobals.USER;
  hub.bridge.report('add_scene', undefined);
  expect(hub.page.state.dialog).toBe('noPermission');
});
