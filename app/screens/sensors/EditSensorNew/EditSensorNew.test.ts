import { constantIllumination, sensorLink } from '../../../mesh/frames/sensors';
import { SensorUtil } from '../../../commands/SensorUtil';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import type { ParamsOf } from '../../../core/routes';
import type { SensorTarget } from '../../../core/types/vendor';
import { saveSensor } from '../../../home/sensors/saveSensor';
import { bridge, LAMP as SENSOR, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openLocalMesh } from '../../../mesh/demo/localMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { BTN_FUNC_RET, VENDOR_OP_LUMENO, vendorOpcode, vendorOperation } from '../../../mesh/frames/operations';
import { network } from '../../../platform/network';
import { openHome } from '../../lights/tiles/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { EditSensorNew } from './EditSensorNew';
import { workOf, type Told } from './work';

jest.mock('../../../home/sensors/saveSensor', () => ({ saveSensor: jest.fn() }));

const cid = 32771;
const MOTION = { pid: 6 };
const BATTERY = { pid: 14 };
const CONVERTIBLE = { pid: 68 };
const NOBODY = [1, 2, 3, 4, 5, 6];
const DESK = 'BB:00:00:00:00:01';
const GONE = 'BB:00:00:00:00:09';

const target = (controlId: string): SensorTarget => ({ controlId, index: 0, isGroup: false, isLevel: true, level: 50 });
const linkedTo = (...ids: string[]) => SensorUtil.multiCmdDevicesGroup(ids.map(target), 1, 30, 10, 32750);
const links = (mode: number, ...ids: string[]) => ({ btn: 0, mode, controlData: ids.map(target) });
const lux = (targetLux: number) => {
  const band = { lux: 0, levelStep: 0, timeTenths: 0, intervalTenths: 0, count: 0 };
  return { targetLux, timeType: 0, startMinutes: 0, endMinutes: 0, intervalTenths: 0, bands: [band, band, band, band] };
};

const brightness = (targetLux: number) => constantIllumination.answer(lux(targetLux)).slice(2);
/** A sensor without keys and without constant illumination. */
const plain: Told = { link: { mode: 0, sceneId: 0 }, illumination: [] };

test.each<[string, Told, number | undefined, (string | number)[] | undefined]>([
  ['links, but not yet whether it has keys', { links: links(1, DESK), illumination: [] }, undefined, undefined],
  ['links, but not yet whether it keeps a brightness', { links: links(1, DESK), link: plain.link }, undefined, undefined],
  ['no links, and not yet which lamp it calls', { ...plain, links: links(1) }, 1, undefined],
  ['no targets at all', { ...plain, links: links(1), called: [] }, 1, []],
  ['a lamp that it calls', { ...plain, links: links(1), called: [target(DESK)] }, 1, [DESK]],
  ['a linked lamp, which counts before a called one', { ...plain, links: links(1, DESK), called: [target(GONE)] }, 1, [DESK]],
  ['a scene', { ...plain, link: { mode: 1, sceneId: 7 }, links: links(1) }, 1, [7]],
  ['two keys, which count before its links', { ...plain, link: { mode: 3, sceneId: 0 }, links: links(1, DESK) }, 4, undefined],
  ['a brightness, but not yet its lamps', { ...plain, links: links(1, DESK), illumination: brightness(300) }, 3, undefined],
  ['a brightness and its lamps', { ...plain, links: links(1), illumination: brightness(300), lamps: links(1, DESK) }, 3, [DESK]],
  ['a brightness that is off', { ...plain, links: links(1, DESK), illumination: brightness(0) }, 1, [DESK]],
  ['lamps for when nobody is there', { ...plain, links: links(2, DESK), called: [] }, 1, undefined],
])('the mode and targets of a sensor are known, or not yet, if it has reported %s', (_, told, mode, ids) => {
  const { targets, ...work } = workOf(told);
  expect([work.mode, targets?.map(({ controlId }) => controlId)]).toEqual([mode, ids]);
});

const navigator = recordingNavigator();
const opened: [string, Record<string, unknown>][] = [];
let page: EditSensorNew;

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const from = (addr: number[]) => ({ addr, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC });
const answer = (operation: number, data: number[], addr = LAMP_BYTES) => {
  bridge.report('onVendorDataReceived', { opcode: (vendorOpcode(operation) << 16) >> 16, ...from(addr), data });
  return pass();
};
const answerLinks = (data: number[], addr?: number[]) => answer(vendorOperation(BTN_FUNC_RET), data, addr);
/** Reports the sensor's mode, without its targets. */
const tellMode = async (mode = 0, targetLux = 0) => {
  await answer(VENDOR_OP_LUMENO, sensorLink.answer({ mode, sceneId: 0 }));
  await answer(VENDOR_OP_LUMENO, constantIllumination.answer(lux(targetLux)));
};
const tellSensitivity = (sensitivity: number) => bridge.report('onSensorSettingChanged', { sensorProperty: 1, onoff: 1, sensitivity });

async function open(product: { pid: number } = MOTION, params: Partial<ParamsOf<'EditSensorNew'>> = {}, units = 2): Promise<void> {
  const index = params.unitIndex ?? 0;
  if (!AppGlobals.MESH_DEMO) openHome([
    unit({ apperanceType: 'sensor', cid, index, name: 'Eye', group: [64, 65], unitCount: units, deviceFunction: [], ...product }),
    unit({ controlId: DESK, name: 'Desk', group: [0], deviceFunction: [] }),
  ]);
  page = new EditSensorNew({ btAddr: SENSOR, unitIndex: index, name: 'Eye', isLine: 1, version: '1 2.4', ...params }, navigator);
  page.mount();
  page.focus();
  await pass();
}

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  jest.useFakeTimers();
  AppGlobals.AUTHORITY = 'owner';
  jest.spyOn(navigator, 'navigate').mockImplementation((...route: unknown[]) => void opened.push(route as never));
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.mocked(saveSensor).mockClear();
});
afterEach(() => {
  page?.unmount();
  AppGlobals.MESH_DEMO = 0;
  opened.length = navigator.visited.length = 0;
  jest.useRealTimers();
});

test('a sensor is asked until it answers, and answers of other devices are ignored', async () => {
  await open();
  const asked = () => bridge.sent().filter(([, , , operation]) => operation === 0x7ff9).length;
  expect(asked()).toBe(1);
  await answerLinks(linkedTo(DESK), NOBODY);
  page.openMode();
  expect(opened).toEqual([]);
  await pass(5000);
  expect(asked()).toBe(1);
  await tellMode();
  expect(page.targetNames).toBeUndefined();
  page.openMode();
  expect(opened.at(-1)).toEqual(['EditSensorExist', expect.objectContaining({ data: undefined })]);
  await answerLinks(linkedTo(DESK, GONE));
  expect(page.targetNames).toBe('Desk');
});

test('an older sensor that reports no mode soon gets the default one, but a late answer still counts', async () => {
  await open();
  await answerLinks(linkedTo(DESK));
  expect(page.readBack.work.mode).toBeUndefined();
  await pass(4500);
  expect([page.readBack.work.mode, page.targetNames]).toEqual([1, 'Desk']);
  await tellMode(3);
  expect(page.readBack.work.mode).toBe(4);
});

test('the lamps of a sensor that keeps a brightness are read even if it reports that mode late', async () => {
  await open();
  await answerLinks(linkedTo());
  await pass(4500);
  await tellMode(0, 300);
  await answerLinks([1, ...linkedTo(DESK).slice(1)]);
  expect([page.readBack.work.mode, page.targetNames]).toEqual([3, 'Desk']);
});

test('the mode of a sensor is read when it comes back after a long time', async () => {
  await open(MOTION, { isLine: 0 });
  await pass(60_000);
  await answerLinks(linkedTo(DESK));
  await pass(5000);
  await tellMode(3);
  expect([page.readBack.work.mode, page.canBeReplaced]).toEqual([4, false]);
});

test('the light of a lamp controlled by older firmware is requested again if the answer is lost', async () => {
  await open();
  await tellMode();
  await answerLinks([0, 0]);
  bridge.report('onClientControlTargetStatus', { ...from(LAMP_BYTES), status: 254, controlType: 1, controlTarget: [1, 0, 0, 0, 0, 0xbb, 1] });
  await pass(6000);
  const step = { unitIndex: 0, enable: 1, step1Time: 30, step1Level: 32750, step1Para1: 700, step1Para2: 0, funcion: 4, finalLevel: 0, offDuration: 10 };
  bridge.report('onSensorMotionStepSettingChanged', { ...from(LAMP_BYTES), ...step });
  await pass();
  expect(page.readBack.work.targets).toEqual([expect.objectContaining({ controlId: DESK, level: 50, temperature: 700 })]);
});

test('the page closes once another sensor has taken the place of its own', async () => {
  await open(MOTION, { isLine: 0 });
  events.emit('add_single_device', DESK);
  expect(navigator.visited).toEqual([]);
  events.emit('add_single_device', SENSOR);
  expect(navigator.visited).toEqual(['back']);
});

test('what was saved on a mode\'s page counts, also against late answers', async () => {
  await open();
  await tellMode();
  await answerLinks(linkedTo(DESK));
  page.openMode();
  const { callback, data } = opened.at(-1)![1] as never as ParamsOf<'EditSensorExist'>;
  expect(data).toEqual([expect.objectContaining({ controlId: DESK, level: 50, step1Time: 30 })]);
  callback(3, [target(DESK)]);
  await tellMode(3);
  expect(page.readBack.work).toEqual({ mode: 3, targets: [target(DESK)] });
});

test('changes by another phone show, even after something was saved here', async () => {
  await open();
  await tellMode();
  await answerLinks(linkedTo(GONE));
  page.readBack.save({ mode: 1, targets: [] });
  for (const isOwn of [true, false]) events.emit('button_setting_status', { ...from(LAMP_BYTES), status: 0, isOwn });
  await pass(2000);
  await tellMode();
  await answerLinks(linkedTo(DESK));
  expect(page.targetNames).toBe('Desk');
});

test('the measured values of the sensor are read every five seconds', async () => {
  await open();
  const sees = (sensorProperty: number, data: number[], addr = LAMP_BYTES) => bridge.report('onSensorDataReceived', { ...from(addr), sensorProperty, data });
  sees(2, [1, 0], NOBODY);
  expect(page.surroundings.measured.get()).toEqual({});
  sees(2, [0x2c, 1]);
  sees(1, [1]);
  expect(page.surroundings.measured.get()).toEqual({ lux: 300, isSomebody: true });
  bridge.sent();
  await pass(5000);
  expect(bridge.sent().filter(([name]) => name === 'sensorDataGet').map(call => call.at(-1))).toEqual([1, 2]);
});

test.each([
  ['a sensor with a load', MOTION, 2, 0, 0, true],
  ['a sensor without a load', MOTION, 1, 0, 0, false],
  ['a sensor that could be a switch', CONVERTIBLE, 4, 2, 0, true],
])('the page of a mode is opened with the right product and unit for %s', async (_, product, units, unitIndex, onMesh, isNormalMode) => {
  await open(product, { unitIndex }, units);
  await tellMode();
  page.openMode();
  expect(opened.at(-1)![1]).toMatchObject({ ...product, cid, unitIndex: onMesh, isNormalMode, roomId: 0 });
});

test('a battery sensor is asked until somebody walks past, then kept awake', async () => {
  await open(BATTERY, { isLine: 0, version: '' });
  const { battery } = page.state;
  expect([battery!.isWanted.get(), page.state.isOnline]).toEqual([true, false]);
  await answerLinks(linkedTo(DESK), NOBODY);
  expect(battery!.isWanted.get()).toBe(true);
  bridge.report('onLowPowerDeviceFound', { btAddr: SENSOR, appid: 61710, verMajor: 2, verMinor: 5 });
  await answerLinks(linkedTo(DESK));
  await answerLinks(linkedTo(DESK));
  await tellMode();
  expect([battery!.isWanted.get(), page.state.isOnline, page.state.version, page.targetNames]).toEqual([false, true, '61710 2.5', 'Desk']);
});

test.each<[string, () => void, object]>([
  ['nothing that was only read', () => tellSensitivity(32750), {}],
  ['name, room and sensitivity that were chosen', () => {
    tellSensitivity(0);
    expect(page.identity.sensitivity).toBe('high');
    page.identity.rename('Hall');
    page.identity.chooseRoom();
    (opened.at(-1)![1] as unknown as ParamsOf<'RoomSelect'>).callback(66, []);
    page.chooseSensitivity();
    expect(opened.at(-1)).toEqual(['ModelSelect', expect.objectContaining({ model: 2, tag: 'EditSensorNew', cid })]);
    (opened.at(-1)![1] as { callback: (level: number) => void }).callback(1);
  }, { name: 'Hall', roomId: 66, sensitivity: 32750 }],
])('saves %s', async (_, act, changes) => {
  await open(MOTION, { tag: 'DeviceConfigureSensor' });
  act();
  await page.save();
  expect(saveSensor).toHaveBeenCalledWith({ btAddr: SENSOR, unitIndex: 0, ...MOTION, cid, ...changes });
  expect(navigator.visited).toEqual(['back 2']);
});

test.each<[string, () => void]>([
  ['without the right to change the sensor', () => void (AppGlobals.AUTHORITY = 'user')],
  ['while it is offline', () => page.setState({ isOnline: false })],
  ['under a name that no device can have', () => page.identity.set({ name: 'x'.repeat(30) })],
])('nothing is saved %s', async (_, act) => {
  await open();
  act();
  await page.save();
  expect([jest.mocked(saveSensor).mock.calls, navigator.visited]).toEqual([[], []]);
});

test('the virtual home stores the settings of its sensor, and nothing is sent', async () => {
  AppGlobals.MESH_DEMO = 1;
  AppGlobals.UUID = '1111';
  writeDemoHome();
  const { btAddr } = openLocalMesh()!.mesh.devices.find(({ apperanceType }) => apperanceType === 'sensor')!;
  await open(MOTION, { btAddr });
  expect([page.identity.room?.roomId, page.targetNames]).toEqual([65, '']);
  page.identity.set({ name: 'Mine', roomId: 66, sensitivity: 6550 });
  await page.save();
  page.unmount();
  bridge.sent();
  await open(MOTION, { btAddr });
  expect([page.identity.name, page.identity.room?.roomId, page.identity.sensitivity]).toEqual(['Mine', 66, 'low']);
  expect(bridge.sent()).toEqual([]);
});
