import { AppGlobals } from '../../../core/AppGlobals';
import { feedback } from '../../../core/feedback';
import type { SensorTarget } from '../../../core/types/vendor';
import { programOlderSensor } from '../../../home/sensors/olderSensor';
import { bridge, LAMP as SENSOR, LAMP_BYTES, unit } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openLocalMesh } from '../../../mesh/demo/localMesh';
import { DeviceFunctionTable } from '../../../mesh/devices/DeviceFunctionTable';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { vendorOpcode, VENDOR_OP_LUMENO } from '../../../mesh/frames/operations';
import { sensorLink } from '../../../mesh/frames/sensors';
import { network } from '../../../platform/network';
import { openHome } from '../../lights/tiles/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { EditSensor } from './EditSensor';

jest.mock('../../../home/sensors/saveSensor', () => ({ saveSensor: jest.fn() }));
jest.mock('../../../home/sensors/actionRecords', () => ({ ...jest.requireActual('../../../home/sensors/actionRecords'), saveActionRecords: jest.fn() }));
jest.mock('../../../home/sensors/olderSensor', () => {
  const actual = jest.requireActual('../../../home/sensors/olderSensor');
  return { ...actual, programOlderSensor: jest.fn(actual.programOlderSensor) };
});

const cid = 32771;
const DESK = 'BB:00:00:00:00:01';
const DESK_BYTES = [1, 0, 0, 0, 0, 0xbb];
const NOBODY = [1, 2, 3, 4, 5, 6];
const OLDER = 61907;

const navigator = recordingNavigator();
const opened: [string, Record<string, unknown>][] = [];
let page: EditSensor;

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const from = (addr: number[]) => ({ addr, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC });
const tell = (name: Parameters<typeof bridge.report>[0], addr: number[], payload: object) => {
  bridge.report(name, { ...from(addr), ...payload } as never);
  return pass();
};
const tellCalled = (controlTarget: number[], addr = LAMP_BYTES, status = 254, controlType = 1) => tell('onClientControlTargetStatus', addr, { status, controlType, controlTarget });
const tellSteps = (unitIndex: number, addr = DESK_BYTES, more = {}) => tell('onSensorMotionStepSettingChanged', addr, {
  unitIndex, enable: 1, step1Time: 30, step1Level: 32750, step1Para1: 40_000, step1Para2: 65_535, funcion: 5, finalLevel: 0, offDuration: 10, ...more,
});
const limit = (mac: number[], type: number, luxLimit = 0) => ({ mac, type, luxLimit, startHour: 7, startMinute: 5, endHour: 22, endMinute: 30 });
const tellLimits = (...limits: object[]) => tell('onSensorMotionActiveLimit', DESK_BYTES, { status: 254, limits });
const tellLink = (mode: number, sceneId: number) =>
  tell('onVendorDataReceived', LAMP_BYTES, { opcode: (vendorOpcode(VENDOR_OP_LUMENO) << 16) >> 16, data: sensorLink.answer({ mode, sceneId }) });

async function open(pid = 6, btAddr = SENSOR): Promise<void> {
  if (!AppGlobals.MESH_DEMO) openHome([
    unit({ apperanceType: 'sensor', pid, cid, name: 'Eye', group: [64, 65], deviceFunction: [] }),
    ...[0, 3].map(index => unit({ controlId: DESK, index, name: `Desk ${index}`, group: [0, 1], isHsl: true, isSensor: true, deviceFunction: [] })),
  ]);
  page = new EditSensor({ btAddr, unitIndex: 0, name: 'Eye', isLine: 1, version: `${OLDER} 2.4` }, navigator);
  page.mount();
  page.focus();
  await pass();
}

/** Saves while the sensor and its lamps answer, unless one of them is `silent`. */
async function save(silent?: 'sensor' | 'lamp'): Promise<void> {
  if (silent !== 'sensor') bridge.answer('clientControlTargetGet', () => void tellCalled([...DESK_BYTES, 8]));
  if (silent !== 'lamp') bridge.answer('sensorMotionStepSettingGet', (addr, unitIndex) => void pass().then(() => tellSteps(unitIndex, [...addr])));
  const saving = page.save();
  if (silent) await pass(5000);
  await saving;
  bridge.answer('clientControlTargetGet', () => {});
  bridge.answer('sensorMotionStepSettingGet', () => {});
}

const names = () => page.targets?.map(({ name }) => name);
const told = () => jest.mocked(programOlderSensor).mock.lastCall?.[1];

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => {
  jest.useFakeTimers();
  Object.assign(AppGlobals, { AUTHORITY: 'owner', LONGITUDE: 8, LATITUDE: 50 });
  jest.spyOn(navigator, 'navigate').mockImplementation((...route: unknown[]) => void opened.push(route as never));
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.mocked(programOlderSensor).mockClear();
});
afterEach(() => {
  page.unmount();
  AppGlobals.MESH_DEMO = 0;
  opened.length = navigator.visited.length = 0;
  jest.useRealTimers();
});

test('the sensor reports which lamp it controls, and the lamp what it does; other devices are ignored', async () => {
  await open();
  await tellCalled([...DESK_BYTES, 1], NOBODY);
  await tellCalled([...DESK_BYTES, 1], LAMP_BYTES, 0);
  expect([names(), page.work.limit]).toEqual([undefined, undefined]);

  await tellCalled([...DESK_BYTES, 8]);
  expect(names()).toEqual(['Desk 3']);
  await tellSteps(0);
  await tellSteps(3, NOBODY);
  expect(page.work.offTime).toBeUndefined();
  await tellSteps(3);
  await tellLimits(limit(NOBODY, 0), limit(LAMP_BYTES, 0x13), limit(LAMP_BYTES, 1, 90));
  expect(page.work).toMatchObject({ offTime: 30, interval: 10, limit: { timeType: 1, luxLimit: 90, startHour: 7, endMinute: 30 } });
  expect(page.targets).toEqual([expect.objectContaining({ index: 3, level: 50, hue: 40_000, saturation: 65_535 })]);
  await tellCalled([0, 0, 0, 0, 0, 0, 0], NOBODY);
  expect(names()).toEqual(['Desk 3']);
});

test('lost answers are requested again, and truncated reports are ignored', async () => {
  await open();
  await tellCalled([1, 0, 0]);
  await tellCalled([3, 5, 6], LAMP_BYTES, 254, 2);
  await tellCalled([]);
  expect(names()).toBeUndefined();
  await tellCalled([...DESK_BYTES, 8]);
  await pass(11_000);
  await tellSteps(3);
  await pass(6000);
  await tellLimits(limit(LAMP_BYTES, 3));
  expect(page.work).toMatchObject({ offTime: 30, limit: { timeType: 3 }, targets: [{ hue: 40_000 }] });
});

test.each([['beside another', [2, 1, 9], 30], ['alone', [1, 9], 0]])('a room that has lost its last lamp doesn\'t answer, and is not waited for: %s', async (_, called, offTime) => {
  await open();
  await tellCalled(called, LAMP_BYTES, 254, 2);
  await tellSteps(0);
  await tellLimits();
  await tellLimits();
  expect([page.questions.areAnswered, page.work.offTime]).toEqual([true, offTime]);
});

test('a sensor that controls all lamps is asked again whether it recalls a scene instead', async () => {
  await open();
  await tellCalled([1, 0, 0, 0, 0, 0, 0], LAMP_BYTES, 254, 2);
  await pass(6000);
  expect(names()).toBeUndefined();
  await tellLink(1, 12);
  expect(names()).toEqual(['12']);
});

test('a linked scene is shown instead of all the lamps that react to it', async () => {
  await open();
  await tellCalled([1, 0, 0, 0, 0, 0, 0], LAMP_BYTES, 254, 2);
  expect(names()).toBeUndefined();
  await tellLink(1, 12);
  expect(names()).toEqual(['12']);
  // The first lamp is new in the home, and has no limit yet.
  await tellLimits();
  await tellLimits(limit(LAMP_BYTES, 3));
  expect([page.hasScene, page.work.limit?.timeType]).toEqual([true, 3]);
});

test.each<[string, () => unknown, object[] | undefined]>([
  ['renaming a sensor sends nothing to its lamps', () => page.identity.set({ name: 'Hall' }), undefined],
  ['new hours are sent to the lamp together with its other settings', () => page.choose({ limit: { ...page.work.limit!, timeType: 3 } }),
    [{ destUnit: 3, timeType: 3, luxLimit: 90, startHour: 0, step1Time: 30, offDuration: 10, function: 5, step1Para1: 40_000, step1Level: 32750 }]],
  ['a newly chosen lamp is set to light up, even if it is off now', () => {
    page.openTargets();
    const lamp: SensorTarget = { controlId: DESK, index: 0, isGroup: false, isHsl: true, level: 0, hue: 5 };
    (opened.at(-1)![1] as { callback: (targets: SensorTarget[]) => void }).callback([lamp]);
  }, [{ destUnit: 0, step1Level: -1, step1Para1: 5, timeType: 1 }]],
  ['a light is set only for the chosen one of two lamps of a device', () => {
    page.choose({ targets: [0, 3].map(index => ({ controlId: DESK, index, isGroup: false, level: 10, hue: 1 })) });
    page.openLight(page.targets![1]);
    (opened.at(-1)![1] as { callback: (light: object) => void }).callback({ level: 60, hue: -1, saturation: 0, temperature: 7 });
  }, [{ destUnit: 0, function: 5, step1Para1: 1 }, { destUnit: 3, function: 4, step1Level: 39300, step1Para1: 7 }]],
])('%s', async (_, act, expected) => {
  await open();
  await tellCalled([...DESK_BYTES, 8]);
  await tellSteps(3);
  await tellLimits(limit(LAMP_BYTES, 1, 90));
  act();
  await save();
  expect(told()).toEqual(expected?.map(action => expect.objectContaining(action)));
  expect(navigator.visited).toEqual(['back 1']);
});

test('a lamp that a newer sensor had set to stay dark is lit again after a save for the older one', async () => {
  await open();
  await tellCalled([...DESK_BYTES, 8]);
  await tellSteps(3, DESK_BYTES, { funcion: 0, step1Level: 0 });
  await tellLimits(limit(LAMP_BYTES, 1));
  page.choose({ interval: 5 });
  await save();
  expect(told()).toEqual([expect.objectContaining({ step1Level: -1 })]);
});

test.each(['sensor', 'lamp'] as const)('a new target can\'t be saved while the %s is offline', async silent => {
  await open();
  await tellCalled([0, 0, 0, 0, 0, 0, 0]);
  page.choose({ targets: [{ controlId: DESK, index: 0, isGroup: false }] });
  await save(silent);
  expect([told(), feedback.get().toast?.text, navigator.visited]).toEqual([undefined, 'Device is offline', []]);
  await save();
  expect([told(), navigator.visited]).toEqual([[expect.objectContaining({ destBdAddr: DESK })], ['back 1']]);
});

test('a room that doesn\'t answer can be removed without losing the times, nor the light of a room that answers later', async () => {
  await open();
  await tellCalled([2, 1, 2], LAMP_BYTES, 254, 2);
  page.remove(page.targets![1]);
  await page.save();
  expect([told(), page.work.offTime]).toEqual([undefined, undefined]);
  await tellSteps(0);
  await pass(5000);
  await tellLimits(limit(LAMP_BYTES, 3));
  await save();
  expect(told()).toEqual([expect.objectContaining({ destGroup: 1, step1Level: 32750, step1Para1: 40_000, step1Time: 30, offDuration: 10, timeType: 3 })]);
});

test('a sensor can\'t be saved before its lamp has reported its settings, unless that lamp is removed', async () => {
  await open();
  await tellCalled([...DESK_BYTES, 8]);
  page.choose({ interval: 5 });
  await page.save();
  expect([told(), feedback.get().toast?.text, navigator.visited]).toEqual([undefined, 'Device is offline', []]);
  page.remove(page.targets![0]);
  await save();
  expect([told(), navigator.visited]).toEqual([[], ['back 1']]);
});

test('a sensor that wakes with newer firmware goes to the page for that', async () => {
  const row = { appid: OLDER, function: 'oneCmdMultiDevices', startVersionMajor: 3, startVersionMinor: 0, endVersionMajor: 255, endVersionMinor: 255 };
  DeviceFunctionTable.load([row]);
  await open(14);
  const wake = (verMajor: number) => bridge.report('onLowPowerDeviceFound', { btAddr: SENSOR, appid: OLDER, verMajor, verMinor: 0 });
  wake(2);
  expect([page.state.version, navigator.visited]).toEqual([`${OLDER} 2.0`, []]);
  wake(3);
  expect(navigator.visited).toEqual(['EditSensorNew', 'back']);
  DeviceFunctionTable.load([]);
});

test('the virtual home stores the settings of an older sensor', async () => {
  AppGlobals.MESH_DEMO = 1;
  AppGlobals.UUID = '1111';
  writeDemoHome();
  const { devices } = openLocalMesh()!.mesh;
  const btAddr = devices.find(({ apperanceType }) => apperanceType === 'sensor')!.btAddr;
  const lamps = devices.filter(({ apperanceType }) => apperanceType === 'light').slice(0, 1);
  await open(6, btAddr);
  expect([names(), page.work]).toEqual([[], expect.objectContaining({ offTime: 0, interval: 0 })]);
  page.choose({ targets: lamps.map(({ btAddr: controlId, index }) => ({ controlId, index, isGroup: false, level: 40, hue: 9 })), offTime: 60 });
  await page.save();
  page.unmount();
  bridge.sent();
  await open(6, btAddr);
  expect([names(), page.work]).toEqual([[lamps[0].name], expect.objectContaining({ offTime: 60, targets: [expect.objectContaining({ level: 40, hue: 9 })] })]);
  expect(bridge.sent()).toEqual([]);
});
