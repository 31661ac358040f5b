import { newSensor } from '../../../sim/cloud/rest/devices';
import { homes } from '../../../sim/data/homes';
import { join, phoneBridge } from '../../../sim/mesh/inProcess';
import { MeshWorld } from '../../../sim/mesh/MeshWorld';
import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { feedback, hideToast } from '../../core/feedback';
import type { DeviceSensor } from '../../core/types/cloud';
import type { SensorTarget } from '../../core/types/vendor';
import { type CloudHomeFixture, openCloudHome, settled } from '../../home/cloudHome.fixture';
import { ServerUtil } from '../../home/data/ServerUtil';
import { until } from '../../home/hub/home.fixture';
import { onVendorDataReceived } from '../../home/replies';
import { ALWAYS, TimeType } from '../../home/sensors/limits';
import { hexStringToBytesInv } from '../../mesh/BleUtil/addresses';
import { initAllDevicesData } from '../../mesh/devices/allDevices';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { constantIllumination } from '../../mesh/frames/sensors';
import { QxBleApi, replaceBridge } from '../../mesh/QxBleApi';
import { network } from '../../platform/network';
import { position } from '../../platform/position';
import { recordingNavigator } from '../screen.fixture';
import { EditSensorExist } from './EditSensorExist/EditSensorExist';
import { EditSensorMode } from './EditSensorMode';
import { EditSensorNone } from './EditSensorNone';
import type { SensorModeParams } from './pages';
import type { PresenceMode } from './PresenceMode';

/** How long a second takes for the simulated sensors. */
const SECOND_MS = 2;
const SENSOR = 'C8:2B:03:E9:00:19';

let at: CloudHomeFixture;
let world: MeshWorld;
const toasts: string[] = [];
feedback.watch(() => {
  const text = feedback.get().toast?.text;
  if (text && text !== toasts.at(-1)) toasts.push(text);
});

const device = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
const steps = (name: string) => device(name).units[0].state.settings.steps as { step1Time: number; offDuration: number } | undefined;
const lamp = (name: string, more: Partial<SensorTarget> = {}): SensorTarget =>
  ({ controlId: device(name).btAddr, index: 0, isGroup: false, apperanceType: 'light', isLevel: true, onOff: true, level: 50, ...more });
const scene = (sceneId: number): SensorTarget => ({ controlId: sceneId, index: 0, isGroup: false, apperanceType: 'scene' });

beforeEach(async () => {
  at = await openCloudHome();
  world = new MeshWorld(homes, { paceMs: 1, secondMs: SECOND_MS });
  replaceBridge(phoneBridge(world));
  loadProducts(AppGlobals.APPERANCE);
  QxBleApi.on('onVendorDataReceived', onVendorDataReceived);
  await join('1001', '4711');
  AppGlobals.ALL_DEVICES = [...world.meshes.get('1001')!.devices.values()].map(one => one.record());
  initAllDevicesData(AppGlobals.ALL_DEVICES);
  await Promise.all([ServerUtil.loadHomeUnits(), ServerUtil.loadHomeGroups()]);
  jest.spyOn(network, 'state').mockResolvedValue({ type: 'WIFI', isConnected: true });
  jest.spyOn(position, 'read').mockResolvedValue({ longitude: 8, latitude: 50 });
  Object.assign(AppGlobals, { LONGITUDE: 0, LATITUDE: 0 });
  at.home.sensors = [{ ...newSensor, uid: 'old', bdAddr: SENSOR, unit: 0, destType: 'group', destGroup: 5 } as DeviceSensor];
  hideToast();
  toasts.splice(0);
});
afterEach(() => at.close());

const navigation = recordingNavigator();

const sensor = { btAddr: SENSOR, unitIndex: 0, pid: 6, cid: 32771, version: '61730 2.4', data: [], constantIllumination: [], isNormalMode: false };

async function open(params: Partial<SensorModeParams> = {}, Page: typeof EditSensorExist | typeof EditSensorNone = EditSensorExist) {
  const callback = jest.fn();
  const page = new Page({ ...sensor, callback, ...params }, navigation);
  navigation.visited.splice(0);
  page.mount();
  page.focus();
  await settled();
  return { page, callback };
}

/** Waits until members and records have been updated too. Many short waits, as on a busy machine a long one ends before the steps in between. */
const rest = async () => {
  for (let wait = 0; wait < 30; wait++) await new Promise(resolve => setTimeout(resolve, 5));
  await settled();
};
const shortSilences = () => {
  const { setTimeout: wait } = globalThis;
  const SILENCE_MS = 5000;
  return jest.spyOn(globalThis, 'setTimeout').mockImplementation(((step: () => void, ms: number) => wait(step, ms === SILENCE_MS ? 100 : ms)) as typeof setTimeout);
};
const records = () => at.home.sensors.map(({ uid, destType, destScene, destBdAddr, step1Time, luxLimit }) => (uid === 'old' ? uid : [destType, destScene ?? destBdAddr, step1Time, luxLimit]));
const stored = () => structuredClone([device('Hallway sensor').state.buttons, steps('Hallway lamp')]);
const walkPast = () => device('Hallway sensor').walkPast();
const light = (name: string) => device(name).units[0].state.level;

test('a sensor whose answer got lost is asked again, and what was chosen meanwhile stays', async () => {
  const silences = shortSilences();
  device('Hallway sensor').isSilent = true;
  const { page } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  await rest();
  silences.mockRestore();
  expect(page.state.value).toMatchObject({ offTime: 60, limit: undefined });
  page.change({ offTime: 90 });
  device('Hallway sensor').isSilent = false;
  await until(() => !!page.state.value?.limit);
  expect(page.state.value).toMatchObject({ offTime: 90, interval: 10, limit: { timeType: 0 } });
  page.unmount();
});

test('a successful save shows only one message', async () => {
  const told = new Set<number>();
  const end = feedback.watch(() => void (feedback.get().toast && told.add(feedback.get().toast!.id)));
  const { page } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  page.change({ offTime: 90 });
  await page.save();
  await rest();
  end();
  expect([told.size, toasts]).toEqual([1, ['Successful operation']]);
  page.unmount();
});

test('changing only the interval keeps the other times that another phone has set meanwhile', async () => {
  const data = [lamp('Hallway lamp', { step1Time: 60 })];
  const { page } = await open({ data });
  page.change({ interval: 20 });
  const { page: other } = await open({ data });
  other.change({ offTime: 120 });
  await other.save();
  other.unmount();
  await rest();
  events.emit('button_setting_status', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: hexStringToBytesInv(SENSOR)!, status: 0, isOwn: false });
  await new Promise(resolve => setTimeout(resolve, 2300));
  expect(page.state.value).toMatchObject({ offTime: 120, interval: 20 });
  await page.save();
  page.unmount();
  await rest();
  expect(steps('Hallway lamp')).toMatchObject({ step1Time: 120, offDuration: 20 });
});

test('choosing another lamp keeps the times that another phone sets meanwhile, even if they are read late', async () => {
  const silences = shortSilences();
  const { page } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  page.takeTargets([lamp('Floor lamp')]);
  const { page: other } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  other.change({ offTime: 120 });
  await other.save();
  other.unmount();
  await rest();
  device('Hallway sensor').isSilent = true;
  events.emit('button_setting_status', { srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: hexStringToBytesInv(SENSOR)!, status: 0, isOwn: false });
  await new Promise(resolve => setTimeout(resolve, 2300));
  silences.mockRestore();
  device('Hallway sensor').isSilent = false;
  await new Promise(resolve => setTimeout(resolve, 1200));
  expect(page.state.value).toMatchObject({ offTime: 120, targets: [{ controlId: device('Floor lamp').btAddr }] });
  page.unmount();
});

const calledBy = (name: string, target: Partial<DeviceSensor>) =>
  at.home.sensors.push({ ...newSensor, function: 3, step1Level: 6550, step1Time: 45, ...target, uid: 'older', bdAddr: device(name).btAddr } as DeviceSensor);

test('a lamp still lights when an older sensor calls it, while a newer one drives it and afterwards', async () => {
  calledBy('Study sensor', { destType: 'unit', destBdAddr: device('Hallway lamp').btAddr, destUnit: 0 });
  for (const next of ['Hallway lamp', 'Floor lamp']) {
    const { page } = await open({ data: [lamp('Hallway lamp')] });
    page.change({ targets: [lamp(next)], interval: 20 });
    await page.save();
    await rest();
    expect(steps('Hallway lamp')).toMatchObject({ funcion: 3, step1Level: 6550, step1Time: 45, offDuration: 20 });
  }
});

test('a lamp still lights when an older sensor calls it, also when a newer one recalls a scene that it is in', async () => {
  calledBy('Study sensor', { destType: 'unit', destBdAddr: device('Floor lamp').btAddr, destUnit: 0 });
  const { page } = await open({ data: [lamp('Hallway lamp')] });
  page.change({ targets: [scene(2)], interval: 20 });
  await page.save();
  await rest();
  expect(steps('Floor lamp')).toMatchObject({ funcion: 3, step1Level: 6550, step1Time: 45, offDuration: 20 });
});

test('a newer sensor that drives one lamp of a group changes nothing for the others, which an older one calls', async () => {
  calledBy('Study sensor', { destType: 'group', destGroup: 160 });
  const { page } = await open({ data: [lamp('Ceiling lamp')] });
  page.change({ interval: 20 });
  await page.save();
  await rest();
  expect([steps('Ceiling lamp'), steps('Spot by the window')]).toEqual([expect.objectContaining({ funcion: 3, offDuration: 20 }), undefined]);
});

test('after a scene replaces a lamp, the sensor no longer lights the lamp, and switches the scene off again', async () => {
  const { page, callback } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  expect(page.state.value).toMatchObject({ offTime: 60, interval: 10, limit: { timeType: 0, luxLimit: 0 } });
  page.change({ targets: [scene(2)], offTime: 30 });
  page.choosePeriod({ ...ALWAYS, timeType: TimeType.DAY });
  await page.save();
  expect([navigation.visited, callback.mock.calls]).toEqual([['back'], [[1, [{ ...scene(2), step1Time: 30 }]]]]);
  await rest();
  expect([steps('Hallway lamp'), steps('Floor lamp'), steps('Ceiling lamp')]).toMatchObject([{ step1Time: 0 }, { step1Time: 30, offDuration: 10 }, { step1Time: 30 }]);
  expect(records()).toEqual([['scene', 2, 30, 0]]);
  world.clock.turnTo(12);
  walkPast();
  expect(light('Floor lamp')).toBe(52400);
  await new Promise(resolve => setTimeout(resolve, 45 * SECOND_MS));
  expect(light('Floor lamp')).toBe(0);
  world.clock.turnTo(22);
  walkPast();
  expect(light('Floor lamp')).toBe(0);
});

test('a scene that another phone has deleted is not given to the sensor', async () => {
  await ServerUtil.loadHomeScenes();
  const { page } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  page.change({ targets: [scene(9)] });
  await page.save();
  expect([toasts, records(), navigation.visited]).toEqual([['Please select a situation'], ['old'], []]);
  page.unmount();
});

test('without the internet, the lamps of a chosen scene also learn when to switch off', async () => {
  await ServerUtil.loadHomeScenes();
  const getScene = jest.spyOn(SceneService, 'getScene').mockReturnValue(new Promise<never>(() => {}));
  const { page } = await open({ data: [lamp('Hallway lamp', { step1Time: 60 })] });
  page.change({ targets: [scene(2)], offTime: 30 });
  await page.save();
  await until(() => !!steps('Floor lamp') && !!steps('Ceiling lamp'));
  getScene.mockRestore();
  expect([steps('Floor lamp'), steps('Ceiling lamp')]).toMatchObject([{ step1Time: 30 }, { step1Time: 30 }]);
});

test('a sensor that is changed from day to night works at night', async () => {
  const { page } = await open({ data: [lamp('Hallway lamp')] });
  page.choosePeriod({ ...ALWAYS, timeType: TimeType.DAY });
  await page.save();
  const again = await open({ data: [lamp('Hallway lamp')] });
  expect(again.page.state.value?.limit?.timeType).toBe(TimeType.DAY);
  again.page.choosePeriod({ ...ALWAYS, timeType: TimeType.NIGHT });
  await again.page.save();
  await rest();
  world.clock.turnTo(22);
  walkPast();
  expect(light('Hallway lamp')).toBe(32750);
});

test('a sensor that only switches off never lights a lamp, and drops its previous scene', async () => {
  const { page } = await open({ data: [scene(2)] }, EditSensorNone);
  expect(page.targets).toEqual([]);
  page.change({ targets: [lamp('Floor lamp')], offTime: 30 });
  await page.save();
  await rest();
  expect(at.home.sensors).toMatchObject([{ sensorMode: 'nobody', onOff: false, level: 0, step1Time: 30 }]);
  walkPast();
  expect(light('Floor lamp')).toBe(0);
  device('Floor lamp').units[0].turn(true);
  await new Promise(resolve => setTimeout(resolve, 45 * SECOND_MS));
  expect(light('Floor lamp')).toBe(0);
});

test.each<[string, Partial<SensorModeParams>, number[]]>([
  ['a plain sensor', {}, [1]], ['a sensor that keeps a brightness', { constantIllumination: [1] }, [1, 3]], ['a sensor with keys', { isNormalMode: true }, [1, 4]],
])('%s offers its modes, and another mode replaces the page of the previous one', (_, params, offered) => {
  navigation.visited.splice(0);
  const choice = new EditSensorMode({ ...sensor, callback: () => {}, ...params, mode: 1 }, navigation);
  choice.mount();
  expect(choice.offered).toEqual(offered);
  choice.choose(1);
  choice.choose(4);
  expect(navigation.visited).toEqual(['back', 'EditSensorNormal', 'back 2']);
});

test.each<[string, string, (page: PresenceMode) => void]>([
  ['a lamp that is off', 'The brightness of the associated lamps needs to be greater than 0, please modify the current configuration before saving',
    page => page.change({ targets: [lamp('Floor lamp', { onOff: false })] })],
  ['no position', 'Please turn on targeting', () => {
    jest.spyOn(position, 'read').mockResolvedValue(undefined);
    for (const name of ['longitude', 'latitude'] as const) ConfigStore.putValue(homeKey('lakeside', name), '0');
  }],
  ['no network', 'Please check the network!', () => jest.spyOn(network, 'state').mockResolvedValue({ type: 'NONE', isConnected: false })],
])('%s keeps everything as it was, and the page open', async (_, text, prepare) => {
  const { page, callback } = await open({ data: [lamp('Hallway lamp')] });
  const before = stored();
  prepare(page);
  await page.save();
  await rest();
  expect([stored(), records(), navigation.visited, callback.mock.calls, toasts]).toEqual([before, ['old'], [], [], [text]]);
});

test('a new time does not clear lamps that the sensor hasn\'t reported yet; they are read again first', async () => {
  const hurry = shortSilences();
  device('Hallway sensor').isSilent = true;
  const { page, callback } = await open({ data: undefined });
  await rest();
  page.change({ offTime: 30 });
  hurry.mockRestore();
  device('Hallway sensor').isSilent = false;
  await page.save();
  await rest();
  expect([toasts, records(), callback.mock.calls]).toEqual([['Operation failed'], ['old'], []]);
  expect(page.state.value).toMatchObject({ targets: [{ controlId: 5, isGroup: true }], offTime: 30 });
  await page.save();
  await rest();
  expect([navigation.visited, records()]).toEqual([['back'], [['group', undefined, 30, 0]]]);
});

test('a lamp that has died gives way to another, though nobody knows its times', async () => {
  const hurry = shortSilences();
  device('Floor lamp').isSilent = true;
  const { page } = await open({ pid: 61, data: [lamp('Floor lamp')] });
  await rest();
  hurry.mockRestore();
  await page.save();
  expect(toasts).toEqual(['Operation failed']);
  page.takeTargets([lamp('Hallway lamp')]);
  await page.save();
  expect(navigation.visited).toEqual(['back']);
});

test.each([['room', 2], ['group of curtains', 33]])('a sensor that drives a %s shows its times, also when the first lamp there has no power', async (_, controlId) => {
  const hurry = shortSilences();
  device('Kitchen ceiling').isSilent = true;
  const { page } = await open({ pid: 61, data: [{ controlId, index: 0, isGroup: true, onOff: true }] });
  await rest();
  hurry.mockRestore();
  expect(page.state.value).toMatchObject({ offTime: 60, interval: 10 });
  page.unmount();
});

test.each([['a room that has lost its last lamp', 9, true], ['a lamp that has left the home', 'C8:2B:03:E9:00:99', false]])('the sensor of %s can still be set', async (_, controlId, isGroup) => {
  const { page } = await open({ pid: 61, data: [{ controlId, index: 0, isGroup, onOff: true }] });
  await rest();
  expect(page.state.value).toMatchObject({ offTime: 0, interval: 0 });
  page.unmount();
});

test('a lamp controlled by older firmware still lights after a save', async () => {
  const { page } = await open({ data: [{ controlId: device('Floor lamp').btAddr, index: 0, isGroup: false }] });
  page.change({ offTime: 30 });
  await page.save();
  walkPast();
  expect(light('Floor lamp')).toBe(65535);
});

test('a sensor that keeps its room at a brightness no longer does in another mode', async () => {
  const band = { lux: 0, levelStep: 0, timeTenths: 0, intervalTenths: 0, count: 0 };
  const kept = { ...constantIllumination.unset, targetLux: 300, bands: Array(4).fill(band) };
  device('Hallway sensor').state.settings.constantIllumination = kept;
  const { page } = await open({ isNewMode: true, constantIllumination: constantIllumination.answer(kept).slice(2) });
  await page.save();
  expect(device('Hallway sensor').state.settings.constantIllumination).toMatchObject({ targetLux: 0 });
});

test('records stay unchanged if the server refuses to list them, and the error shows on the next page', async () => {
  at.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/devices/sensors', kind: 'error', value: 'Too busy' });
  const { page } = await open({ data: [lamp('Hallway lamp')] });
  await page.save();
  page.unmount();
  await rest();
  expect([records(), toasts]).toEqual([['old'], ['Successful operation', 'Too busy']]);
});

test('of two saves the later one counts, for lamps and records', async () => {
  const [first, second] = [await open({ data: [lamp('Hallway lamp')] }), await open({ data: [lamp('Hallway lamp')] })];
  first.page.change({ targets: [scene(2)], offTime: 30 });
  second.page.change({ targets: [lamp('Floor lamp')], offTime: 90 });
  await Promise.all([first.page.save(), second.page.save()]);
  await rest();
  expect([steps('Floor lamp')?.step1Time, records()]).toEqual([90, [['unit', device('Floor lamp').btAddr, 90, 0]]]);
});

test('switching homes during a save changes neither records nor lamps', async () => {
  const { page } = await open({ data: [lamp('Hallway lamp')] });
  page.change({ targets: [scene(2)] });
  const saving = page.save();
  AppGlobals.UUID = 'hillcrest';
  await saving;
  await rest();
  expect([records(), steps('Floor lamp')]).toEqual([['old'], undefined]);
});
