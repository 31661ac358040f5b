import { AppGlobals } from '../../../core/AppGlobals';
import { DEMO_HOME_UID } from '../../../core/conditions';
import { events } from '../../../core/events';
import { feedback } from '../../../core/feedback';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit, SceneItem } from '../../../core/types/cloud';
import { settled, store } from '../../../home/cloudHome.fixture';
import { publishUnits } from '../../../home/lists/deviceLists';
import { bridge } from '../../../mesh/control/fakeMesh';
import { writeDemoHome } from '../../../mesh/demo/demoHome';
import { openJoinedHome, type JoinedHome } from '../../choice/home.fixture';
import type { Target } from '../../choice/targets';
import { recordingNavigator } from '../../screen.fixture';
import { SceneChoice, type SceneChoiceParams } from './SceneChoice';

const SCENE = 1;
const SERVER_ITEMS = `/api-home/v5/homes/lakeside/scenes/sceneId/${SCENE}`;

let fixture: JoinedHome;
let page: SceneChoice;
let answered: string[][];
/** Names of the devices that don't confirm that they have deleted the scene. */
let silent: string[];
/** Addresses of the devices that have confirmed it. */
let forgetful: string[];
const navigator = recordingNavigator();

const named = (name: string) => AppGlobals.ALL_DEVICES_UNITS.find(unit => unit.name === name)!;
const unitItem = (name: string, unit = 0): SceneItem => {
  const { controlId, apperanceType } = named(name);
  return { destType: 'unit', bdAddr: controlId, unit, name, appearanceType: apperanceType, airType: '' } as SceneItem;
};
const groupItem = (groupId: number, name: string) => ({ destType: 'group', groupId, name, appearanceType: 'light', airType: '' }) as SceneItem;
const nameOf = ({ name }: { name: string }) => name;

function keep(...items: SceneItem[]): void {
  const scene = fixture.home.scenes.find(({ sceneId }) => sceneId === SCENE)!;
  scene.items = items;
  store('homeScene', { scenes: structuredClone(fixture.home.scenes) });
}
const kept = () => fixture.home.scenes.find(({ sceneId }) => sceneId === SCENE)!.items.map(nameOf);

beforeEach(async () => {
  fixture = await openJoinedHome();
  navigator.visited.splice(0);
  [answered, silent, forgetful] = [[], [], []];
  bridge.answer('sceneDel', (addr, unitIndex) => {
    const from = [...(addr as number[])].reverse().map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(':');
    const isSilent = silent.some(name => named(name).controlId === from);
    if (!isSilent) forgetful.push(from);
    if (!isSilent) setTimeout(() => bridge.report('onSceneRegDeleteStatus', { status: 0, srcType: 2, addr: addr as number[], unitIndex: Math.max(0, unitIndex) }), 1);
  });
});

afterEach(async () => {
  AppGlobals.MESH_DEMO = 0;
  await fixture.close();
});

async function open(rows: string[], params: Partial<SceneChoiceParams> = {}): Promise<void> {
  const groups = fixture.home.groups.map(({ groupId, name }) => ({ controlId: groupId, index: 0, name, isGroup: true }));
  const data = rows.map(name => groups.find(group => group.name === name && group.controlId >= AppGlobals.GROUP_START_ID) ?? named(name)) as never[];
  page = await fixture.open(new SceneChoice({ type: 1, sceneId: SCENE, name: 'Evening', router: 0, data, callback: parts => void answered.push(parts.map(nameOf)), ...params }, navigator));
  fixture.arrived();
  bridge.sent();
}

function turn(...names: string[]): void {
  for (const name of names) {
    const rooms = page.state.rooms!.filter(({ kind }) => kind === page.kinds[page.state.tab]);
    const room = rooms.find(known => known.name === name);
    if (room) page.tickRoom(room);
    else page.tickItem(rooms.flatMap(({ items }) => items.flatMap(item => [item, ...(item.members ?? [])])).find(row => row.name === name)!);
  }
}

async function confirm(): Promise<void> {
  await page.confirm();
  await settled();
}

const told = () => bridge.sent().filter(([call]) => call.startsWith('scene')).map(([call, ...values]) => [call, ...values.filter(value => typeof value === 'number')].join(' '));

test.each<[string, string[], string[], string[]]>([
  ['a room is only a short way to tick what is in it', [], ['Study', 'Bookcase'], ['Desk lamp', 'Study switch 1', 'Study switch 2', 'Study switch 3']],
  ['ticking all members of a group chooses the group', [], ['Reading lamp left', 'Reading lamp right'], ['Reading lamps']],
  ['unticking one member of a group keeps the others', ['Reading lamps'], ['Reading lamp left'], ['Reading lamp right']],
  ['a group is ticked and unticked together with its members', ['Desk lamp'], ['Reading lamps', 'Reading lamps'], ['Desk lamp']],
])('%s', async (_, rows, ticks, expected) => {
  keep();
  await open(rows);
  turn(...ticks);
  await confirm();
  expect([answered, told(), fixture.written(), navigator.visited]).toEqual([[expected], [], [], ['back']]);
});

test('a removed device deletes the scene before the server does, and devices not listed here stay in it', async () => {
  const stranger = { ...unitItem('Desk lamp'), bdAddr: 'AA:AA:AA:AA:AA:AA', name: 'Stranger' };
  keep(unitItem('Desk lamp'), unitItem('Bookcase'), groupItem(161, 'Reading lamps'), unitItem('Terrace blind'), unitItem('Terrace blind', 1), unitItem('Kitchen sensor'), stranger);
  await open(['Desk lamp', 'Bookcase', 'Reading lamps', 'Terrace blind', 'Kitchen sensor']);
  turn('Desk lamp', 'Reading lamps');
  page.setState({ tab: 1 });
  turn('Terrace blind');
  page.setState({ tab: 3 });
  turn('Kitchen sensor');
  await confirm();
  expect(told()).toEqual(['sceneDelGroup 1 161', 'sceneDel 0 1 1', 'sceneDel 1 1 1', `sceneDel ${AppGlobals.UNIT_MASK_ALL} 1 1`, 'sceneDel 0 1 1']);
  expect([kept(), answered, navigator.visited]).toEqual([['Bookcase', 'Stranger'], [['Bookcase']], ['back']]);
});

test('removing a lamp from a scene for all lamps keeps the others as single ones', async () => {
  keep(groupItem(0, 'All devices'));
  await open(['Ceiling', 'Reading lamps', 'Desk lamp', 'Bookcase']);
  turn('Desk lamp', 'All devices', 'Desk lamp');
  await confirm();
  expect([told(), kept().includes('Desk lamp'), kept().sort()]).toEqual([['sceneDel 0 1 1'], false, answered[0].sort()]);
});

test('nothing is sent or written while the scene can\'t be read', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  store('homeScene', undefined);
  fixture.installation.faults.push({ route: 'GET /api-home/v5/homes/lakeside/scenes', kind: 'error', value: 'Not now' });
  await open(['Desk lamp', 'Bookcase']);
  turn('Desk lamp');
  await confirm();
  expect([told(), fixture.written(), answered, feedback.get().toast?.text, page.state.isBusy]).toEqual([[], [], [], 'Not now', false]);
  fixture.installation.faults.splice(0);
  await confirm();
  expect([told(), kept(), answered]).toEqual([['sceneDel 0 1 1'], ['Bookcase'], [['Bookcase']]]);
});

test('a lamp that stays silent is named, and stays in the scene', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'), unitItem('Floor lamp'));
  await open(['Desk lamp', 'Bookcase', 'Floor lamp']);
  silent = ['Desk lamp'];
  turn('Desk lamp', 'Bookcase');
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
  const confirming = page.confirm();
  for (let turns = 0; turns < 4000 && !page.failed.get().length; turns++) {
    jest.advanceTimersByTime(10);
    await new Promise(setImmediate);
  }
  jest.useRealTimers();
  await confirming;
  await settled();
  expect([page.failed.get().map(nameOf), kept(), told().length, answered]).toEqual([['Desk lamp'], ['Desk lamp', 'Floor lamp'], 4, []]);
  page.leaveFailed();
  expect([answered, navigator.visited]).toEqual([[['Floor lamp', 'Desk lamp']], ['back']]);
});

test('a refusal by the server is shown, and leaving the page then returns the old members', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  await open(['Desk lamp', 'Bookcase']);
  turn('Desk lamp');
  fixture.installation.faults.push({ route: `PUT ${SERVER_ITEMS}/items`, kind: 'error', value: 'Too late', times: 1 });
  await confirm();
  expect([kept(), answered, feedback.get().toast?.text]).toEqual([['Desk lamp', 'Bookcase'], [], 'Too late']);
  page.unmount();
  expect(answered).toEqual([['Desk lamp', 'Bookcase']]);
});

test('after a refusal by the server, the user can confirm again', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  await open(['Desk lamp', 'Bookcase']);
  turn('Desk lamp');
  fixture.installation.faults.push({ route: `PUT ${SERVER_ITEMS}/items`, kind: 'error', value: 'Too late', times: 1 });
  await confirm();
  await confirm();
  expect([kept(), answered, navigator.visited]).toEqual([['Bookcase'], [['Bookcase']], ['back']]);
});

test('leaving while a device deletes the scene still updates the server, and returns the old members', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  await open(['Desk lamp', 'Bookcase']);
  turn('Desk lamp');
  const confirming = page.confirm();
  let calls = told();
  while (!calls.length) {
    await new Promise(setImmediate);
    calls = told();
  }
  page.unmount();
  await confirming;
  await settled();
  expect([calls, kept(), answered, navigator.visited]).toEqual([['sceneDel 0 1 1'], ['Bookcase'], [['Desk lamp', 'Bookcase']], []]);
});

test('removing a group from a scene keeps a member that is also in it by itself', async () => {
  const [left, group] = [unitItem('Reading lamp left'), groupItem(161, 'Reading lamps')];
  keep(left, group);
  await open(['Reading lamp left', 'Reading lamps']);
  turn('Reading lamps', 'Reading lamp left');
  await confirm();
  const { controlId } = named('Reading lamp right');
  expect([told(), kept(), answered]).toEqual([['sceneDel 0 1 1'], ['Reading lamp left'], [['Reading lamp left']]]);
  expect(forgetful).toEqual([controlId]);
  keep(left, group, unitItem('Bookcase'));
  page.unmount();
  await open(['Reading lamp left', 'Reading lamps', 'Bookcase']);
  turn('Bookcase');
  await confirm();
  expect([told(), kept()]).toEqual([['sceneDel 0 1 1'], ['Reading lamps']]);
});

test('removing a lamp from a scene for all lamps also keeps those without a room', async () => {
  keep(groupItem(0, 'All devices'));
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => (unit.name === 'Bookcase' ? { ...unit, group: [0] } : unit));
  const deviceUnits = readHome('homeDeviceUnitGroups')!.deviceUnits.map(unit => (unit.name === 'Bookcase' ? { ...unit, group: [0] } : unit));
  store('homeDeviceUnitGroups', { deviceUnits });
  await open(['Desk lamp', 'Bookcase', 'Bed light']);
  turn('Desk lamp');
  await confirm();
  expect([kept().includes('Bookcase'), kept().includes('Desk lamp')]).toEqual([true, false]);
});

test('a lamp of the scene that the list shows late stays in it', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  const [units, records] = [AppGlobals.ALL_DEVICES_UNITS, readHome('homeDeviceUnitGroups')!];
  const isThere = ({ name }: { name: string }) => name !== 'Bookcase';
  AppGlobals.ALL_DEVICES_UNITS = units.filter(isThere);
  store('homeDeviceUnitGroups', { deviceUnits: records.deviceUnits.filter(isThere) });
  await open(['Desk lamp']);
  AppGlobals.ALL_DEVICES_UNITS = units;
  store('homeDeviceUnitGroups', records);
  publishUnits();
  await settled();
  await confirm();
  expect([told(), kept(), answered]).toEqual([[], ['Desk lamp', 'Bookcase'], [['Desk lamp', 'Bookcase']]]);
});

test('on each tab the home stands first, before the room at hand and the others in their order', async () => {
  for (const group of fixture.home.groups) group.sort = 96 - group.groupId;
  store('homeGroup', { groups: fixture.home.groups });
  await open([], { roomId: 2 });
  const roomsOf = (kind: string) => page.state.rooms!.filter(room => room.kind === kind).map(nameOf);
  expect([roomsOf('light'), roomsOf('curtain'), roomsOf('sensor')]).toEqual([
    ['All devices', 'Kitchen', 'Hallway', 'Study', 'Bedroom', 'Living room'], ['All devices', 'Bedroom', 'Living room'], ['All devices', 'Kitchen', 'Hallway', 'Study'],
  ]);
});

test('sleeping sensors and those without a light are not offered for a scene, even while offline', async () => {
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => !['Door sensor', 'Kitchen sensor'].includes(name));
  store('homeDevice', { devices: fixture.home.devices });
  await open([]);
  const sensors = page.state.rooms!.filter(({ kind }) => kind === 'sensor').flatMap(({ items }) => items);
  expect(sensors.map(({ target }) => target.name)).toEqual(['Study sensor', 'Hallway sensor']);
});

test('devices that others add while a removal is being sent stay in the scene', async () => {
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  await open(['Desk lamp', 'Bookcase']);
  turn('Desk lamp');
  void page.confirm();
  while (!forgetful.length) await new Promise(setImmediate);
  keep(unitItem('Desk lamp'), unitItem('Bookcase'), unitItem('Floor lamp'));
  await settled();
  expect([kept(), answered]).toEqual([['Bookcase', 'Floor lamp'], [['Bookcase']]]);
});

test('devices that others have added before a removal stay in the scene', async () => {
  keep(unitItem('Desk lamp'));
  await open(['Desk lamp']);
  keep(unitItem('Desk lamp'), unitItem('Bookcase'));
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' } as never);
  turn('Desk lamp');
  await confirm();
  expect([kept(), answered]).toEqual([['Bookcase'], [['Bookcase']]]);
});

test('the page closes with a message when somebody else deletes its scene', async () => {
  keep(unitItem('Desk lamp'));
  await open(['Desk lamp']);
  page.focus();
  store('homeScene', { scenes: [] });
  events.emit('home_scene', { resourceType: 'Scene', action: 'update' } as never);
  expect([feedback.get().toast?.text, navigator.visited]).toEqual(['Somebody else has deleted it', ['back 1']]);
});

/** Stores the server's records of `count` air units behind a panel. */
function recordAirUnits(count: number, { controlId, pid, cid } = named('Thermostat')): void {
  const record = (unit: number) => ({ bdAddr: controlId, unit, name: `Air ${unit}`, appearanceType: 'HVAC', group: [64, 67], visible: true, pid, cid, appId: 0, attr: {}, sort: 0, quick: false }) as DeviceUnit;
  const others = readHome('homeDeviceUnitGroups')!.deviceUnits.filter(({ bdAddr }) => bdAddr !== controlId);
  store('homeDeviceUnitGroups', { deviceUnits: [...others, ...Array.from({ length: count }, (_, unit) => record(unit))] });
}

test('a scene can have at most 16 air units behind gateways, and with more of them nothing is sent', async () => {
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.map(unit => (unit.name === 'Thermostat' ? { ...unit, pid: 211 } : unit));
  recordAirUnits(17);
  keep(groupItem(161, 'Reading lamps'));
  await open(['Reading lamps']);
  turn('Reading lamps');
  page.setState({ tab: 2 });
  turn('All devices(17)');
  await confirm();
  expect([told(), kept(), answered, feedback.get().toast?.text]).toEqual([[], ['Reading lamps'], [], expect.stringContaining('16 times')]);
  page.tickItem(page.state.rooms!.filter(({ kind }) => kind === 'air').flatMap(({ items }) => items)[0]);
  await confirm();
  expect([told(), kept(), answered[0].length]).toEqual([['sceneDelGroup 1 161'], [], 16]);
});

test('removing one air unit of a panel from a scene keeps the others', async () => {
  const { controlId, pid, cid } = named('Thermostat');
  recordAirUnits(2);
  const item = (unit: number, airType: string) => ({ ...unitItem('Thermostat', unit), name: `Air ${unit}`, appearanceType: 'HVAC' as const, airType, level: 2, temperature: 230, hue: 1 });
  keep(item(0, 'airConditioner'), item(1, 'floorHeating'));
  await open([], { data: [0, 1].map(index => ({ controlId, index, name: `Air ${index}`, apperanceType: 'HVAC', airType: index + 1, pid, cid })) as never[] });
  page.setState({ tab: 2 });
  const [first, second] = page.state.rooms!.filter(({ kind }) => kind === 'air').flatMap(({ items }) => items);
  expect(page.state.ticked).toEqual(new Set([first.key, second.key]));
  page.tickItem(first);
  await confirm();
  expect([told().map(call => call.split(' ')[0]), kept(), answered]).toEqual([['sceneAddWithParameter'], ['Air 1'], [['Air 1']]]);
});

test('a new scene goes on to its editor, in the virtual experience too, where nobody else hears of it', async () => {
  keep();
  await open([], { router: 1, data: undefined });
  turn('Desk lamp');
  await confirm();
  expect([answered.splice(0), navigator.visited.splice(0)]).toEqual([[['Desk lamp']], ['SceneDetails', 'back']]);
  page.unmount();

  writeDemoHome();
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: DEMO_HOME_UID });
  const times: unknown[] = [];
  await open([], { router: 1, data: undefined, callback: parts => { answered.push(parts.map(nameOf)); times.push(...parts.map(part => (part as Target).transitionTime)); } });
  const [{ name }] = page.state.rooms!.flatMap(({ items }) => items);
  turn(name);
  await confirm();
  expect([answered, times, navigator.visited, fixture.arrived(), bridge.sent()]).toEqual([[[name]], [undefined], ['SceneDetails', 'back'], [], []]);
});
