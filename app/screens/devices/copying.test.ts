import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { readJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { hideToast } from '../../core/feedback';
import { storeKeys } from '../../core/store.fixture';
import { type CloudHomeFixture, settled } from '../../home/cloudHome.fixture';
import { bridge } from '../../mesh/control/fakeMesh';
import { driverProduct, outputCurrent } from '../../mesh/frames/lamps';
import { OP_SETTING_RET, VENDOR_OP_LUMENO, vendorOpcode } from '../../mesh/frames/operations';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { network } from '../../platform/network';
import type { DeviceChoice } from '../choice/DeviceChoice';
import { openJoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { powerOn } from './powerOn';
import { RhythmSyncDevices } from './RhythmSyncDevices/RhythmSyncDevices';
import { MoveDevices } from './SyncDevices/MoveDevices';
import { SyncDevices } from './SyncDevices/SyncDevices';
import { SyncLightSetting } from './SyncLightSetting';
import type { LightSetting } from './SyncLightSetting/copySetting';

const COMPANY = 32771;
const COLOUR_DRIVER = 45;
let fixture: CloudHomeFixture;
let page: DeviceChoice<object>;
const navigation = recordingNavigator();

beforeEach(async () => {
  fixture = await openJoinedHome();
  navigation.visited.splice(0);
});

afterEach(async () => {
  page.unmount();
  hideToast();
  jest.restoreAllMocks();
  await fixture.close();
});

const named = (name: string) => fixture.home.units.find(record => record.name === name)!;
const source = (name: string) => ({ controlId: named(name).bdAddr, index: named(name).unit });

async function open(opened: DeviceChoice<object>): Promise<void> {
  page = opened;
  page.mount();
  await settled();
  bridge.sent();
  fixture.arrived();
}

const offered = () => page.state.rooms!.flatMap(({ items }) => items.map(({ name }) => name));

function tick(...names: string[]): void {
  for (const name of names) {
    const room = page.state.rooms!.find(known => known.name === name);
    if (room) page.tickRoom(room);
    else page.tickItem(page.state.rooms!.flatMap(({ items }) => items).find(known => known.name === name)!);
  }
}

const bytes = (btAddr: string) => btAddr.split(':').reverse().map(byte => parseInt(byte, 16));

/** Lights by name, groups by number. */
const reached = () => bridge.sent().map(([, to]) => (
  typeof to === 'number' ? to : fixture.home.units.find(({ bdAddr }) => String(bytes(bdAddr)) === String(to))!.name
));

test.each<[string, string[], unknown[]]>([
  ['nothing ticked', [], []],
  ['the whole home is one command', ['All devices'], [0]],
  ['each room is one command', ['Bedroom', 'Study'], [3, 4]],
  ['a room without one of its groups becomes its other lights', ['Bedroom', 'Study', 'Reading lamps'], ['Bed light', 4]],
  ['the home without one light becomes its rooms and groups', ['All devices', 'Bed light'], [1, 2, 161, 4, 5]],
])('a transition time is copied with the fewest commands: %s', async (_, ticks, expected) => {
  await open(new SyncDevices({ router: 'EditTime', ...source('Study switch 1'), transitionTime: 2000 }, navigation));
  tick(...ticks);
  await page.confirm();
  expect([reached(), navigation.visited]).toEqual([expected, ['back']]);
});

test('ticking the home moves all devices to another area except the gateway', async () => {
  await open(new MoveDevices({ router: 'ChangeArea', ...source('Floor lamp'), meshId: '1002', pwd: '2580' }, navigation) as never);
  tick('All devices');
  expect(offered()).toContain('Gateway');
  expect(page.chosenUnits.map(({ name }) => name)).toEqual(offered().filter(name => name !== 'Gateway'));
  tick('Gateway');
  expect(page.chosenUnits).toHaveLength(offered().length);
});

test('the new area of a device is recorded, even if the device answers late', async () => {
  await open(new MoveDevices({ router: 'ChangeArea', ...source('Floor lamp'), meshId: '1002', pwd: '2580' }, navigation) as never);
  tick('Desk lamp');
  await page.confirm();
  while (!page.state.run!.progress.get().isOver) await new Promise(resolve => setTimeout(resolve, 100));
  expect(navigation.visited).toEqual([]);
  for (let time = 0; time < 2; time++) events.emit('change_mesh_info', { addr: named('Desk lamp').bdAddr, status: 0 });
  await settled();
  expect([fixture.written(), navigation.visited]).toEqual([[`PUT /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${named('Desk lamp').bdAddr}`], ['back']]);
});

const rhythm = { data: [], astroList: [], sunRiseTime1: 0, sunSetTime1: 0, sunRiseTime2: 0, sunSetTime2: 0, sunRiseTime3: 0, sunSetTime3: 0, longitude: 0, latitude: 0 };

test.each<[string, () => DeviceChoice<object>]>([
  ['transition time', () => new SyncDevices({ router: 'EditTime', ...source('Floor lamp'), transitionTime: 2000 }, navigation)],
  ['rhythm', () => new RhythmSyncDevices({ isCircle: false, ...rhythm }, navigation)],
])('copying a %s to the whole home reads the lights from the server one at a time', async (_, make) => {
  const { getDeviceUnit } = DeviceUnitService;
  let [asked, pending, most] = [0, 0, 0];
  jest.spyOn(DeviceUnitService, 'getDeviceUnit').mockImplementation(async (...unit) => {
    asked++;
    most = Math.max(most, ++pending);
    return getDeviceUnit(...unit).finally(() => pending--);
  });
  await open(make());
  tick('All devices');
  await page.confirm();
  await settled();
  expect([asked > 5, most]).toEqual([true, 1]);
});

test('a copied rhythm counts as done only once the light has confirmed both its switch and its nodes', async () => {
  await open(new RhythmSyncDevices({ isCircle: true, ...rhythm }, navigation));
  tick('Light strip');
  await page.confirm();
  const from = { addr: bytes(named('Light strip').bdAddr), srcType: 2, unitIndex: 0, status: 0 };
  const result = () => [...page.state.run!.progress.get().results.values()];
  bridge.report('onDynamicStatus', { ...from, enable: 1 });
  bridge.report('onDynamicStatus', { ...from, enable: 1 });
  expect(result()).toEqual(['running']);
  bridge.report('onAstroRegStatus', { ...from, astroList: [] });
  expect(result()).toEqual(['done']);
  await settled();
});

test('the only lamp in a room gets a copied rhythm itself, not through the room', async () => {
  await open(new RhythmSyncDevices({ isCircle: false, ...rhythm }, navigation));
  const room = page.state.rooms!.find(({ items }) => items.length === 1)!;
  tick(room.items[0].name);
  expect(page.targets).toEqual([expect.objectContaining({ isGroup: false, name: room.items[0].name })]);
});

test('without a network nothing is sent, and what was chosen can be confirmed later', async () => {
  await open(new SyncDevices({ router: 'EditTime', ...source('Floor lamp'), transitionTime: 2000 }, navigation));
  tick('Bedroom');
  jest.spyOn(network, 'state').mockResolvedValueOnce({ type: 'NONE', isConnected: false });
  await page.confirm();
  expect([bridge.sent(), navigation.visited, page.state.isBusy]).toEqual([[], [], false]);
  await page.confirm();
  expect([reached(), navigation.visited]).toEqual([[3], ['back']]);
});

test('in the virtual experience a transition time is only stored, for a group together with its lamps', async () => {
  const lamp = (btAddr: string, ...group: number[]) => ({ btAddr, name: btAddr, index: 0, apperanceType: 'light', isLevel: true, group: [0, ...group] });
  const netData = [{ netId: '1', rooms: [1, 0, 2, 33].map(roomId => ({ roomId, name: `Room ${roomId}` })), groups: [{ groupId: 160, name: 'Spots' }], devices: [lamp('A', 1), lamp('B', 1, 160), lamp('C', 1, 160), lamp('D', 2)] }];
  storeKeys({ data: { data: [{ uuid: 'lakeside', netData }] } });
  AppGlobals.MESH_DEMO = 1;
  await open(new SyncDevices({ router: 'EditTime', controlId: 'A', index: 0, transitionTime: 2000 }, navigation));
  expect(page.state.rooms!.map(({ name, items }) => [name, ...items.map(item => item.name)])).toEqual([['All devices'], ['Room 1', 'Spots'], ['Room 2', 'D']]);
  tick('Spots');
  await page.confirm();
  const { devices, groups } = readJson('data')!.data[0].netData[0];
  expect([...groups, ...devices].filter(record => 'transitionTime' in record).map(({ name }) => name)).toEqual(['Spots', 'B', 'C']);
  expect([bridge.sent(), fixture.arrived()]).toEqual([[], []]);
});

const copied = (setting: LightSetting, from = 'Light strip') => new SyncLightSetting({ ...source(from), ...setting }, navigation);

test.each<[string, LightSetting, string[]]>([
  ['a wiring: the same product', { router: 'PinSetting', pid: COLOUR_DRIVER, cid: COMPANY, pinData: [] }, ['Bed light']],
  ['a model: lights that can change to it and don\'t have it yet', { router: 'ModelSelect', pid: 63, cid: COMPANY, pinData: [] }, ['Bed light']],
  ['a power-on white: lights with colour temperature', { router: 'PowerAction', pid: COLOUR_DRIVER, cid: COMPANY, type: 'powerAction', settingInfo: powerOn(4) }, ['Ceiling lamp', 'Spot by the window', 'Spot by the shelf', 'Kitchen ceiling', 'Bed light', 'Desk lamp']],
])('a setting is offered to lights that can take it: %s', async (_, setting, expected) => {
  await open(copied(setting));
  expect(offered()).toEqual(expected);
});

const tellStatus = (name: string, data: number[]) =>
  bridge.report('onVendorDataReceived', { opcode: vendorOpcode(VENDOR_OP_LUMENO), srcType: 2, addr: bytes(named(name).bdAddr), data });

test('a new output current leaves each light the limits that it has', async () => {
  loadProducts([{ ...AppGlobals.APPERANCE.find(({ productId }) => productId === 69)!, productId: 37 }]);
  named('Desk lamp').attr = { light: { minBrightness: 10, maxBrightness: 80, current: 300 } };
  await open(copied({ router: 'CurrentSelect', pid: 37, cid: COMPANY, settingPara: 100 }, 'Kitchen ceiling'));
  tick('Desk lamp');
  await page.confirm();
  await settled();
  expect(named('Desk lamp').attr.light!.current).toBe(300);
  tellStatus('Desk lamp', outputCurrent.answerStatus(0));
  await settled();
  const percent = 655;
  expect(bridge.sent().map(([call, , , ...values]) => [call, ...values])).toEqual([
    ['vendorSend', expect.anything(), [36, 100, 0]],
    // Of a driver that gives 62 % of its power.
    ['lightLevelRangeSet', 10 * percent, expect.closeTo(0.62 * 80 * percent, -1), 0],
  ]);
  expect(named('Desk lamp').attr.light).toEqual({ minBrightness: 10, maxBrightness: 80, current: 100 });
});

test('a copied model is recorded only once the light has accepted it', async () => {
  await open(copied({ router: 'ModelSelect', pid: 63, cid: COMPANY, pinData: [1, 2] }));
  tick('Bedroom');
  await page.confirm();
  expect(bridge.sent().map(([call, , , ...values]) => [call, ...values])).toEqual([
    ['vendorSend', expect.anything(), [expect.anything(), 1, 2]], ['vendorSend', expect.anything(), [30, 63, 0]], ['lightDefaultTransitionTimeSet', 3000, 0],
  ]);
  const recorded = () => fixture.home.devices.find(({ name }) => name === 'Bed light')!.pid;
  await settled();
  expect(recorded()).toBe(COLOUR_DRIVER);
  tellStatus('Bed light', driverProduct.answerStatus(0));
  await settled();
  expect([PingUtil.CHANGE_PID_MAC, named('Bed light').attr.light?.transitionTime, recorded()])
    .toEqual([[{ btAddr: named('Bed light').bdAddr, pid: 63, isFlag: false }], 3000, 63]);
});

test('a power copied to some channels of a driver leaves that of the others', async () => {
  await open(copied({ router: 'PowerAction', type: 'power', pid: COLOUR_DRIVER, cid: COMPANY, powerTxt: '12' }));
  tick('Worktop 2', 'Worktop 3');
  await page.confirm();
  const report = (...watts: number[]) => bridge.report('onVendorDataReceived', {
    opcode: OP_SETTING_RET, srcType: 2, addr: bytes(named('Worktop 2').bdAddr), data: [2, 3, 0, 1, ...watts.flatMap(power => [power, 0])],
  });
  bridge.sent();
  report(5, 0, 0, 9);
  report(5, 0, 0, 9);
  expect(bridge.sent().map(([, , , , data]) => (data as number[]).slice(4, 12))).toEqual([[5, 0, 12, 0, 12, 0, 9, 0], []]);
  report(5, 12, 12, 9);
  expect([...page.state.run!.progress.get().results.values()]).toEqual(['done', 'done']);
});
