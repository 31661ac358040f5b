import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { HomeChange } from '../../../core/HomeChange';
import { LoadingKind } from '../../../core/LoadingKind';
import { readHome } from '../../../core/homeDocuments';
import type { Navigator } from '../../../core/Screen';
import type { SceneItem } from '../../../core/types/cloud';
import { hear, settled, store } from '../../../home/cloudHome.fixture';
import { publishUnits } from '../../../home/lists/deviceLists';
import { airItemOf } from '../../../home/scenes/sceneRows';
import * as storing from '../../../home/scenes/storeShownScene';
import { bridge } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openLocalMesh } from '../../../mesh/demo/localMesh';
import { changeUnits } from '../../../mesh/devices/units';
import { replaceUnits, reportUnits } from '../../../mesh/devices/unitStates';
import { sceneState } from '../../../mesh/frames/sceneState';
import { PingUtil } from '../../../mesh/transport/PingUtil';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import type { Target } from '../../choice/targets';
import { moveCurtain } from '../../curtains/control';
import { recordingNavigator } from '../../screen.fixture';
import { DeviceConfigureSceneDetails } from '../DeviceConfigureSceneDetails/DeviceConfigureSceneDetails';
import { SceneChoice } from '../DevicesSceneQuick/SceneChoice';
import { SceneDetails } from '../SceneDetails/SceneDetails';

let fixture: JoinedHome;
let page: SceneDetails | DeviceConfigureSceneDetails;
let opened: Record<string, { callback(value: unknown): void }> = {};
const recorded = recordingNavigator();
const navigator = { ...recorded } as Navigator;
navigator.navigate = (route: string, params?: unknown) => {
  recorded.visited.push(route);
  opened[route] = params as (typeof opened)[string];
};
navigator.push = navigator.navigate;

const evening = () => fixture.home.scenes.find(({ name }) => name === 'Evening')!;
const levels = (items: readonly SceneItem[]) => Object.fromEntries(items.map(({ name, level }) => [name, level]));
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));
const rows = () => page.state.targets!.map(({ name }) => name);

beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { JOIN_MESH: 1, AUTHORITY: 'owner' });
  store('homeScene', structuredClone({ scenes: fixture.home.scenes }));
  // Every unit does as it is told, but for the sensor.
  const obey = (answer: 'onSceneRegStoreStatus' | 'onSceneRegDeleteStatus') => (addr: readonly number[], unitIndex: number) =>
    void setTimeout(() => bridge.report(answer, { status: 0, srcType: addr.length === 6 ? 2 : 1, addr: [...addr], unitIndex }), 1);
  bridge.answer('sceneAdd', obey('onSceneRegStoreStatus') as never);
  bridge.answer('sceneAddWithParameter', obey('onSceneRegStoreStatus') as never);
  bridge.answer('sceneDel', obey('onSceneRegDeleteStatus') as never);
  AppGlobals.ALL_DEVICES = AppGlobals.ALL_DEVICES_UNITS.map(({ controlId: btAddrStr }) => ({ btAddrStr, vAddr: btAddrStr.split(':').slice(2).map(byte => parseInt(byte, 16)) })) as typeof AppGlobals.ALL_DEVICES;
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  recorded.visited.splice(0);
  opened = {};
  hideToast();
});

afterEach(async () => {
  page.unmount();
  await fixture.close();
});

async function open<Page extends typeof page>(made: Page): Promise<Page> {
  page = made;
  made.mount();
  await settled();
  bridge.sent();
  return made;
}
const edit = () => open(new SceneDetails({ sceneId: 1, name: 'Evening', items: evening().items, router: 0 }, navigator));
const configure = () => open(new DeviceConfigureSceneDetails({ sceneId: 1, name: 'Evening', items: evening().items, tag: 'Scene' }, navigator));

test('in the virtual experience a scene is only stored on the phone', async () => {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111' });
  writeDemoHome();
  const lamps = openLocalMesh()!.mesh.devices.slice(0, 2).map(({ btAddr, index, name, level }) => ({ controlId: btAddr, index, name, level }));
  fixture.arrived();
  await open(new SceneDetails({ sceneId: 3, name: 'Party', devices: lamps, router: 1 }, navigator));
  const details = page as SceneDetails;
  details.level(details.state.targets![0] as never, 90, 1);
  await details.remove(details.state.targets![1]);
  await details.done();
  const again = new DeviceConfigureSceneDetails({ sceneId: 3, name: 'Party', items: [], tag: 'Scene' }, navigator);
  again.mount();
  await settled();
  expect([again.state.targets, recorded.visited]).toMatchObject([[{ name: lamps[0].name, level: 90 }], ['Main']]);
  again.unmount();
  expect([bridge.sent(), fixture.arrived()]).toEqual([[], []]);
  AppGlobals.MESH_DEMO = 0;
});

test('members are stored as they are, and an offline one stays in the scene unchanged', async () => {
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name !== 'Light strip');
  const details = await edit();
  expect(rows()).toEqual(['Ceiling lamp', 'Light strip', 'Curtain']);
  changeUnits(unit => (unit.name === 'Ceiling lamp' ? { ...unit, onOff: true, level: 20 } : unit));
  await details.done();
  expect([levels(evening().items), recorded.visited]).toEqual([{ 'Ceiling lamp': 20, 'Light strip': 60, Curtain: 0 }, ['back']]);
  expect(levels(readHome('homeScene')!.scenes.find(({ sceneId }) => sceneId === 1)!.items)).toEqual(levels(evening().items));
});

test('an air unit that was renamed since has its new name and keeps its values', async () => {
  const { bdAddr: controlId } = fixture.home.units.find(({ name, unit }) => name === 'Thermostat' && unit === 0)!;
  const item = airItemOf({ controlId, index: 0, name: 'Old name', apperanceType: 'HVAC', airType: 1, mode: 2, settingTemperature: 24.5, windSpeed: 3 });
  const details = await open(new SceneDetails({ sceneId: 1, name: 'Evening', items: [item], router: 0 }, navigator));
  expect(details.state.targets).toMatchObject([{ name: 'Thermostat', mode: 2, settingTemperature: 24.5, windSpeed: 3 }]);
});

test.each<[string, (details: SceneDetails, curtain: never) => void, number]>([
  ['stays as the scene has it', () => {}, 0],
  ['is stored where it was sent', (details, curtain) => details.level(curtain, 80, 1), 80],
  ['is stored where it was stopped', (details, curtain) => {
    details.level(curtain, 80, 1);
    details.stop(curtain);
  }, 50],
])('a curtain that is half-way when its scene is stored %s', async (_, touch, level) => {
  const details = await edit();
  const curtain = details.state.targets![2] as Target;
  touch(details, curtain as never);
  reportUnits({ [curtain.controlId]: [{ unit: 0, onoff: 1, level: 32750, temperature: 0, hue: 0, saturation: 0, functionId: 3 }] });
  publishUnits();
  await settled();
  expect(details.state.targets![2]).toMatchObject({ name: 'Curtain', level });
  await details.done();
  expect(levels(evening().items).Curtain).toBe(level);
});

test('a curtain that is still moving when its new scene is made is stored at its destination', async () => {
  const curtain = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Curtain')!;
  moveCurtain({ ...curtain, isGroup: false }, 80);
  const details = await open(new SceneDetails({ sceneId: 1, name: 'Party', devices: [curtain] as never, router: 1 }, navigator));
  await details.done();
  const sent = bridge.sent().filter(([name]) => name === 'levelSet').map(([, , , level]) => level);
  expect([levels(evening().items), sent]).toEqual([{ Curtain: 80 }, [52400]]);
});

test('a refusal by the server keeps the page open and the phone\'s list unchanged', async () => {
  const details = await edit();
  const loading = hear('loading');
  fixture.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'not today' });
  await details.done();
  expect([feedback.get().toast?.text, recorded.visited, loading, details.onBack()]).toEqual(['not today', [], [9, -1], false]);
  expect(readHome('homeScene')!.scenes.find(({ sceneId }) => sceneId === 1)!.items).toEqual(evening().items);
  fixture.installation.faults.length = 0;
  await details.done();
  expect(recorded.visited).toEqual(['back']);
});

test('if the server refuses a scene that the lamps have stored, it gets the scene when the user leaves', async () => {
  const details = await edit();
  changeUnits(unit => (unit.name === 'Ceiling lamp' ? { ...unit, onOff: true, level: 20 } : unit));
  fixture.installation.faults.push({ route: 'PUT /api-home', kind: 'error', value: 'busy', times: 1 });
  await details.done();
  details.unmount();
  await settled();
  expect([feedback.get().toast?.text, levels(evening().items)['Ceiling lamp']]).toEqual(['busy', 20]);
});

test.each([['on its lamps', edit], ['without its devices', configure]])('while the server doesn\'t answer, "Done" changes no device in a scene that is edited %s', async (_, begin) => {
  const details = await begin();
  fixture.installation.faults.push({ route: 'GET /api-home', kind: 'error', value: 'no internet', times: 1 });
  await details.done();
  expect([feedback.get().toast?.text, bridge.sent(), recorded.visited]).toEqual(['no internet', [], []]);
  await details.done();
  expect([bridge.sent().length > 0, recorded.visited.length]).toEqual([true, 1]);
});

test('a member without rights, or a phone outside the mesh, can\'t store a scene', async () => {
  const details = await edit();
  AppGlobals.AUTHORITY = 'user';
  await details.done();
  await details.remove(details.state.targets![0]);
  Object.assign(AppGlobals, { AUTHORITY: 'owner', JOIN_MESH: 0 });
  await details.done();
  expect([bridge.sent(), fixture.written(), rows().length]).toEqual([[], [], 3]);
});

test('switching homes while a scene is being stored changes neither home, and ends the overlay', async () => {
  const details = await edit();
  const before = structuredClone(evening().items);
  const loading = hear('loading');
  const storing = details.done();
  await pause(20);
  Object.assign(AppGlobals, { UUID: 'hillcrest', LOADING_TYPE: LoadingKind.STORE_SCENES });
  page.unmount();
  expect([loading, AppGlobals.IS_CONTROL_BTADDR]).toEqual([[9, -1], true]);
  await storing;
  expect([evening().items, fixture.written(), loading]).toEqual([before, [], [9, -1]]);
}, 10_000);

test.each([['on its lamps', edit], ['without its devices', configure]])('a scene that was opened in the previous home can\'t be stored in the new one when edited %s', async (_, begin) => {
  const details = await begin();
  AppGlobals.UUID = 'hillcrest';
  await details.done();
  await details.remove(details.state.targets![0]);
  expect([bridge.sent(), fixture.written()]).toEqual([[], []]);
  events.emit('create', HomeChange.SWITCHED);
  expect(recorded.visited).toEqual(['back']);
});

type Editor = typeof page;

test.each<[string, (details: Editor, remove: () => Promise<void>) => Promise<unknown>]>([
  ['the user leaves afterwards', (_, remove) => remove()],
  ['the user leaves meanwhile', (details, remove) => {
    const removing = remove();
    details.unmount();
    return removing;
  }],
  ['"Done" is pressed meanwhile', (details, remove) => Promise.all([remove(), details.done()])],
  ['the server is slow', async (details, remove) => {
    fixture.installation.faults.push({ route: 'PUT /api-home', kind: 'slow', value: 300, times: 1 });
    const storing = details.done();
    await pause(200);
    await remove();
    await storing;
  }],
])('a device that has deleted its part is also removed on the server: %s', async (_, leave) => {
  const details = await edit();
  await leave(details, () => details.remove(details.state.targets![1]));
  expect(rows()).toEqual(['Ceiling lamp', 'Curtain']);
  if (details.isMounted) details.unmount();
  await settled();
  expect(Object.keys(levels(evening().items)).sort()).toEqual(['Ceiling lamp', 'Curtain']);
});

test('a lamp that somebody else deletes leaves the open scene, and does not come back with "Done"', async () => {
  const details = await edit();
  const { bdAddr } = evening().items.find(({ name }) => name === 'Light strip')!;
  events.emit('delete_device', bdAddr!);
  expect(rows()).toEqual(['Ceiling lamp', 'Curtain']);
  await details.done();
  expect([Object.keys(levels(evening().items)).sort(), recorded.visited]).toEqual([['Ceiling lamp', 'Curtain'], ['back']]);
});

test('the page of a scene that somebody else deletes closes', async () => {
  (await edit()).focus();
  const notice = { resourceType: 'Scene', action: 'update' };
  events.emit('home_scene', notice);
  expect(recorded.visited).toEqual([]);
  store('homeScene', { scenes: fixture.home.scenes.filter(scene => scene !== evening()) });
  events.emit('home_scene', notice);
  expect(recorded.visited).toEqual(['back 1']);
});

test('the open page of a scene follows devices that somebody else adds or removes', async () => {
  const details = await edit();
  const { items } = evening();
  const { bdAddr } = fixture.home.units.find(({ name }) => name === 'Desk lamp')!;
  evening().items = [...items.filter(({ name }) => name !== 'Light strip'), { ...items[0], bdAddr, name: 'Desk lamp', level: 70 }];
  store('homeScene', structuredClone({ scenes: fixture.home.scenes }));
  for (let told = 0; told < 2; told++) events.emit('home_scene', { resourceType: 'Scene', action: 'update' });
  expect(rows()).toEqual(['Ceiling lamp', 'Curtain', 'Desk lamp']);
  await details.done();
  expect(Object.keys(levels(evening().items)).sort()).toEqual(['Ceiling lamp', 'Curtain', 'Desk lamp']);
});

test('levels that somebody else sets in the open scene stay when another lamp is set here', async () => {
  const details = await configure();
  const rowNamed = (name: string) => details.state.targets!.find(row => row.name === name) as Target;
  details.level(rowNamed('Light strip'), 10, 1);
  evening().items = evening().items.map(item => (item.name === 'Curtain' ? item : { ...item, level: 75 }));
  store('homeScene', structuredClone({ scenes: fixture.home.scenes }));
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' });
  expect([rowNamed('Ceiling lamp').level, rowNamed('Light strip').level]).toEqual([75, 10]);
  await details.done();
  expect(levels(evening().items)).toEqual({ 'Ceiling lamp': 75, 'Light strip': 10, Curtain: 0 });
});

test('a device that somebody else adds while the user is choosing stays, even if nothing is chosen', async () => {
  const details = await edit();
  details.openChoice();
  const choice = await fixture.open(new SceneChoice(opened.DevicesSceneQuick as never, navigator));
  const { items } = evening();
  const { bdAddr } = fixture.home.units.find(({ name }) => name === 'Desk lamp')!;
  evening().items = [...items, { ...items[0], bdAddr, name: 'Desk lamp', level: 70 }];
  store('homeScene', structuredClone({ scenes: fixture.home.scenes }));
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' });
  choice.unmount();
  expect(rows()).toEqual(['Ceiling lamp', 'Light strip', 'Curtain', 'Desk lamp']);
  await details.done();
  expect(Object.keys(levels(evening().items)).sort()).toEqual(['Ceiling lamp', 'Curtain', 'Desk lamp', 'Light strip']);
});

test('a device that was removed and chosen again stays, even if its removal is reported only now', async () => {
  const details = await edit();
  const all = details.state.targets!;
  details.openChoice();
  opened.DevicesSceneQuick.callback(all.filter(({ name }) => name !== 'Light strip'));
  opened.DevicesSceneQuick.callback([...all]);
  evening().items = evening().items.filter(({ name }) => name !== 'Light strip');
  store('homeScene', structuredClone({ scenes: fixture.home.scenes }));
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' });
  expect(rows()).toContain('Light strip');
});

test('a silent lamp is left out until it answers, and leaving the page restores its old part', async () => {
  const details = await edit();
  const before = evening().items.find(({ name }) => name === 'Light strip');
  jest.spyOn(storing, 'storeShownScene').mockImplementationOnce(async (_, told) => ({ items: [], failed: told.filter(({ name }) => name === 'Light strip') as never }));
  await details.done();
  expect([evening().items, details.failed.get().length, recorded.visited]).toEqual([[], 1, []]);
  // Meanwhile another user changes another scene.
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' });
  details.unmount();
  await settled();
  expect(evening().items).toEqual([before]);
});

test('after saving a new scene without a silent lamp, the back key leads to the home tab', async () => {
  const devices = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name === 'Ceiling lamp' || name === 'Light strip') as never[];
  const details = await open(new SceneDetails({ sceneId: 1, name: 'Party', devices, router: 1 }, navigator));
  expect([details.onBack(), recorded.visited]).toEqual([false, []]);
  const { storeShownScene } = storing;
  jest.spyOn(storing, 'storeShownScene').mockImplementationOnce(async (sceneId, [lamp, strip], goesOn) => ({ items: (await storeShownScene(sceneId, [lamp], goesOn)).items, failed: [strip as never] }));
  await details.done();
  expect([evening().items.length, details.failed.get().length]).toEqual([1, 1]);
  expect([details.onBack(), recorded.visited]).toEqual([true, ['Main']]);
});

test('a new member that comes back shows what it will store, and not what was set while it was offline', async () => {
  const { controlId, index } = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Desk lamp')!;
  changeUnits(unit => (unit.controlId === controlId ? { ...unit, onOff: true, level: 20 } : unit));
  const all = AppGlobals.ALL_DEVICES_UNITS;
  replaceUnits(all.filter(unit => unit.controlId !== controlId));
  const details = await open(new SceneDetails({ sceneId: 9, name: 'New', devices: [{ controlId, index }], router: 1 }, navigator));
  jest.useFakeTimers();
  details.level(details.state.targets![0] as Target, 70, 1);
  jest.advanceTimersByTime(6000);
  jest.useRealTimers();
  replaceUnits(all);
  events.emit('devices_change', 1);
  await settled();
  expect(details.state.targets).toMatchObject([{ level: 20, onOff: true }]);
});

test('delay and fade time are set on the row that was opened, and stay when devices are chosen again', async () => {
  const details = await edit();
  details.openColour(details.state.targets![0] as never);
  opened.ColorControl.callback({ transitionTime: 800, delayTime: 3000, rhythmValue: 19, level: 5, hue: -1, temperature: 1 });
  details.openChoice();
  opened.DevicesSceneQuick.callback([...details.state.targets!.filter(({ name }) => name !== 'Curtain'), { ...AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Desk lamp')!, isGroup: false }]);
  await settled();
  expect(details.state.targets).toMatchObject([
    { name: 'Light strip', delayTime: 0 }, { name: 'Desk lamp', transitionTime: 0 }, { name: 'Ceiling lamp', transitionTime: 800, delayTime: 3000, rhythmType: 'ctl', level: 0 },
  ]);
  await details.done();
  expect([Object.keys(levels(evening().items)).sort(), recorded.visited.at(-1)]).toEqual([['Ceiling lamp', 'Desk lamp', 'Light strip'], 'Main']);
});

test('the times of one item can\'t be copied to an offline lamp, as it keeps its part', async () => {
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name !== 'Light strip');
  const details = await edit();
  details.openColour(details.state.targets![0] as never);
  expect(opened.ColorControl).toMatchObject({ chooseData: [{ name: 'Curtain' }] });
});

test('a scene edited without its devices is sent to them only with "Done"', async () => {
  const details = await configure();
  const [lamp, strip, curtain] = details.state.targets! as never[];
  details.toggle(lamp);
  details.level(strip, 80, 1);
  for (const isOn of [false, true]) {
    details.toggle(details.state.targets![1] as never);
    expect(details.state.targets![1]).toMatchObject({ onOff: isOn, level: isOn ? 80 : 0 });
  }
  details.level(strip, 30, 0);
  details.level(curtain, 80, 1);
  details.openColour(strip);
  opened.ColorControl.callback({ transitionTime: 0, delayTime: 0, rhythmValue: 0, level: 35, hue: 7.5, temperature: -1, deltaUv: 0 });
  expect(bridge.sent()).toEqual([]);
  await details.done();
  expect(bridge.sent().filter(([name]) => name === 'sceneAddWithParameter')).toHaveLength(3);
  expect([levels(evening().items), recorded.visited.at(-1)]).toEqual([{ 'Ceiling lamp': 0, 'Light strip': 35, Curtain: 80 }, 'back 2']);
});

test.each<[string, (details: Editor) => unknown]>([
  ['it was saved on its lamps before', () => {}],
  ['the lamp has just been added', details => {
    const { targets } = details.state;
    details.openChoice();
    opened.DevicesSceneQuick.callback(targets!.filter(({ name }) => name !== 'Light strip'));
    opened.DevicesSceneQuick.callback([{ ...AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Light strip')!, isGroup: false }]);
  }],
])('a lamp that never had a colour isn\'t red in a scene that is edited without its devices: %s', async (_, change) => {
  changeUnits(unit => (unit.name === 'Light strip' ? { ...unit, onOff: true, level: 40, hue: 0, saturation: 0 } : unit));
  const live = await edit();
  await live.done();
  live.unmount();
  const details = await configure();
  change(details);
  await details.done();
  const stored = bridge.sent().filter(([name]) => name === 'sceneAddWithParameter').map(call => sceneState.read(call[5] as number[]));
  expect(stored).toContainEqual({ first: 26200, second: 0, third: 1 });
});

test('a scene edited without its devices can\'t be saved before the mesh has reported them all', async () => {
  const details = await configure();
  AppGlobals.ALL_DEVICES_NUM = AppGlobals.ALL_DEVICES.length + 1;
  PingUtil.PING_STATUS = 0;
  await details.done();
  expect([bridge.sent(), fixture.written(), feedback.get().toast?.text]).toEqual([[], [], 'Data synchronization, try again later']);
  PingUtil.PING_STATUS = PingUtil.PING_FINISH;
  await details.done();
  expect(recorded.visited).toEqual(['back 2']);
});

test('newly chosen devices are listed below those that were in the scene', async () => {
  const details = await configure();
  const lamp = { ...AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Desk lamp')!, isGroup: false };
  const [ceiling, strip, curtain] = details.state.targets!;
  details.openChoice();
  opened.DevicesSceneQuick.callback([lamp, curtain, strip, ceiling]);
  expect(rows()).toEqual(['Ceiling lamp', 'Light strip', 'Curtain', 'Desk lamp']);
});

test.each([['the coldest white of a ready-made scene', -1, 65535], ['a colour', 3640, -1]])('a lamp\'s page opens with what the scene has: %s', async (_, hue, temperature) => {
  // Like older records, without a saturation. Its colour is shown at full saturation.
  const items = evening().items.map(item => ({ ...item, temperature: -1, hue, saturation: 0 }));
  const details = await open(new DeviceConfigureSceneDetails({ sceneId: 1, name: 'Evening', items, tag: 'Scene' }, navigator));
  details.openColour(details.state.targets![1] as never);
  expect(opened.ColorControl).toMatchObject({ name: 'Light strip', hue, temperature, saturation: 65535 });
});

test.each([['live', 0], ['for later', 1]])('slats edited %s start with the position stored in the scene, even while offline', async (_, isForLater) => {
  const blind = AppGlobals.ALL_DEVICES_UNITS.find(({ name }) => name === 'Terrace blind')!;
  const items = [[0, 70], [1, 40]].map(([unit, level]) => ({ ...evening().items[2], name: blind.name, bdAddr: blind.controlId, unit, level, onOff: true }));
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit !== blind);
  PingUtil.PING_STATUS = 0;
  const Editor = isForLater ? DeviceConfigureSceneDetails : SceneDetails;
  const details = await open(new Editor({ sceneId: 1, name: 'Evening', items, tag: 'Scene', router: 0 } as never, navigator));
  details.detailsOf(details.state.targets![0] as never).open();
  expect(opened.CurtainControl).toMatchObject({ item: { level: 70, angle: 40 } });
});
