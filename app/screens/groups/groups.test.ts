import { GroupService } from '../../cloud/services/GroupService';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { feedback } from '../../core/feedback';
import { readHome } from '../../core/homeDocuments';
import { LoadingKind } from '../../core/LoadingKind';
import type { DeviceSensor, RhythmPoint, SceneItem } from '../../core/types/cloud';
import type { UnitView } from '../../core/types/mesh';
import { changeMembership } from '../../home/configuration/changeMembership';
import { hear, settled, store } from '../../home/cloudHome.fixture';
import { until } from '../../home/hub/home.fixture';
import { publishUnits } from '../../home/lists/deviceLists';
import { hexStringToBytesInv } from '../../mesh/BleUtil/addresses';
import { bridge } from '../../mesh/control/fakeMesh';
import { openJoinedHome, type JoinedHome } from '../choice/home.fixture';
import { recordingNavigator } from '../screen.fixture';
import { ChooseDevice } from './ChooseDevice/ChooseDevice';
import { EditGroup } from './EditGroup/EditGroup';

jest.mock('../../home/configuration/changeMembership');

let fixture: JoinedHome;
let page: ChooseDevice | EditGroup;
const navigator = recordingNavigator();
/** Names of the lamps that never answer. */
let silent: string[];

beforeEach(async () => {
  fixture = await openJoinedHome();
  Object.assign(AppGlobals, { LATITUDE: 50, LONGITUDE: 8, AUTHORITY: 'owner', LOADING_TYPE: LoadingKind.CONFIGURE_GROUPS });
  ConfigStore.putValue('using', '1001');
  navigator.visited.splice(0);
  silent = [];
  jest.mocked(changeMembership).mockImplementation(async (units, { send }) => {
    units.forEach(send);
    return units.filter(unit => silent.includes((unit as unknown as UnitView).name));
  });
});

afterEach(() => fixture.close());

async function open<Page extends typeof page>(opened: Page): Promise<Page> {
  page = await fixture.open(opened);
  bridge.sent();
  fixture.arrived();
  return opened;
}

const livingRoom = { name: 'Living room', roomId: 1, apperanceType: 'light' as const, key: 'opener', callback: () => {} };
const addressOf = (name: string) => fixture.home.units.find(unit => unit.name === name)!.bdAddr;
/** Calls hold the bytes of an address, the last one first. */
const nameAt = (bytes: unknown) => fixture.home.units.find(({ bdAddr }) => String(hexStringToBytesInv(bdAddr)) === String(bytes))?.name;
const choose = (name: string) => open(new ChooseDevice({ ...livingRoom, btAddr: addressOf(name), unitIndex: 0 }, navigator));
const edit = () => open(new EditGroup({ ...livingRoom, groupId: 160, tag: 'DeviceSetting' }, navigator));

const rows = () => page.state.sections!.flatMap(({ items }) => items);
const tick = (...names: string[]) => names.forEach(name => page.tickItem(rows().find(item => item.name === name)!));
const ticked = () => rows().filter(({ key }) => page.state.ticked.has(key)).map(({ name }) => name);
const toast = () => feedback.get().toast?.text;
const sent = () => bridge.sent().map(([name]) => name).filter(name => !['getVirtualAddr', 'allDevicesStatus'].includes(name));

/** The group of ceiling lamps has a scene, a rhythm and a sensor. */
function furnish(): void {
  const { scenes, groups, rhythms, sensors } = fixture.home;
  scenes[2].items.push({ ...scenes[2].items[0], destType: 'group', groupId: 160, bdAddr: undefined } as SceneItem);
  Object.assign(groups.find(({ groupId }) => groupId === 160)!, { rhythmEffective: true, transitionTime: 700 });
  const point = (key: number, owner: Partial<RhythmPoint>) => ({ uid: `${owner.destType} ${key}`, key, level: 10 * key, temp: 50, time: `${key}:00`, flag: false, ...owner }) as RhythmPoint;
  rhythms.push(...[0, 1, 2, 3, 4, 5].map(key => point(key, { destType: 'group', groupId: 160 })));
  rhythms.push(point(0, { destType: 'unit', bdAddr: addressOf('Light strip'), unit: 0, level: 99 }));
  Object.assign(sensors[0], { destType: 'group', destGroup: 160, sensorMode: 'exists', timeType: 1, startHour: 22, endHour: 6 } satisfies Partial<DeviceSensor>);
}

const light = () => ['lightDefaultTransitionTimeSet', 'dynamicSet', 'astroRegSet'];
const sensor = () => ['sensorMotionStepSettingSetGroup', 'sensorMotionActiveLimitAddGroup'];

test('a unit joins at most one group, and gets the group\'s scenes, light settings and sensors', async () => {
  furnish();
  const choice = await choose('Light strip');
  expect([rows().map(({ name }) => name), ticked()]).toEqual([['Ceiling', 'Light strip', 'Floor lamp'], ['Light strip']]);
  await choice.confirm();
  expect(toast()).toBe('Please choose');

  tick('Floor lamp', 'Ceiling');
  await choice.confirm();
  await settled();
  const calls = bridge.sent();
  expect(calls.filter(([name]) => name === 'setGroups').map(([, , ...values]) => values)).toEqual([[0, [0, 160, 1]], [0, [0, 160, 1]]]);
  const names = calls.map(([name]) => name);
  expect(names).toEqual(expect.arrayContaining([...light(), ...sensor()]));
  // The others may have a fade time and a rhythm of their own.
  expect(calls.filter(([name]) => light().some(part => String(name).startsWith(part))).map(([, address]) => nameAt(address)).sort()).toEqual([
    'Floor lamp', 'Floor lamp', 'Floor lamp', 'Light strip', 'Light strip', 'Light strip',
  ]);
  expect(calls.find(([name]) => name === 'sensorMotionActiveLimitAddGroup')!.slice(5, 9)).toEqual([22, 0, 6, 0]);
  // Their firmware accepts no parameters, so they are set to the scene's state first. The strip has its own colour in the scene.
  expect(calls.filter(([name]) => /^(hslSet|ctlSet|sceneAdd)$/.test(name)).map(([name, address]) => `${name} ${nameAt(address)}`)).toEqual([
    'hslSet Light strip', 'sceneAdd Light strip', 'sceneAdd Floor lamp',
  ]);
  const own = fixture.home.rhythms.filter(({ bdAddr }) => bdAddr === addressOf('Light strip'));
  expect(own.map(({ key, level }) => [key, level]).sort()).toEqual([0, 1, 2, 3, 4, 5].map(key => [key, 10 * key]));
  const recorded = (lamp: string) => fixture.home.units.find(({ name }) => name === lamp)!.attr!.light;
  expect([recorded('Light strip'), recorded('Floor lamp')]).toMatchObject([{ rhythmEffective: true, transitionTime: 700 }, { transitionTime: 700 }]);
  expect([navigator.visited, toast()]).toEqual([['back 2'], 'Please choose']);
});

test.each<[string, DeviceSensor['sensorMode'], string[], boolean]>([
  ['goes off again after the scene', 'exists', ['oneCmdMultiDevices'], true],
  ['stays on if the sensor works like a key', 'constantIllumination', ['oneCmdMultiDevices'], false],
  ['stays on if the sensor is an older one', 'exists', [], false],
])('a lamp that joins a group with a sensor scene %s', async (_, sensorMode, deviceFunction, isTold) => {
  furnish();
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => ({ ...unit, deviceFunction }));
  const { scenes, sensors } = fixture.home;
  Object.assign(sensors[0], { destType: 'scene', destGroup: undefined, destScene: scenes[2].sceneId, sensorMode, step1Time: 90 });
  store('homeScene', { scenes });
  const choice = await choose('Light strip');
  tick('Ceiling');
  await choice.confirm();
  await settled();
  const steps = bridge.sent().filter(([name]) => name === 'sensorMotionStepSettingSetGroup').map(([, groupId, , offTime]) => [groupId, offTime]);
  expect(steps).toEqual(isTold ? [[160, 90]] : []);
});

test('lamps that leave the active hours to their sensor store none when they join a group', async () => {
  furnish();
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => ({ ...unit, profileVer: 28 }));
  const choice = await choose('Light strip');
  tick('Ceiling');
  await choice.confirm();
  await settled();
  expect(sent().filter(name => /^sensorMotion(?!ActiveLimitDel)/.test(name))).toEqual(['sensorMotionStepSettingSetGroup']);
});

test('the action of an older sensor is sent to its group again when a lamp joins', async () => {
  furnish();
  const { sensors } = fixture.home;
  // The newer sensors send the action each time.
  sensors.push(
    { ...sensors[0], uid: 'older', bdAddr: addressOf('Study sensor'), function: 3, step1Level: 26200 },
    { ...sensors[0], uid: 'newer', bdAddr: addressOf('Hallway sensor') },
    { ...sensors[0], uid: 'of one', bdAddr: addressOf('Door sensor'), function: 3, step1Level: 6550, destType: 'unit', destBdAddr: addressOf('Ceiling lamp'), destUnit: 0 },
  );
  const choice = await choose('Floor lamp');
  tick('Ceiling');
  await choice.confirm();
  const told: unknown[][] = [];
  await until(() => told.push(...bridge.sent().filter(([name]) => name.startsWith('sensorMotionStepSettingSet'))) > 0 && told.at(-1)!.includes(6550));
  expect(told.at(-2)).toEqual(expect.arrayContaining([160, 3, 26200]));
});

test.each([
  ['GET /api-home/v5/homes/lakeside/scenes', [...light(), ...sensor()]],
  ['GET /api-home/v5/homes/lakeside/groups/groupId/160', [...sensor(), 'sceneAdd']],
  ['GET /api-home/v5/homes/lakeside/devices/sensors', [...light(), 'sceneAdd']],
])('a lamp that joins a group still gets the other settings if %s fails, and the page closes once', async (route, others) => {
  furnish();
  const choice = await choose('Floor lamp');
  const loading = hear('loading');
  fixture.installation.faults.push({ route, kind: 'error', value: 'busy' });
  tick('Ceiling');
  await choice.confirm();
  await settled();
  expect(sent()).toEqual(expect.arrayContaining(others));
  expect([navigator.visited, loading, toast()]).toEqual([['back 2'], [8, -1], 'busy']);
});

test('a new group needs a name and the server, and names the lamps that do not answer before it closes', async () => {
  const choice = await choose('Floor lamp');
  tick('Light strip');
  await choice.confirm();
  for (const name of ['', 'a/b', '字'.repeat(11)]) await choice.create(name);
  expect([fixture.written(), toast(), choice.state.isNaming]).toEqual([[], 'The name is too long, please re-enter', true]);

  fixture.installation.faults.push({ route: 'POST /api-home', kind: 'error', value: 'No more groups', times: 1 });
  await choice.create('Corner');
  expect([toast(), choice.state.isNaming, sent()]).toEqual(['No more groups', false, []]);

  silent = ['Floor lamp'];
  await choice.confirm();
  await Promise.all([choice.create('字'.repeat(10)), choice.create('Twice')]);
  await settled();
  expect(fixture.home.groups.at(-1)).toMatchObject({ groupId: 162, name: '字'.repeat(10), parentGroupId: 1, sort: 256 });
  expect([choice.state.failed?.map(({ name }) => name), navigator.visited]).toEqual([['Floor lamp'], []]);
  choice.leave();
  expect(navigator.visited).toEqual(['back 2']);
});

test('a new group is shown before the server has saved its settings', async () => {
  const choice = await choose('Floor lamp');
  tick('Light strip');
  fixture.installation.faults.push({ route: 'PUT /api-home/v5/homes/lakeside/groups', kind: 'slow', value: 500 });
  // The server promises nothing but the id.
  jest.spyOn(GroupService, 'createParentGroup').mockResolvedValueOnce({ groupId: 162 } as never);
  await choice.create('Corner');
  expect(readHome('homeGroup')!.groups.at(-1)).toMatchObject({ groupId: 162, name: 'Corner', groupType: 'groupGroupType' });
});

test('no lamp joins a new group that the user has given up while the server didn\'t respond', async () => {
  const choice = await choose('Floor lamp');
  tick('Light strip');
  await choice.confirm();
  const { faults } = fixture.installation;
  faults.push({ route: 'POST /api-home', kind: 'slow', value: 300, times: 1 });
  const creating = choice.create('Corner');
  // The fault ends when the request arrives.
  await until(() => !faults.length);
  choice.cancelNaming();
  expect(navigator.visited).toEqual(['back']);
  choice.unmount();
  await creating;
  expect(sent()).not.toContain('setGroups');
});

test('ticks survive list updates, offline members stay, and a lamp that leaves loses the scenes of the group', async () => {
  furnish();
  const off = addressOf('Spot by the shelf');
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ controlId }) => controlId !== off);
  const group = await edit();
  tick('Ceiling lamp', 'Spot by the window', 'Floor lamp');
  publishUnits();
  await settled();
  expect(ticked()).toEqual(['Spot by the shelf', 'Floor lamp']);
  await group.done();
  const told = bridge.sent().flatMap(([name, address]) => (/^(add|del)Groups$|^scene(Add|Del)/.test(name) ? [`${name} ${nameAt(address)}`] : []));
  expect(told).toEqual([
    'delGroups Ceiling lamp', 'delGroups Spot by the window', 'addGroups Floor lamp',
    'sceneAdd Ceiling lamp', 'sceneDel Spot by the window', 'sceneAdd Floor lamp',
  ]);
});

test('in a scene that follows the daylight, lamps that join or leave a group follow it too', async () => {
  furnish();
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => ({ ...unit, deviceFunction: ['sceneAddWithParameters'] }));
  for (const item of fixture.home.scenes[2].items) item.rhythmType = 'ctl';
  const group = await edit();
  tick('Ceiling lamp', 'Floor lamp');
  await group.done();
  const stored = bridge.sent().filter(([name]) => name.startsWith('sceneAdd')).map(([, address, , , ...part]) => [nameAt(address), ...part.slice(0, 2)]);
  expect(stored).toEqual([['Ceiling lamp', 19, [194, 76, 150, 25, 0, 0]], ['Floor lamp', 17, [194, 76, 0, 0, 0, 0]]]);
});

test('no group is changed while its list can\'t be loaded, or by a member without rights', async () => {
  store('homeGroup', undefined);
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/groups', kind: 'error' });
  const group = await edit();
  await group.done();
  expect([group.state.sections, group.state.hasLoadFailed]).toEqual([undefined, true]);
  fixture.installation.faults.splice(0);
  await group.load();
  tick('Ceiling lamp', 'Spot by the window', 'Spot by the shelf');
  AppGlobals.AUTHORITY = AppGlobals.USER;
  await group.done();
  expect([sent(), fixture.written(), navigator.visited]).toEqual([[], [], []]);
  AppGlobals.AUTHORITY = 'owner';
  await group.done();
  await settled();
  expect([sent()[0], fixture.home.groups.some(({ groupId }) => groupId === 160), navigator.visited]).toEqual(['delGroupsAll', false, ['back 2']]);
});

test.each([[[], false], [['Light strip'], true]])('a group is deleted once all its lamps have joined another one; silent lamps: %j', async (names, isKept) => {
  const { groups, unitGroups } = fixture.home;
  groups.push({ ...groups.at(-1)!, groupId: 170, name: 'Corner', parentGroupId: 1 });
  for (const name of ['Light strip', 'Floor lamp']) {
    unitGroups.push({ bdAddr: addressOf(name), unit: 0, groupId: 170 });
    AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => (unit.name === name ? { ...unit, group: [...unit.group, 170] } : unit));
  }
  store('homeGroup', { groups });
  furnish();
  silent = names;
  const group = await edit();
  expect(rows().map(({ name }) => name)).toEqual(['Ceiling lamp', 'Spot by the window', 'Spot by the shelf', 'Corner']);
  tick('Corner');
  await group.done();
  await settled();
  const calls = bridge.sent();
  expect([calls.some(([name]) => name === 'delGroupsAll'), groups.some(({ groupId }) => groupId === 170)]).toEqual([!isKept, isKept]);
  // The room's settings, which remain after the old group, are sent before those of the new one.
  const fades = calls.filter(([name]) => name === 'lightDefaultTransitionTimeSet').map(([, , , ms]) => ms);
  if (!isKept) expect(fades).toEqual([3000, 3000, 700, 700]);
});
