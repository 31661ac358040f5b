import { AppGlobals } from '../../../core/AppGlobals';
import { ConfigStore, homeKey, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import type { Navigator } from '../../../core/Screen';
import type { DeviceUnit } from '../../../core/types/cloud';
import type { AdvancedSceneAction, AdvancedSceneEntry, GatewayScenes } from '../../../core/types/gateway';
import type { HomeAirDevice } from '../../../core/types/home';
import { hear, settled, store } from '../../../home/cloudHome.fixture';
import { AdvanceSceneUtil, gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { COLOUR_CHANGE, CUSTOMIZE, ENDLESS, FUSION, LEVEL_RACE, SWITCH_RACE, type Pass } from '../../../home/scenes/dynamicModels';
import { storedLists } from '../../automations/targets';
import { gatewayUnit } from '../../choice/AirUnits';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import { recordingNavigator } from '../../screen.fixture';
import { EditDynamicScene } from './EditDynamicScene';
import { passOfRows, storedRow } from './rows';

let fixture: JoinedHome;
let kept: GatewayScenes;
let navigator: ReturnType<typeof recordingNavigator>;
/** What the last page was opened with. */
let opened: { callback(value: unknown): void };

const toast = () => feedback.get().toast?.text;
const lamp = (name: string) => AppGlobals.ALL_DEVICES_UNITS.find(unit => unit.name === name)!;
const addressOf = (name: string) => lamp(name).controlId.replaceAll(':', '');
const act = (target: string, action: string, ...parameter: number[]): AdvancedSceneAction =>
  ({ time: 500, type: target.length > 3 ? 'single' : 'group', target, action, parameter, transitionTime: 1000 });
const entry = (id: number, name: string, more: Partial<AdvancedSceneEntry> = {}): AdvancedSceneEntry =>
  ({ id, name, icon: 2, actionLoopCounter: 5, actionRoundEndTime: 2500, actions: [act('1', 'onoff', 1)], appMode: 0, appTime: 2000, appTemperature: 0, ...more });
const stored = (id: number) => kept.advancedScene.find(known => known.id === id);

beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner' });
  store('homeAirSystemDevices', { airSystems: [] });
  kept = { advancedScene: [entry(10000, 'Rain'), entry(10002, 'Storm')], schedule: [], devices: [] };
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  jest.spyOn(gatewayScenes, 'change').mockImplementation(async edit => {
    const changed = edit(structuredClone(kept));
    kept = changed ?? kept;
    return changed;
  });
  navigator = recordingNavigator();
  navigator.navigate = ((route: string, params: typeof opened) => {
    navigator.visited.push(route);
    opened = params;
  }) as Navigator['navigate'];
});
afterEach(async () => {
  jest.restoreAllMocks();
  await fixture.close();
});

const open = (params: EditDynamicScene['params'] = {}) => fixture.open(new EditDynamicScene(params, navigator));

function add(page: EditDynamicScene, ...targets: object[]): void {
  page.add();
  opened.callback(targets);
}

function turnTo(page: EditDynamicScene, model: number): void {
  page.chooseModel();
  opened.callback(model);
}

test('a new dynamic scene gets the first free id, and is read back as it was saved', async () => {
  const heard = hear('update_dynamic_scene');
  const page = await open({ roomId: 2 });
  add(page, lamp('Ceiling lamp'), lamp('Ceiling lamp'));
  const [first, second] = page.state.rows!;
  page.change(first.key, { level: 100, temperature: 50, onOff: true });
  page.change(second.key, { level: 50, delay: 2000, time: 500 });
  page.setState({ name: 'Dawn' });
  await page.done();
  const target = `${addressOf('Ceiling lamp')}0001`;
  expect(stored(10001)).toEqual({
    id: 10001, name: 'Dawn', icon: 0, roomId: 2, actionLoopCounter: ENDLESS, actionRoundEndTime: 3500, advancedScenes: [], stop: [], appMode: 0, appTime: 2000, appTemperature: 0,
    actions: [
      { time: 0, type: 'single', target, action: 'ctl', parameter: [65535, 32750, 0], transitionTime: 0 },
      { time: 2000, type: 'single', target, action: 'ctl', parameter: [32750, 0, 0], transitionTime: 500 },
    ],
  });
  expect([toast(), heard, navigator.visited.at(-1)]).toEqual(['Successful operation', [0], 'back']);

  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  const again = await open({ sceneId: 10001 });
  expect(again.state).toMatchObject({ name: 'Dawn', roomId: 2, cycleCount: 0, rows: [{ name: 'Ceiling lamp', level: 100, temperature: 50 }, { level: 50, delay: 2000, time: 500 }] });
  const before = structuredClone(kept);
  await again.done();
  expect(kept).toEqual(before);
});

test('a fusion scene stores the scenes that it plays, the pauses between them, and those that it ends', async () => {
  kept.advancedScene.push(entry(10005, 'Both', { actions: [], advancedScenes: [10000, 10002], appMode: FUSION }));
  const page = await open();
  add(page, lamp('Floor lamp'));
  turnTo(page, FUSION);
  expect(page.state.rows).toEqual([]);
  add(page, { sceneId: 10000, name: 'Rain' }, { sceneId: 10002, name: 'Storm' }, { sceneId: 10000, name: 'Rain' });
  page.change(page.state.rows![1].key, { delay: 3000 });
  page.chooseStopScenes();
  opened.callback([{ sceneId: 10005, name: 'Both' }]);
  page.setState({ name: 'Weather' });
  await page.done();
  expect([stored(10001), stored(10003)]).toMatchObject([{ name: '', actionRoundEndTime: 3000, actions: [] }, { name: 'Weather', advancedScenes: [10000, 10002, 10001, 10000], stop: [10005], actions: [] }]);

  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  expect((await open({ sceneId: 10003 })).state).toMatchObject({ rows: [{ name: 'Rain', delay: 0 }, { name: 'Storm', delay: 3000 }, { name: 'Rain', delay: 0 }], stopScenes: [{ sceneId: 10005 }] });
  expect((await open({ sceneId: 10000 })).state.isMerge).toBe(true);
});

test.each<[string, () => void]>([
  ['somebody else has deleted it', () => void (kept = { ...kept, advancedScene: [] })],
  ['the gateway refuses', () => jest.spyOn(gatewayScenes, 'change').mockResolvedValue(undefined)],
])('when %s, the page stays open with its rows, and nothing is written', async (_, happen) => {
  const page = await open({ sceneId: 10000 });
  happen();
  const before = structuredClone(kept);
  await page.done();
  expect([kept, toast(), navigator.visited, page.state.rows!.length, page.state.isSaving]).toEqual([before, 'Operation failed', [], 1, false]);
});

test('if two users edit the same scene, saving keeps what the other one has changed', async () => {
  const [renaming, extending] = [await open({ sceneId: 10000 }), await open({ sceneId: 10000 })];
  renaming.setState({ name: 'Drizzle' });
  add(extending, lamp('Floor lamp'));
  await extending.done();
  await renaming.done();
  expect(stored(10000)).toMatchObject({ name: 'Drizzle', actions: [{}, {}] });
  extending.change(extending.state.rows![0].key, { delay: 700 });
  await extending.done();
  expect(stored(10000)).toMatchObject({ name: 'Drizzle', actions: [{ time: 700 }, {}] });
});

test('a lamp that someone else deletes leaves the open scene, and does not come back when it is saved', async () => {
  const page = await open({ sceneId: 10000 });
  add(page, lamp('Floor lamp'), lamp('Ceiling lamp'));
  events.emit('delete_device', String(lamp('Floor lamp').controlId));
  expect(page.state.rows).toMatchObject([{}, { name: 'Ceiling lamp' }]);
  await page.done();
  expect(stored(10000)!.actions).toHaveLength(2);
});

test('unchanged actions are saved exactly as they were read, and changed ones as the page shows them', async () => {
  const target = `${addressOf('Ceiling lamp')}0001`;
  const actions = [act(target, 'onoff', 1), act(target, 'ctl', 6554, 30000, 5), act(target, 'dynamicFast')];
  kept.advancedScene = [entry(10000, 'Rain', { actions, appMode: 40 })];
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  const page = await open({ sceneId: 10000 });
  page.change(page.state.rows![0].key, { delay: 700 });
  await page.done();
  expect(stored(10000)).toMatchObject({ appMode: 0, actions: [{ ...actions[0], time: 700 }, actions[1], actions[2]] });
  page.change(page.state.rows![0].key, { level: 20 });
  await page.done();
  expect(stored(10000)!.actions![0]).toMatchObject({ action: 'level', parameter: [13100] });
});

test.each([
  ['a colour change', 'turns its lamps off, as the page shows', COLOUR_CHANGE, [['loopLumeno', 1]], ['level', 0]],
  ['a switch race', 'still turns its lamps on', SWITCH_RACE, [['onoff', 1], ['onoff', 0]], ['onoff', 1]],
] as const)('%s that becomes a customized scene %s', async (_, _does, appMode, before, [action, value]) => {
  const target = `${addressOf('Floor lamp')}0001`;
  kept.advancedScene = [entry(10000, 'Rain', { actions: before.map(([name, parameter]) => act(target, name, parameter)), appMode })];
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  const page = await open({ sceneId: 10000 });
  turnTo(page, CUSTOMIZE);
  await page.done();
  expect(stored(10000)).toMatchObject({ appMode: CUSTOMIZE, actions: [{ target, action, parameter: [value] }] });
});

test('a second "Done", after a lost answer or a quick tap, makes no second scene', async () => {
  const page = await open();
  add(page, lamp('Floor lamp'));
  page.setState({ name: 'Dawn' });
  jest.mocked(gatewayScenes.change).mockImplementationOnce(async edit => void (kept = edit(structuredClone(kept))!));
  await page.done();
  expect(toast()).toBe('Operation failed');
  page.setState({ name: 'Dusk' });
  await page.done();
  await page.done();
  expect(kept.advancedScene.map(({ id, name }) => [id, name])).toEqual([[10000, 'Rain'], [10002, 'Storm'], [10001, 'Dusk']]);
});

test('a scene that cannot be read shows no rows that could be saved over it', async () => {
  jest.spyOn(AdvanceSceneUtil, 'cacheDetail').mockResolvedValue(false);
  ConfigStore.putValue(homeKey('lakeside', 'meshAdvanceSceneDetail'), '0');
  const page = await open({ sceneId: 10000 });
  expect([page.state.rows, page.state.hasLoadFailed]).toEqual([undefined, true]);
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  await page.load();
  expect([page.state.rows!.length, page.state.hasLoadFailed]).toEqual([1, false]);
});

test('a scene that is missing in the phone\'s copy is read from the gateway', async () => {
  const read = jest.spyOn(gatewayScenes, 'read').mockResolvedValue({ ...kept, advancedScene: [entry(10007, 'Fog')] });
  const page = await open({ sceneId: 10007 });
  expect(page.state).toMatchObject({ isGone: false, name: 'Fog', rows: [{}] });
  page.focus();
  events.emit('mesh_advance_scene_detail', '1');
  await settled();
  expect(navigator.visited).toEqual([]);
  read.mockResolvedValue(undefined);
  expect((await open({ sceneId: 10007 })).state.isGone).toBe(true);
});

test('"Done" reports what is missing, and air units are allowed only in timed scenes that run once', async () => {
  const page = await open();
  const told = async () => {
    await page.done();
    return toast();
  };
  expect(await told()).toBe('Please enter a name');
  page.setState({ name: 'Dawn' });
  expect(await told()).toBe('Please select');
  add(page, lamp('Floor lamp'), gatewayUnit({ index: 2, uid: '', name: 'Hall', systemType: 'iracc', versionType: 'system1', groupId: 1 } as HomeAirDevice));
  expect(await told()).toMatch(/^This scene includes air conditioning/);
  turnTo(page, LEVEL_RACE);
  expect(page.state.rows!.map(({ name }) => name)).toEqual(['Floor lamp']);
  page.setState({ level: '101' });
  expect(await told()).toBe('Please enter brightness(1-100)');
  turnTo(page, COLOUR_CHANGE);
  page.setState({ time: '0' });
  expect(await told()).toBe('Please enter the time (Milliseconds)');
  AppGlobals.AUTHORITY = AppGlobals.USER;
  page.setState({ time: '500' });
  await page.done();
  expect([kept.advancedScene.length, navigator.visited.includes('back')]).toEqual([2, false]);
});

test('the back key during sorting restores the old order', async () => {
  const page = await open();
  add(page, lamp('Floor lamp'), lamp('Desk lamp'));
  const names = () => page.state.rows!.map(({ name }) => name);
  page.startSorting();
  page.move(0, 1);
  expect([page.onBack(), names(), page.onBack()]).toEqual([true, ['Floor lamp', 'Desk lamp'], false]);
  page.startSorting();
  page.move(0, 1);
  page.endSorting();
  expect(names()).toEqual(['Desk lamp', 'Floor lamp']);
});

describe('stored actions', () => {
  const SENSOR = 'A1:B2:C3:D4:E5:01';
  const sensor = 'A1B2C3D4E501';
  const pass = (action: AdvancedSceneAction, model = 0): Pass => {
    const lists = { ...storedLists(), units: [...storedLists().units, { bdAddr: SENSOR, unit: 0, name: 'Stairs', appearanceType: 'sensor', pid: 163, cid: 32771 } as DeviceUnit] };
    return passOfRows(model, [{ ...storedRow(action, lists), stored: undefined }], { time: 500, level: 100, isWarm: false, colours: 0, cycles: 1 });
  };

  test.each<[string, string, string, ...number[]]>([
    ['a lamp that is the fifth of its device', 'A1B2C3D4E50200016', 'level', 6550],
    ['a lamp that fades out', 'A1B2C3D4E5020001', 'level', 0],
    ['a colour', 'A1B2C3D4E5020002', 'hsl', 65535, 32767, 65535],
    ['the load of a sensor', `${sensor}0002`, 'onoff', 1],
    ['floor heating', 'A1B2C3D4E5030001', 'tcMesh', 7, 1, 8, 220],
  ])('%s stays what it was when its values are set anew', (_, target, action, ...parameter) => {
    const told = act(target, action, ...parameter);
    expect(pass(told).actions).toEqual([told]);
  });

  test('an air unit that is off is saved with default values', () => {
    const told = { ...act('2', 'airCondition', 0, 2, 25, 3), type: 'iracc', transitionTime: 0 };
    expect(pass(told).actions).toEqual([{ ...told, parameter: [0, 8, 16, 1] }]);
  });

  test('a scene with a ready-made model uses only the lamp of an action, not its values', () => {
    expect(pass(act(`${sensor}0002`, 'onoff', 1), SWITCH_RACE).actions.map(({ target, time }) => [target, time])).toEqual([[`${sensor}0001`, 0], [`${sensor}0001`, 500]]);
  });
});
