import { newSensor } from '../../../sim/cloud/rest/devices';
import { homes } from '../../../sim/data/homes';
import { join, phoneBridge } from '../../../sim/mesh/inProcess';
import { MeshWorld } from '../../../sim/mesh/MeshWorld';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import type { DeviceSensor, SceneItem } from '../../core/types/cloud';
import { initAllDevicesData } from '../../mesh/devices/allDevices';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { QxBleApi, replaceBridge } from '../../mesh/QxBleApi';
import { type CloudHomeFixture, openCloudHome, settled } from '../cloudHome.fixture';
import { ServerUtil } from '../data/ServerUtil';
import { onVendorDataReceived } from '../replies';
import { saveDriverLoads } from './driverLoads';
import type { PanelChanges } from './panelParts';
import { letSleep, savePanel, visitPanel } from './savePanel';

/** "Kitchen switch": two loads, and the panel itself as the third unit. */
const PANEL = 'C8:2B:03:E9:00:0D';
const ITSELF = 2;
const PRODUCT = { pid: 27, cid: 32771 };
const HOURS = { bgStartHour: 0, bgStartMinute: 0, bgEndHour: 0, bgEndMinute: 0 };

let at: CloudHomeFixture;
let world: MeshWorld;

const panel = () => world.device(PANEL);
const record = (unit: number) => at.home.units.find(known => known.bdAddr === PANEL && known.unit === unit)!;
const groups = (unit: number) => at.home.unitGroups.filter(known => known.bdAddr === PANEL && known.unit === unit).map(({ groupId }) => groupId);
const onPanel = () => panel().units.map(({ state }) => state.groups);
/** The last message that the user was shown. */
let told: string | undefined;
feedback.watch(() => { told = feedback.get().toast?.text ?? told; });

const save = (changes: Partial<PanelChanges>) =>
  savePanel({ btAddr: PANEL, ...PRODUCT, model: PRODUCT.pid, name: 'Kitchen switch', isRenamed: false, hidden: {}, isBlank: false, ...changes });

/** Shortens timeouts, so that the test doesn't wait for a panel that doesn't answer. */
async function hurried(step: () => Promise<void>): Promise<void> {
  const later = setTimeout;
  const hurry = jest.spyOn(globalThis, 'setTimeout').mockImplementation(((act: () => void, ms = 0) => later(act, ms / 50)) as typeof setTimeout);
  await step();
  hurry.mockRestore();
}

beforeEach(async () => {
  at = await openCloudHome();
  world = new MeshWorld(homes, { paceMs: 1 });
  replaceBridge(phoneBridge(world));
  loadProducts(AppGlobals.APPERANCE);
  QxBleApi.on('onVendorDataReceived', onVendorDataReceived);
  await join('1001', '4711');
  AppGlobals.ALL_DEVICES = [panel().record()];
  initAllDevicesData(AppGlobals.ALL_DEVICES);
  await ServerUtil.loadHomeUnits();
  record(ITSELF).attr = { panel: { bgLevel: 70, ...HOURS, bgEndHour: 5 } };
  hideToast();
  told = undefined;
  at.arrived();
});
afterEach(() => at.close());

test('settings that weren\'t changed stay as they are, on the panel and on the server', async () => {
  const now = () => structuredClone([at.home.units, [0, 1, ITSELF].map(groups), onPanel()]);
  const before = now();
  await save({});
  expect(now()).toEqual(before);
  expect([panel().state.settings.backlightHours, told]).toEqual([undefined, 'Successful modified']);
});

test('saving a page with the old name doesn\'t undo a renaming that is still being saved', async () => {
  const first = save({ name: 'By the stove', isRenamed: true });
  // The second page still shows the old name, which nobody has touched there.
  await save({ hours: { startHour: 22, startMinute: 0, endHour: 6, endMinute: 0 } });
  await first;
  expect([panel().state.name, record(ITSELF).name]).toEqual(['By the stove', 'By the stove']);
});

test('a panel moves to another room without its loads, except for those that have no room', async () => {
  at.home.unitGroups = at.home.unitGroups.filter(({ bdAddr, unit }) => bdAddr !== PANEL || unit !== 1);
  await save({ name: 'Stove', isRenamed: true, roomId: 4, level: 50, hours: { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 } });
  expect([0, 1, ITSELF].map(groups)).toEqual([[0, 2], [0, 4], [0, 4]]);
  expect(onPanel()).toEqual([[0, 2], [0, 4]]);
  expect(record(ITSELF)).toMatchObject({ name: 'Stove', attr: { panel: { bgLevel: 50, bgStartHour: 22, bgStartMinute: 0, bgEndHour: 6, bgEndMinute: 30 } } });
  expect(readHome('homeDeviceUnitGroups')?.deviceUnits.find(({ bdAddr, unit }) => bdAddr === PANEL && unit === ITSELF)).toMatchObject({ name: 'Stove', group: [0, 4] });
  expect(panel().state.name).toBe('Stove');
});

test('a driver output joins its room when shown and leaves it when hidden, if the driver confirms this', async () => {
  const output = (unit: number, isHidden: boolean) => ({ record: record(unit), isHidden });
  const [scene] = at.home.scenes;
  scene.items = [0, 1].map(unit => ({ destType: 'unit', bdAddr: PANEL, unit, name: '', appearanceType: 'light' }) as SceneItem);
  expect(await saveDriverLoads(PANEL, 5, [output(0, false), output(1, true)])).toBe(true);
  expect([onPanel().slice(0, 2), groups(0), groups(1), record(1).visible]).toEqual([[[0, 5], []], [0, 5], [], false]);
  await settled();
  expect(scene.items.map(({ unit }) => unit)).toEqual([0]);
  panel().isSilent = true;
  await hurried(async () => expect(await saveDriverLoads(PANEL, 0, [output(1, false)])).toBe(false));
  expect([record(1).visible, told]).toEqual([false, 'Operation failed']);
});

test('a hidden load leaves rooms, scenes and sensors', async () => {
  const calls = { ...newSensor, sensorMode: 'exists', function: 2, destBdAddr: PANEL, step1Time: 60 } as const;
  at.home.sensors = [0, 1].map(destUnit => ({ ...calls, uid: `s${destUnit}`, bdAddr: `AA${destUnit}`, destUnit }) as DeviceSensor);
  at.home.sensors.unshift({ ...at.home.sensors[0], uid: 'newer', bdAddr: 'BB', function: 0 });
  panel().units.forEach(unit => unit.keep('steps', { step1Time: 60 }));
  const item = (unit: number) => ({ destType: 'unit', bdAddr: PANEL, unit, name: '', appearanceType: 'light' }) as SceneItem;
  const [scene] = at.home.scenes;
  scene.items = [item(0), item(1)];
  panel().units[1].state.scenes[scene.sceneId] = {} as never;
  await save({ hidden: { 1: true } });
  expect([onPanel()[1], groups(1), record(1).visible, scene.items.map(({ unit }) => unit), Object.keys(panel().units[1].state.scenes)]).toEqual([[], [], false, [0], []]);
  expect([onPanel()[0], record(0).visible]).toEqual([[0, 2], true]);
  expect(panel().units.map(({ state }) => state.settings.steps)).toMatchObject([{ step1Time: 60, funcion: 2 }, { step1Time: 0, offDuration: 0 }]);
});

test.each(['constantIllumination', 'normal'] as const)('a load gets no settings from a sensor record without times: %s', async sensorMode => {
  at.home.sensors = [{ ...newSensor, uid: 's', bdAddr: 'AA', destBdAddr: PANEL, destUnit: 0, sensorMode, step1Time: 1 } as DeviceSensor];
  panel().units[0].keep('steps', { step1Time: 60 });
  await save({ name: 'Stove', isRenamed: true });
  expect(panel().units[0].state.settings.steps).toEqual({ step1Time: 60 });
});

test('a panel that is changed to another model gets the key records of that model', async () => {
  at.home.buttons = [];
  await save({ model: 66 });
  const device = at.home.devices.find(({ bdAddr }) => bdAddr === PANEL)!;
  const keys = () => at.home.buttons.map(({ name }) => name).sort().join('');
  expect([panel().state.pid, device.pid, keys()]).toEqual([66, 66, '12345678']);
  // The server was unreachable when the panel was changed to this product.
  at.home.buttons = [];
  await save({ pid: 66, model: 66 });
  expect(keys()).toBe('12345678');
});

test('a switch that fails to become a sensor shows no sensor', async () => {
  const convertible = { pid: 26, model: 68 };
  panel().state.pid = convertible.pid;
  panel().deafTo = ['vendorSend'];
  await hurried(() => save(convertible));
  expect([told, at.home.units.filter(({ bdAddr, appearanceType }) => bdAddr === PANEL && appearanceType === 'sensor').map(({ visible }) => visible)]).toEqual(['Operation failed', [false]]);
});

test('a switch becomes a sensor even if a response of the server is lost', async () => {
  panel().state.pid = 26;
  at.installation.faults.push({ route: `POST /api-home/v5/homes/lakeside/meshs/devices/bdAddr/${PANEL}/units`, kind: 'cut', times: 1 });
  await hurried(() => save({ pid: 26, model: 68 }));
  const sensors = at.home.units.filter(({ bdAddr, appearanceType }) => bdAddr === PANEL && appearanceType === 'sensor');
  expect([told, sensors.map(({ unit, visible }) => [visible, groups(unit)])]).toEqual(['Successful modified', [[true, [64]]]]);
});

test.each([[true, 10], [false, 0]])('a blank remote control gets default keys and stays awake, any other goes to sleep (blank: %s)', async (isBlank, written) => {
  const remote = { pid: 127, model: 127 };
  panel().state.lowPower = true;
  panel().state.buttons = {};
  await save({ ...remote, isBlank });
  letSleep(PANEL);
  const now = () => [Object.keys(panel().state.buttons).length, panel().isAsleep];
  for (let wait = 0; wait < 200 && String(now()) !== String([written, !isBlank]); wait++) await new Promise(resolve => setTimeout(resolve, 10));
  expect(now()).toEqual([written, !isBlank]);
});

test.each([[true, []], [false, [0, 1, 2, 3, 5, 6]]])('the keys of a remote control that users can\'t set control its new room, unless the server refuses that (%s)', async (isRefused, expected) => {
  const { btAddr, state } = [...world.meshes.get('1001')!.devices.values()].find(device => device.state.name === 'Bedside panel')!;
  state.buttons = {};
  if (isRefused) at.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'Try later' });
  await save({ btAddr, pid: 123, model: 123, roomId: 4 });
  const written = () => Object.keys(state.buttons).map(Number);
  for (let wait = 0; wait < 50 && written().length < 6; wait++) await new Promise(resolve => setTimeout(resolve, 10));
  expect([written(), told]).toEqual([expected, isRefused ? 'Try later' : 'Successful operation']);
});

test('a remote control that has missed the default of a key gets it again', async () => {
  panel().state.lowPower = true;
  panel().state.buttons = {};
  panel().deafTo = ['vendorSend'];
  await hurried(async () => {
    await save({ pid: 127, model: 127, isBlank: true });
    await new Promise(resolve => setTimeout(resolve, 1000));
    panel().deafTo = [];
    for (let wait = 0; wait < 200 && Object.keys(panel().state.buttons).length < 10; wait++) await new Promise(resolve => setTimeout(resolve, 500));
  });
  expect(Object.keys(panel().state.buttons)).toHaveLength(10);
});

test('a remote control whose page is reopened while saving gets no default keys, and stays awake', async () => {
  panel().state.lowPower = true;
  panel().state.buttons = {};
  const saving = save({ pid: 127, model: 127, isBlank: true });
  letSleep(PANEL);
  visitPanel(PANEL);
  await saving;
  await new Promise(resolve => setTimeout(resolve, 100));
  expect([panel().state.buttons, panel().isAsleep]).toEqual([{}, false]);
});

const LIST = 'GET /api-home/v5/homes/lakeside/meshs/devices/units';

test.each<[string, () => void, Partial<PanelChanges>, string, () => unknown, unknown]>([
  ['no record is written if the list of the server can\'t be loaded', () => at.installation.faults.push({ route: LIST, kind: 'error', value: 'Try later' }), { roomId: 4 }, 'Try later', () => groups(ITSELF), [0, 2]],
  ['hours that the panel doesn\'t accept aren\'t recorded', () => (panel().deafTo = ['vendorSend']), { hours: { startHour: 1, startMinute: 0, endHour: 2, endMinute: 0 } }, 'Operation failed', () => record(ITSELF).attr.panel?.bgEndHour, 5],
  ['a load that doesn\'t accept its groups stays where it is', () => (panel().deafTo = ['setGroups']), { hidden: { 0: true } }, 'Operation failed', () => [groups(0), record(0).visible], [[0, 2], true]],
])('%s, and the user sees an error', async (_, fail, changes, text, read, expected) => {
  fail();
  await hurried(() => save(changes));
  expect([told, read()]).toEqual([text, expected]);
});

test('nothing more is sent after the user has switched homes', async () => {
  at.installation.faults.push({ route: LIST, kind: 'slow', value: 30 });
  const saving = save({ roomId: 4 });
  AppGlobals.UUID = 'hillcrest';
  await saving;
  expect([at.written(), onPanel(), told]).toEqual([[], [[0, 2], [0, 2]], undefined]);
});
