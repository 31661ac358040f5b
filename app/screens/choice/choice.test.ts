import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { feedback } from '../../core/feedback';
import type { Navigator, Screen } from '../../core/Screen';
import type { SceneItem, SceneRecord } from '../../core/types/cloud';
import type { AdvancedSceneAction } from '../../core/types/gateway';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { settled, store } from '../../home/cloudHome.fixture';
import { saveOrder } from '../../home/data/displayOrder';
import { publishUnits } from '../../home/lists/deviceLists';
import { bridge } from '../../mesh/control/fakeMesh';
import { showsColour } from '../../mesh/devices/colourOf';
import { changeUnits } from '../../mesh/devices/units';
import { replaceUnits } from '../../mesh/devices/unitStates';
import { VENDOROP_TC } from '../../mesh/frames/operations';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { storedLists, timerAction, timerTarget, type TimerTarget } from '../automations/targets';
import { ColorControl } from '../lights/ColorControl/ColorControl';
import { DynamicChangeDevice } from '../scenes/DynamicChangeDevice';
import { recordingNavigator } from '../screen.fixture';
import { limitFault, SensorChangeDevice } from '../sensors/SensorChangeDevice';
import { SensorDetails } from '../sensors/SensorDetails/SensorDetails';
import { TimerChangeDevice } from '../timers/TimerChangeDevice';
import { TimerDetails } from '../timers/TimerDetails/TimerDetails';
import { openJoinedHome, type JoinedHome } from './home.fixture';
import type { Choice } from './rooms';
import type { TargetChoice } from './TargetChoice';
import { groupTarget, type Target } from './targets';

let fixture: JoinedHome;
const navigator = recordingNavigator();

beforeEach(async () => {
  fixture = await openJoinedHome();
  navigator.visited.splice(0);
});
afterEach(() => fixture.close());

async function open<Page extends Screen<object>>(page: Page): Promise<Page> {
  await fixture.open(page);
  bridge.sent();
  return page;
}

const named = (name: string) => AppGlobals.ALL_DEVICES_UNITS.find(unit => unit.name === name)!;
const change = (name: string, fields: Partial<DeviceUnitRecord>) => changeUnits(unit => (unit.name === name ? { ...unit, ...fields } : unit));
const toast = () => feedback.get().toast?.text;

type Choosing = TargetChoice<object, { name?: string }>;

function tick(choice: Choosing, ...names: string[]): void {
  for (const name of names) {
    const kind = choice.kinds[choice.state.tab];
    const rooms = choice.state.rooms!.filter(room => room.kind === kind);
    const room = rooms.find(known => known.name === name);
    const rows = rooms.flatMap(({ items }) => items.flatMap(item => [item, ...(item.members ?? [])]));
    if (room) choice.tickRoom(room);
    else choice.tickItem(rows.find(known => known.name === name)!);
  }
}

const chosen = (choice: Choosing) => choice.targets.map(({ name }) => name);

const sensor = (params: Partial<SensorChangeDevice['params']> = {}) => new SensorChangeDevice({ btAddr: '', chooseData: [], isNew: true, callback: () => {}, ...params }, navigator);
const details = (params: Omit<SensorDetails['params'], 'btAddr' | 'callback'>, to: Navigator = navigator) => new SensorDetails({ btAddr: '', ...params, callback: () => {} }, to);
const timer = () => new TimerChangeDevice({ data: [], tag: 'EditTimer', callback: () => {} }, navigator);
const dynamic = (modeType = 0) => new DynamicChangeDevice({ modeType, callback: () => {} }, navigator);

test.each<[string, () => Choosing, number, string[], string[]]>([
  ['a room stands for all in it', sensor, 0, ['Bedroom', 'Study'], ['Bedroom', 'Study']],
  ['a room without one of its lamps becomes the others', sensor, 0, ['Bedroom', 'Bed light'], ['Reading lamps']],
  ['the home stands for its rooms', timer, 0, ['Study', 'All devices'], ['All devices']],
  ['the home without one room becomes the other rooms', timer, 1, ['All devices', 'Bedroom'], ['Living room']],
  ['a member of a group can be ticked alone', sensor, 0, ['Reading lamp left', 'Desk lamp'], ['Reading lamp left', 'Desk lamp']],
  ['a ticked group replaces its members', sensor, 0, ['Reading lamp left', 'Reading lamps'], ['Reading lamps']],
  ['a dynamic scene can hold the home and one of its lamps', dynamic, 0, ['Desk lamp', 'All devices'], ['All devices', 'Desk lamp']],
  ['sensors are always single targets', dynamic, 3, ['All devices'], ['Kitchen sensor', 'Study sensor', 'Hallway sensor', 'Door sensor']],
])('ticks are turned into the fewest targets: %s', async (_, make, tab, ticks, expected) => {
  const choice = await open(make());
  choice.setState({ tab });
  tick(choice, ...ticks);
  expect(chosen(choice)).toEqual(expected);
});

test('ticks survive list updates, even of offline lamps, and devices that join a ticked room are ticked', async () => {
  const { bdAddr } = fixture.home.units.find(({ name }) => name === 'Desk lamp')!;
  const late = named('Bookcase');
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit !== late && unit.controlId !== bdAddr);
  store('homeDeviceUnitGroups', { deviceUnits: [{ ...fixture.home.units.find(({ name }) => name === 'Desk lamp')!, group: [0, 4] }] });
  const choice = await open(sensor({ chooseData: [{ controlId: bdAddr, index: 0, isGroup: false }, { controlId: 3, index: 0, isGroup: true }] }));
  expect(chosen(choice)).toEqual(['Bedroom', 'Desk lamp']);

  AppGlobals.ALL_DEVICES_UNITS = [...AppGlobals.ALL_DEVICES_UNITS, { ...late, group: [0, 3] }];
  publishUnits();
  await settled();
  expect(chosen(choice)).toEqual(['Bedroom', 'Desk lamp']);
  tick(choice, 'Bed light');
  expect(chosen(choice)).toEqual(['Reading lamps', 'Bookcase', 'Desk lamp']);
});

test('a sensor is offered the lamps of its own area, reached or not', async () => {
  const addressOf = (name: string) => fixture.home.units.find(unit => unit.name === name)!.bdAddr;
  const upstairs = ['Study sensor', 'Desk lamp', 'Bookcase'].map(addressOf);
  store('homeDevice', { devices: fixture.home.devices.map(device => ({ ...device, homeMeshUid: upstairs.includes(device.bdAddr) ? 'upper floor' : 'ground floor' })) });
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => !['Bookcase', 'Floor lamp'].includes(name));
  const offered = async (name: string) => (await open(sensor({ btAddr: addressOf(name), mode: 2 }))).state.rooms!.flatMap(({ items }) => items.map(item => item.name));
  expect(await offered('Study sensor')).toEqual(['Desk lamp', 'Bookcase']);
  expect(await offered('Hallway sensor')).toEqual(expect.arrayContaining(['Floor lamp', 'Hallway lamp']));
});

test('air panels are offered as soon as the phone has connected, even if no device reports its state', async () => {
  const units = AppGlobals.ALL_DEVICES_UNITS;
  AppGlobals.ALL_DEVICES_UNITS = [];
  const choice = await open(timer());
  const air = () => choice.state.rooms!.filter(({ kind }) => kind === 'air').flatMap(({ items }) => items.map(({ name }) => name));
  const before = air();
  AppGlobals.ALL_DEVICES_UNITS = units;
  events.emit('devices_change', 1);
  await settled();
  expect([before, air()]).toEqual([[], ['Thermostat(Air Conditioning Mode)']]);
});

test('what the phone has on record is offered at once, though the mesh reaches nothing and the server is slow', async () => {
  AppGlobals.ALL_DEVICES_UNITS = [];
  fixture.installation.faults.push({ route: '/', kind: 'slow', value: 100 });
  const choice = sensor();
  choice.mount();
  await new Promise(setImmediate);
  tick(choice, 'Desk lamp');
  const page = await open(details({ devices: choice.targets as Target[], tag: 'SensorChangeDevice' }));
  expect(page.state.targets).toEqual([expect.objectContaining({ name: 'Desk lamp', isCtl: true })]);
});

test('a sensor that comes with loads but has none is not offered for a dynamic scene, even while offline', async () => {
  store('homeDevice', { devices: fixture.home.devices });
  AppGlobals.ALL_DEVICES_UNITS = [];
  const { rooms } = (await open(dynamic())).state;
  expect(rooms!.filter(({ kind }) => kind === 'sensor').flatMap(({ items }) => items.map(({ name }) => name))).toEqual(['Door sensor']);
});

test('a dynamic scene offers the devices of a room in the user\'s order', async () => {
  const place = (name: string) => ({ isGroup: false, controlId: named(name).controlId, index: named(name).index });
  await saveOrder([place('Reading lamp right'), { isGroup: true, controlId: 161, index: 0 }, place('Bed light'), place('Reading lamp left')]);
  const { rooms } = (await open(dynamic())).state;
  expect(rooms!.find(({ name }) => name === 'Bedroom')!.items.map(({ name }) => name)).toEqual(['Reading lamp right', 'Reading lamps', 'Bed light', 'Reading lamp left']);
});

test('a dynamic scene gets one callback, with the chosen devices or with none if the user leaves', async () => {
  const callback = jest.fn();
  (await open(new DynamicChangeDevice({ modeType: 0, callback }, navigator))).unmount();
  expect(callback.mock.calls).toEqual([[[]]]);
  const choice = await open(new DynamicChangeDevice({ modeType: 0, callback }, navigator));
  tick(choice, 'Desk lamp');
  choice.confirm();
  choice.unmount();
  expect(callback.mock.calls.slice(1)).toEqual([[[expect.objectContaining({ name: 'Desk lamp' })]]]);
});

const many = (groups: number, units: number) => [
  ...Array.from({ length: groups }, (_, i) => ({ controlId: i, index: 0, isGroup: true })),
  ...Array.from({ length: units }, (_, i) => ({ controlId: `A:${i}`, index: 0, isGroup: false })),
];

test.each([
  [true, 1, 7, undefined], [true, 0, 8, 'choose_device_over_tips7'], [true, 3, 6, 'choose_device_over_tips2'], [true, 8, 0, undefined],
  [false, 0, 1, undefined], [false, 0, 2, 'choose_device_over_tips3'], [false, 6, 0, undefined], [false, 7, 0, 'choose_device_over_tips3'], [false, 1, 1, 'choose_device_over_tips3'],
])('a sensor (newer: %s) with %i groups and %i units is checked: %s', (isNew, groups, units, fault) => {
  expect(limitFault(many(groups, units), isNew)).toBe(fault);
});

test('a sensor recalls one scene, and none with an air unit', async () => {
  const scene = (sceneId: number, name: string, ...airTypes: string[]) =>
    ({ sceneId, name, groupId: 1, items: airTypes.map(airType => ({ airType }) as SceneItem) }) as SceneRecord;
  store('homeScene', { scenes: [scene(1, 'Evening', ''), scene(2, 'Reading'), scene(3, 'Summer', 'airConditioner'), scene(256, 'All on')] });
  const callback = jest.fn();
  const choice = await open(sensor({ mode: 1, callback, takeLamps: () => {}, chooseData: [{ controlId: 1, index: 0, isGroup: false, apperanceType: 'scene' }] }));
  expect([choice.state.tab, chosen(choice)]).toEqual([1, ['Evening']]);
  tick(choice, 'Reading', 'Summer');
  expect([chosen(choice), toast()]).toEqual([['Reading'], 'Binding the current scene is not supported']);
  choice.confirm();
  expect([callback.mock.calls, navigator.visited]).toEqual([[[[expect.objectContaining({ controlId: 2 })]]], ['back']]);
});

test('a group whose lamps are in two rooms stands in the room of the last', async () => {
  change('Reading lamp right', { group: [0, 4, 161] });
  const choice = await open(sensor());
  expect(choice.state.rooms!.find(({ items }) => items.some(({ name }) => name === 'Reading lamps'))?.name).toBe('Study');
});

test('each of several quick taps on a picture toggles its lamp or group', async () => {
  AppGlobals.JOIN_MESH = 1;
  const choice = await open(sensor());
  const rows = choice.state.rooms!.flatMap(({ items }) => items);
  const touch = (name: string) => choice.find(rows.find(row => row.name === name)! as Choice);
  for (const name of ['Desk lamp', 'Desk lamp', 'Desk lamp', 'Reading lamps', 'Reading lamps']) touch(name);
  expect(bridge.sent().filter(([call]) => call.startsWith('onoffSet')).map(values => values.find(value => typeof value === 'boolean'))).toEqual([true, false, true, true, false]);
});

test('a lamp that doesn\'t support commands for several devices can\'t be chosen', async () => {
  change('Desk lamp', { deviceFunction: [] });
  const choice = await open(sensor());
  tick(choice, 'Desk lamp');
  expect([chosen(choice), toast()]).toEqual([[], 'Pls update']);
});

test('only colour lamps that are new to a sensor get a default colour; stored colours stay', async () => {
  const { controlId } = named('Light strip');
  const devices = [{ controlId, index: 0, isGroup: false, level: 80, onOff: true, hue: 100, temperature: -1, saturation: 200, deltaUv: 0 }];
  const sent = () => bridge.sent().map(([call]) => call).filter(call => /^(ctl|hsl)Set/.test(call));
  const stored = details({ devices, tag: 'EditSensorExist' });
  await fixture.open(stored);
  expect([stored.state.targets, sent()]).toEqual([[expect.objectContaining({ ...devices[0], isHsl: true })], []]);

  stored.choose([...stored.state.targets!, named('Bed light')]);
  // The lamp itself shows a white last.
  expect([stored.state.targets!.map(showsColour), sent()]).toEqual([[true, false], ['hslSet', 'ctlSet']]);
});

test('a colour lamp without white gets a default colour', async () => {
  change('Light strip', { isCtl: false });
  const page = await open(details({ devices: [], tag: 'SensorChangeDevice' }));
  page.choose([named('Light strip')]);
  expect(page.state.targets).toMatchObject([{ hue: 32767, temperature: -1, deltaUv: 0 }]);
});

test.each([
  ['switched on', { isLevel: false, level: 0, hue: 0, temperature: 0 }, 100], ['dimmed', { isLevel: true, level: 30, hue: -1, temperature: -1 }, 30],
])('a colour lamp that a sensor only %s defaults to white, not red', async (_, told, level) => {
  const { controlId } = named('Light strip');
  const page = await open(details({ devices: [{ controlId, index: 0, isGroup: false, onOff: true, deltaUv: 0, ...told }], tag: 'EditSensorExist' }));
  expect(page.state.targets).toMatchObject([{ isHsl: true, onOff: true, level, temperature: 32767, deltaUv: 32767 }]);
});

test('saving an unchanged timer keeps its actions, even those for offline or deleted devices', async () => {
  const [away, here] = [named('Desk lamp'), named('Light strip')];
  Object.assign(here, { onOff: false, level: 0 });
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit !== away);
  const text = (btAddr: string) => btAddr.replaceAll(':', '');
  const actions = [
    ['single', `${text(away.controlId)}0001`, 'ctl', 32750, 8, 0], ['single', `${text(here.controlId)}0001`, 'hsl', 19650, 9, 65535],
    ['single', 'B1B2B3B4B5B60002', 'ctl', 65535, 8, 0], ['group', '999', 'onoff', 0],
    // Stored when the lamp had no colours yet: it gets none.
    ['single', `${text(away.controlId)}0001`, 'level', 32750],
    ['single', `${text(named('Thermostat').controlId)}0001`, 'tcMesh', 7, 1, 8, 220], ['Hall', '2', 'iraccs', 1, 2, 25, 3],
  ].map(([type, target, action, ...parameter]) => ({ time: 0, type, target, action, parameter, transitionTime: 0 }) as AdvancedSceneAction);
  const callback = jest.fn((targets: readonly TimerTarget[]) => targets.map(timerAction));
  const details = await open(new TimerDetails({ devices: actions.map(action => timerTarget(action, storedLists())), tag: 'EditTimer', callback }, navigator));
  details.done();
  expect(callback).toHaveReturnedWith(actions);
});

test.each(['answers', 'is silent'])('an air unit that %s stays in its timer when a lamp joins it', async state => {
  const { controlId } = named('Thermostat');
  const cool = { type: 'single', target: `${controlId.replaceAll(':', '')}0001`, action: 'tcMesh', parameter: [1, 1, 2, 0, 4, 260, 3, 2] };
  const data = [timerTarget(cool, storedLists())];
  if (state === 'is silent') AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit.controlId !== controlId);
  const choice = await open(new TimerChangeDevice({ data, tag: 'TimerDetails', callback: () => {} }, navigator));
  tick(choice, 'Desk lamp');
  expect(chosen(choice).sort()).toEqual(['Desk lamp', 'Thermostat']);
  choice.setState({ tab: 2 });
  tick(choice, 'Thermostat(Air Conditioning Mode)');
  expect(chosen(choice)).toEqual(['Desk lamp']);
});

test('setting the level of a colour lamp that a timer only switched on does not give it a colour', async () => {
  const strip = named('Light strip');
  const on = { type: 'single', target: `${strip.controlId.replaceAll(':', '')}0001`, action: 'onoff', parameter: [1] };
  const details = await open(new TimerDetails({ devices: [timerTarget(on, storedLists())], tag: 'EditTimer', callback: () => {} }, navigator));
  details.level(details.state.targets![0] as Target, 50, 1);
  expect(details.state.targets!.map(timerAction)).toMatchObject([{ action: 'level', parameter: [32750] }]);
});

test('a timer stores the colour chosen for a lamp that has no record in the home', async () => {
  const white = { type: 'single', target: `${named('Light strip').controlId.replaceAll(':', '')}0001`, action: 'ctl', parameter: [32750, 8, 0] };
  let colours!: ColorControl;
  const opening = { ...navigator, navigate: (_: string, params: ColorControl['params']) => (colours = new ColorControl(params, navigator)) } as unknown as Navigator;
  const details = await open(new TimerDetails({ devices: [timerTarget(white, { ...storedLists(), units: [] })], tag: 'EditTimer', callback: () => {} }, opening));
  details.openColour(details.state.targets![0] as Target);
  await open(colours);
  colours.lamp.setColour({ hue: 3640, saturation: 65535 }, 1);
  colours.unmount();
  expect(details.state.targets!.map(timerAction)).toMatchObject([{ action: 'hsl', parameter: [32750, 3640, 65535] }]);
});

test.each<[string, Partial<DeviceUnitRecord>, Partial<AdvancedSceneAction>]>([
  ['a colour', { functionId: 5 }, { action: 'hsl', parameter: [52400, 3640, 65535] }],
  ['a white, after it had a colour', { functionId: 4 }, { action: 'ctl', parameter: [52400, 10_000, 0] }],
  ['its light, if it never had a colour', { functionId: 5, hue: 0, saturation: 0 }, { action: 'level', parameter: [52400] }],
])('a colour lamp that is added to a timer keeps what it shows: %s', async (_, reported, action) => {
  const { controlId, index } = named('Light strip');
  change('Light strip', { onOff: true, level: 80, hue: 3640, temperature: 10_000, ...reported });
  const page = await open(new TimerDetails({ devices: [{ controlId, index, isGroup: false }] as never, tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  expect(page.state.targets!.map(timerAction)).toMatchObject([action]);
  expect(showsColour(page.state.targets![0] as Target)).toBe(action.action === 'hsl');
});

test('a timer that dims an offline lamp does not change its white', async () => {
  const { controlId, index } = named('Desk lamp');
  AppGlobals.ALL_DEVICES_UNITS = AppGlobals.ALL_DEVICES_UNITS.filter(unit => unit.controlId !== controlId);
  const page = await open(new TimerDetails({ devices: [{ controlId, index, isGroup: false }] as never, tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  page.level(page.state.targets![0] as Target, 50, 1);
  expect(page.state.targets!.map(timerAction)).toMatchObject([{ action: 'level', parameter: [32750] }]);
});

test('a timer can switch on a lamp that is offline while it is set, even if it comes back switched off', async () => {
  const { controlId, index } = named('Extractor light');
  change('Extractor light', { onOff: false });
  const all = AppGlobals.ALL_DEVICES_UNITS;
  AppGlobals.ALL_DEVICES_UNITS = all.filter(unit => unit.controlId !== controlId);
  const isListFinal = jest.spyOn(PingUtil, 'isListFinal').mockReturnValue(true);
  const page = await open(new TimerDetails({ devices: [{ controlId, index, isGroup: false }] as never, tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  isListFinal.mockRestore();
  jest.useFakeTimers();
  page.toggle(page.state.targets![0] as Target);
  await jest.advanceTimersByTimeAsync(6000);
  jest.useRealTimers();
  replaceUnits(all);
  events.emit('devices_change', 1);
  await settled();
  expect([(page.state.targets![0] as Target).isLine, ...page.state.targets!.map(timerAction)]).toMatchObject([1, { action: 'onoff', parameter: [1] }]);
});

test('a timer keeps the level that was set before the phone had reached the home', async () => {
  const { controlId, index } = named('Desk lamp');
  change('Desk lamp', { onOff: false });
  const all = AppGlobals.ALL_DEVICES_UNITS;
  Object.assign(AppGlobals, { JOIN_MESH: 0, ALL_DEVICES_UNITS: [] });
  const page = await open(new TimerDetails({ devices: [{ controlId, index, isGroup: false }] as never, tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  jest.useFakeTimers();
  page.level(page.state.targets![0] as Target, 70, 1);
  await jest.advanceTimersByTimeAsync(6000);
  jest.useRealTimers();
  AppGlobals.JOIN_MESH = 1;
  replaceUnits(all);
  events.emit('devices_change', 1);
  await settled();
  expect(page.state.targets).toMatchObject([{ onOff: true, level: 70 }]);
});

test('a lamp that was offline when the timer was set no longer shows as offline once it is back', async () => {
  const chosen = { ...named('Desk lamp'), isGroup: false, isLine: 0, onOff: true, level: 40 } as Target;
  const page = await open(new TimerDetails({ devices: [chosen], tag: 'EditTimer', callback: () => {} }, navigator));
  expect(page.state.targets).toMatchObject([{ isLine: 1, onOff: true, level: 40 }]);
});

test('a group shows the colour of its lit lamps rather than that of lamps that are off', () => {
  const lamp = (of: Partial<Target>) => ({ ...named('Light strip'), isGroup: false, temperature: -1, hue: 3640, onOff: true, ...of }) as Target;
  const white = { temperature: 10_000, hue: -1 };
  const dimmer = { isHsl: false, isCtl: false, temperature: 0, hue: 0 };
  const shown = (...members: Partial<Target>[]) => {
    const { temperature, hue } = groupTarget({ groupId: 161, name: '', sort: 0 }, members.map(lamp));
    return [temperature, hue];
  };
  expect([shown({}, { ...white, onOff: false }), shown(dimmer, { onOff: false })]).toEqual([[-1, 3640], [-1, 3640]]);
  expect([shown({}, white), shown(dimmer, { ...white, onOff: false })]).toEqual([[10_000, -1], [10_000, -1]]);
});

test.each([['a lamp that is slow to answer', 'Desk lamp', 60, 39_300], ['a curtain on its way', 'Curtain', 100, 65_535]])('a timer keeps what %s was set to, although the home hears of other devices meanwhile', async (_, name, level, raw) => {
  change(name, { onOff: true, level: 20 });
  const { controlId, index } = named(name);
  const details = await open(new TimerDetails({ devices: [{ controlId, index, isGroup: false }] as never, tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  details.level(details.state.targets![0] as Target, level, 1);
  change('Light strip', { onOff: true });
  publishUnits();
  await settled();
  expect(details.state.targets!.map(target => timerAction(target)!.parameter[0])).toEqual([raw]);
});

test('a guest sees the targets of a timer by the names from the mesh and the share code', () => {
  const { controlId } = named('Curtain');
  store('homeDeviceUnitGroups', { deviceUnits: [] });
  Object.assign(AppGlobals, { AUTHORITY: AppGlobals.VISITER, VISITER_GROUPS: [{ groupId: 160, name: 'Dinner table' }] });
  const actions = [['single', `${controlId.replaceAll(':', '')}0001`], ['group', '160']].map(([type, target]) => ({ type, target, action: 'onoff', parameter: [1] }));
  const targets = actions.map(action => timerTarget(action, storedLists()));
  Object.assign(AppGlobals, { AUTHORITY: 'owner', VISITER_GROUPS: [] });
  expect(targets).toMatchObject([{ name: 'Curtain', apperanceType: 'curtain' }, { name: 'Dinner table' }]);
});

test('a colour goes to the unit for which it was chosen', async () => {
  let callback!: (colour: object) => void;
  const colours = { ...navigator, navigate: (_: string, params: { callback: typeof callback }) => (callback = params.callback) } as unknown as Navigator;
  const { controlId } = named('Worktop 1');
  const page = await open(details({ devices: [0, 1].map(index => ({ controlId, index, isGroup: false })), tag: 'SensorChangeDevice' }, colours));
  page.openColour(page.state.targets![1]);
  callback({ controlId, level: 40, hue: -1, temperature: 3000, saturation: 0, deltaUv: 5, transitionTime: 0 });
  expect(page.state.targets!.map(({ level, onOff, temperature }) => [level, onOff, temperature])).toEqual([[0, false, 0], [40, true, 3000]]);
});

test('air units are listed by room, except those that a panel drives or that no gateway reports', async () => {
  const gateway = { ...named('Thermostat'), pid: 211 };
  AppGlobals.ALL_DEVICES_UNITS = [...AppGlobals.ALL_DEVICES_UNITS.filter(({ name }) => name !== 'Thermostat'), gateway];
  const { controlId, cid } = gateway;
  const record = (unit: number) => ({ bdAddr: controlId, unit, name: `Indoor ${unit}`, appearanceType: 'HVAC' as const, group: [64, 67], visible: true, pid: 211, cid, appId: 0, attr: {}, sort: 0, quick: false });
  store('homeDeviceUnitGroups', { deviceUnits: [0, 1, 2].map(record) });
  const system = { uid: 'u', systemType: 'air', onOff: true, mode: 2, windSpeed: 3, settingTemperature: 24, environmentTemperature: 25 };
  store('homeAirSystemDevices', { airSystems: [{ ...system, index: 5, name: '', groupId: -1, versionType: 'system1' }, { ...system, index: -1, name: 'Gateway', versionType: 'system1' }] });
  const choice = await open(timer());
  const listed = () => choice.state.rooms!.filter(({ kind }) => kind === 'air').map(({ name, items }) => [name, ...items.map(item => item.name)]);
  const answer = (data: number[]) => events.emit('air_hvac_setting', {
    opcode: VENDOROP_TC, srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: controlId.split(':').reverse().map(byte => parseInt(byte, 16)), data,
  });
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
  answer([163, 0, 1, 0, 2, 0, 240, 1, 4, 1, 0, 2, 3, 0, 240, 1, 4]);
  jest.advanceTimersByTime(1000);
  jest.useRealTimers();
  await settled();
  expect(listed()).toEqual([['All devices(3)', '5'], ['Bedroom', 'Indoor 0(Air Conditioning Mode)', 'Indoor 1(Air Conditioning Mode)']]);
  answer([151, 254, 1, ...controlId.split(':').reverse().map(byte => parseInt(byte, 16)), 1]);
  await settled();
  expect(listed()[1]).toEqual(['Bedroom', 'Indoor 0(Air Conditioning Mode)']);
  choice.setState({ tab: 2 });
  tick(choice, 'All devices(2)');
  expect(choice.targets).toMatchObject([{ controlId: 5, apperanceType: 'air', airType: 'iracc' }, { index: 0, mode: 2, settingTemperature: 24 }]);
  bridge.sent();
  publishUnits();
  expect(bridge.sent()).toEqual([]);
  choice.unmount();
  const details = await open(new TimerDetails({ devices: choice.targets as TimerTarget[], tag: 'TimerChangeDevice', callback: () => {} }, navigator));
  expect(details.state.targets).toMatchObject([{ onOff: true, mode: 2 }, { index: 0, onOff: false, mode: 8, settingTemperature: 16 }]);
});
