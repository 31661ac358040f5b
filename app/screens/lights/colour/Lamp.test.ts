import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import type { GroupRecord } from '../../../core/types/cloud';
import type { DeviceUnitRecord } from '../../../core/types/mesh';
import { store } from '../../../home/cloudHome.fixture';
import { bridge, joinMesh, LAMP, unit } from '../../../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../../../mesh/devices/catalogue.fixture';
import { changeUnits, putDemoUnits, putUnits } from '../../../mesh/devices/units';
import { recordingNavigator } from '../../screen.fixture';
import { ColorControl } from '../ColorControl/ColorControl';

const LIGHT = 1984;
const [KELVIN, COLOUR, PELLARD, KORRANT] = [137, 45, 120, 129];
const [WHITE_MODE, COLOUR_MODE] = [4, 5];

beforeAll(() => {
  jest.useFakeTimers();
  useProducts(
    product(KELVIN, LIGHT, [3, 4], { light: { colorTemperatureMode: [2700, 6500, 100] } }), product(COLOUR, LIGHT, [3, 4, 5], { light: { loops: ['RGB', 'ColorTemperature', 'RGBAndColorTemperature'] } }),
    product(PELLARD, LIGHT, [3, 4, 5], { light: { layout: 'ctlUseXY1' } }), product(KORRANT, LIGHT, [3, 4]),
  );
});
afterEach(() => {
  // The timeout after a release may still be running.
  jest.clearAllTimers();
});

type Opened = ConstructorParameters<typeof ColorControl>[0];

const lamp = (pid: number, fields: Partial<DeviceUnitRecord> = {}) => unit({
  pid, cid: COMPANY, onOff: true, level: 60, isLevel: true, isCtl: true, isHsl: pid === COLOUR || pid === PELLARD, temperature: 0, hue: 0, saturation: 65535, deltaUv: 0, functionId: WHITE_MODE, ...fields,
});

function open(units: DeviceUnitRecord[], params: Partial<Opened> = {}) {
  joinMesh(units);
  const callback = jest.fn<void, [object]>();
  const page = new ColorControl({ controlId: LAMP, isGroup: false, name: 'Lamp', router: 'Light', item: { index: 0 }, callback, ...params }, recordingNavigator());
  page.mount();
  bridge.sent();
  return { page, lamp: page.lamp, light: () => page.lamp.light.get(), close: () => (page.unmount(), callback.mock.calls[0][0]) };
}

const sent = () => bridge.sent().map(([name, , , ...values]) => [name, ...values]);

test('a new white is sent once on release, and shown until the lamp reports another one', () => {
  const { lamp: subject, light, close } = open([lamp(KELVIN, { temperature: 1000 })]);
  subject.setTemperature(4000, 1);
  const raw = 22419;
  expect(sent()).toEqual([['ctlSet', 39300, raw, 0, 0, AppGlobals.DELAY, AppGlobals.ACK_TYPE_ALL]]);
  changeUnits(known => ({ ...known, name: 'an old report' }));
  expect(light().temperature).toBe(raw);
  changeUnits(known => ({ ...known, temperature: raw }));
  changeUnits(known => ({ ...known, temperature: 500 }));
  expect(light().temperature).toBe(500);
  expect(close()).toMatchObject({ temperature: 500, hue: -1, level: 60 });
});

test('a colour that the lamp doesn\'t report within 6 s is reverted', () => {
  const { lamp: subject, light } = open([lamp(COLOUR, { temperature: 1000 })]);
  subject.setColour({ hue: 20_000, saturation: 65535 }, 1);
  jest.advanceTimersByTime(5999);
  expect(light().hue).toBe(20_000);
  jest.advanceTimersByTime(1);
  expect([light().hue, sent().map(([name]) => name)]).toEqual([0, ['hslSet', 'allDevicesStatus']]);
});

test('the controls are notified when a lamp changes between colour and white, whoever changed it', () => {
  const inWhite = { hue: 20_000, temperature: 1000, functionId: WHITE_MODE };
  const inColour = { ...inWhite, functionId: COLOUR_MODE };
  const { lamp: subject } = open([lamp(COLOUR, inWhite)]);
  const report = (fields: Partial<DeviceUnitRecord>) => changeUnits(known => ({ ...known, ...fields }));
  const white = subject.colour;
  let shown = white;
  subject.light.watch(() => (shown = subject.colour));
  const isWhite = [
    () => subject.setColour({ hue: 20_000, saturation: 65535 }, 1),
    () => report(inColour),
    () => subject.setWhite(1000, 0, 1),
    () => report(inWhite),
    // The lamp doesn't accept the colour this time.
    () => subject.setColour({ hue: 20_000, saturation: 65535 }, 1),
    () => jest.advanceTimersByTime(6000),
    // Another user changes the light.
    () => report(inColour),
    () => report(inWhite),
  ].map(step => {
    step();
    return shown === white;
  });
  expect(isWhite).toEqual([false, false, true, true, false, true, false, true]);
});

test('a change to an offline lamp is reverted after a while', () => {
  const unknown = open([]);
  unknown.lamp.setTemperature(50, 1);
  jest.advanceTimersByTime(6000);
  expect(unknown.light()).toMatchObject({ onOff: false, level: 0, temperature: 0 });
  const lost = open([lamp(COLOUR, { temperature: 700 })]);
  putUnits([]);
  lost.lamp.setTemperature(50, 1);
  jest.advanceTimersByTime(6000);
  expect(lost.light()).toMatchObject({ onOff: true, level: 60, temperature: 700 });
});

test('the colour page closes when its lamp or group is deleted, but not while choosing a light for later', () => {
  const visited = (params: Partial<Opened>) => {
    const { page } = open([lamp(COLOUR)], params);
    page.focus();
    for (const address of ['AA:AA:AA:AA:AA:AA', LAMP]) events.emit('delete_device', address);
    // One event may stand for several changes to the groups.
    for (const groups of [[{ groupId: 160 }, { groupId: 161 }], [{ groupId: 161 }]]) {
      store('homeGroup', { groups: groups as GroupRecord[] });
      events.emit('home_group', { resourceType: 'Group', action: 'update', groupId: 161 });
    }
    page.unmount();
    return (page.navigation as ReturnType<typeof recordingNavigator>).visited;
  };
  expect([visited({ router: 'Page2' }), visited({ router: 'Page2', isGroup: true, controlId: 160 }), visited({ router: 'TimerDetails' })]).toEqual([['back 1'], ['back 1'], []]);
});

test('a theme counts as running until its lamp is switched off elsewhere', () => {
  const { page } = open([lamp(COLOUR, { onOff: false })], { router: 'Page2' });
  page.programs.lightMode(67);
  const running = [true, false].map(onOff => {
    changeUnits(known => ({ ...known, onOff }));
    return page.programs.running.get();
  });
  expect(running).toEqual([67, -1]);
});

test('a theme that is a plain light value is marked when the page opens', () => {
  const theme = (fields: Partial<DeviceUnitRecord>) => open([lamp(COLOUR, fields)], { router: 'Page2' }).page.programs.running.get();
  expect([theme({ level: 5 }), theme({ level: 88, hue: 63715 }), theme({ level: 5, onOff: false })]).toEqual([72, 73, -1]);
});

test('a second channel that the lamp never reports stays as it was set', () => {
  const { lamp: subject, light } = open([lamp(KELVIN)]);
  subject.setLevel1(70, 1);
  jest.advanceTimersByTime(6000);
  expect([light().level1, light().level]).toEqual([70, 60]);
});

test('a colour lights a lamp that was off, as brightly as it was', () => {
  const { lamp: subject, light } = open([lamp(COLOUR, { onOff: false })]);
  expect(light()).toMatchObject({ onOff: false, level: 0 });
  subject.setTemperature(50, 1);
  expect([sent()[0].slice(0, 2), light()]).toMatchObject([['ctlSet', 39300], { onOff: true, level: 60 }]);
});

test('a late report of an earlier colour does not replace the last one that was set', () => {
  const { lamp: subject, light } = open([lamp(COLOUR)]);
  const report = (hue: number) => changeUnits(known => ({ ...known, hue }));
  subject.setColour({ hue: 10_000, saturation: 65535 }, 1);
  subject.setColour({ hue: 20_000, saturation: 65535 }, 1);
  report(10_000);
  expect(light().hue).toBe(20_000);
  report(20_000);
  report(30_000);
  expect(light().hue).toBe(30_000);
});

test('a wall panel in a room changes neither the state nor the scale of its lamps', () => {
  const inRoom = { controlId: 'AA:AA:AA:AA:AA:AA', group: [0, 1], level: 0, onOff: false };
  const { lamp: subject, light } = open([lamp(KELVIN, inRoom), unit({ pid: 9, apperanceType: 'switch', group: [0, 1], onOff: true })], { controlId: 1, isGroup: true, router: 0 });
  expect([light().onOff, subject.white.unit]).toEqual([false, 'K']);
});

test('a group shows its new colour while one lamp after the other takes it', () => {
  const members = [40_000, 30_000, 0].map((hue, index) => lamp(index < 2 ? COLOUR : KELVIN, { index, hue, group: [200], saturation: index < 2 ? 9000 : 65535 }));
  const { lamp: subject, light } = open(members, { controlId: 200, isGroup: true, router: 'Page2' });
  expect(light()).toMatchObject({ hue: 40_000, saturation: 9000 });
  subject.setColour({ hue: 20_000, saturation: 100 }, 1);
  changeUnits(known => (known.index === 0 ? { ...known, hue: 20_000, saturation: 100 } : known));
  expect(light()).toMatchObject({ hue: 20_000, saturation: 100 });
});

test('a light chosen for later is kept, whatever the lamp reports', () => {
  const { lamp: subject, close } = open([lamp(KELVIN, { temperature: 1000 })], { router: 'TimerDetails' });
  subject.setTemperature(4000, 1);
  jest.advanceTimersByTime(10_000);
  changeUnits(known => ({ ...known, temperature: 1001, onOff: false }));
  // The mesh is lost.
  putUnits([]);
  expect(close()).toMatchObject({ temperature: 22419, hue: -1, level: 60 });
});

test.each([5000, -1])('opening the chosen light of an offline lamp does not change it: temperature %s', temperature => {
  const chosen = { level: 70, hue: -1, temperature, deltaUv: 0 };
  expect(open([], { router: 'TimerDetails', isCtl: true, isHsl: true, ...chosen }).close()).toMatchObject(chosen);
});

test('a look at a light that was chosen before leaves it as it is, whatever the lamp shows now', () => {
  const chosen = { level: 70, hue: -1, temperature: 5000, deltaUv: 0 };
  expect(open([lamp(COLOUR, { hue: 300, functionId: COLOUR_MODE })], { router: 'TimerDetails', ...chosen }).close()).toMatchObject(chosen);
});

test('a timer, which keeps only the hue of a colour, shows and sends it at full saturation', () => {
  const { lamp: subject, light, close } = open([lamp(COLOUR, { hue: 300, saturation: 9000, functionId: COLOUR_MODE })], { router: 'TimerDetails' });
  const first = light().saturation;
  subject.setColour({ hue: 100, saturation: 5 }, 1);
  expect([first, light().saturation, sent()[0].slice(0, 4), close()]).toMatchObject([65535, 65535, ['hslSet', 39300, 100, 65535], { hue: 100, saturation: 65535 }]);
});

test('opening the light of a lamp that is off keeps the level chosen for it', () => {
  const { close } = open([lamp(KELVIN, { onOff: false, level: 0, temperature: 1000 })], { router: 'EditSensor', level: 70, hue: 0, temperature: 0 });
  expect(close()).toMatchObject({ level: 70, temperature: 1000 });
});

test.each<Partial<Opened>>([{ router: 'TimerDetails', hue: -1, temperature: -1 }, { router: 'EditSensor' }])(
  'a light for which neither a colour nor a white was chosen begins with that of the lamp: %p', params => {
    const { close } = open([lamp(KELVIN, { temperature: 1000 })], { level: 70, ...params });
    expect(close()).toMatchObject({ level: 70, temperature: 1000, hue: -1 });
  },
);

test('in the virtual experience a reported state shows at once', () => {
  const { lamp: subject, light } = open([lamp(COLOUR)]);
  const virtual = (fields: Partial<DeviceUnitRecord>) => putDemoUnits([lamp(COLOUR, fields)]);
  AppGlobals.MESH_DEMO = 1;
  virtual({ onOff: false, level: 0 });
  subject.toggle();
  virtual({ onOff: true, level: 30 });
  expect(light()).toMatchObject({ onOff: true, level: 30 });
});

test('while a finger moves, few commands go out, and all of it is shown', () => {
  const { lamp: subject, light } = open([lamp(KORRANT)]);
  for (let step = 1; step <= 10; step++) {
    jest.advanceTimersByTime(50);
    subject.setTemperature(step, 0);
  }
  expect([sent().length, subject.white.shown(light().temperature)]).toEqual([1, 10]);
});

test.each<[what: string, units: DeviceUnitRecord[], params: Partial<Opened>, act: (page: ColorControl) => void, result: object]>([
  ['a lamp that shows a colour', [lamp(COLOUR, { hue: 21845, functionId: COLOUR_MODE, deltaUv: 6 })], {}, () => {}, { hue: 21845, temperature: -1, deltaUv: 7 }],
  ['a lamp that shows a white, and a hue of before', [lamp(COLOUR, { hue: 21845, temperature: 300 })], {}, () => {}, { hue: -1, temperature: 300 }],
  ['a chosen colour', [lamp(COLOUR)], { router: 'SceneDetails', item: { index: 0, rhythmType: 'ctl' } }, ({ lamp: it }) => it.setColour({ hue: 100, saturation: 5 }, 1),
    { hue: 100, saturation: 5, temperature: -1, deltaUv: 0, rhythmValue: 0 }],
  ['a white after a colour', [lamp(COLOUR)], { router: 'SceneDetails', item: { index: 0, rhythmType: 'ctl' } }, ({ lamp: it }) => {
    it.setColour({ hue: 100, saturation: 5 }, 1);
    it.setTemperature(50, 1);
  }, { hue: -1, temperature: 32750, rhythmValue: 19 }],
  ['a rhythm after a colour', [lamp(COLOUR)], { router: 'SceneDetails', item: { index: 0, rhythmType: 'ctl' } }, page => {
    const opened = jest.spyOn(page.navigation, 'navigate');
    page.lamp.setColour({ hue: 100, saturation: 5 }, 1);
    page.openRhythm();
    const { rhythmValue, callback } = opened.mock.lastCall![1] as { rhythmValue: number; callback(value: number): void };
    callback(rhythmValue || 17);
    page.lamp.setLevel(40, 1);
  }, { hue: 100, saturation: 5, level: 40, rhythmValue: 17 }],
  ['a colour point', [lamp(PELLARD)], { router: 'DeviceConfigureSceneDetails' }, ({ lamp: it }) => it.setWhite(8000, 20006, 1), { hue: -1, temperature: 8000, deltaUv: 20006 }],
  ['what the opener had', [lamp(COLOUR, { temperature: 9 })], { router: 'SensorDetails', level: 30, hue: -1, temperature: 700, deltaUv: 9 }, () => {}, { level: 30, hue: -1, temperature: 700, deltaUv: 8 }],
  ['a scene\'s loop in its newer form', [lamp(COLOUR, { profileVer: 6 })], { router: 'SceneDetails', time: 4294967294, delayTime: 500 }, () => {}, { transitionTime: -189, delayTime: 500 }],
  ['a loop of a lamp that the mesh has not reported yet', [], { router: 'DeviceConfigureSceneDetails', time: -189 }, () => {}, { transitionTime: -189 }],
])('%s goes back to the opener', (_, units, params, act, result) => {
  const { page, close } = open(units, params);
  act(page);
  expect(close()).toMatchObject(result);
});

test('while a scene is edited without its devices, nothing is sent to the lamp', () => {
  const { lamp: subject, close } = open([lamp(KELVIN)], { router: 'DeviceConfigureSceneDetails', level: 20, temperature: 0, hue: -1 });
  subject.setTemperature(3000, 1);
  subject.setLevel(70, 1);
  subject.toggle();
  subject.toggle();
  expect([sent(), close()]).toMatchObject([[], { level: 50, temperature: 5173, hue: -1 }]);
});

test('a look at the loops leaves the fade time as it is', () => {
  const { page, close } = open([lamp(COLOUR)], { router: 'SceneDetails', time: 2000 });
  const navigate = jest.spyOn(page.navigation, 'navigate');
  const choose = (key: number) => {
    page.openLoop();
    const { data, callback } = navigate.mock.lastCall![1] as { data: { key: number }[]; callback(data: object[]): void };
    callback(data.map(choice => ({ ...choice, isChecked: choice.key === key })));
  };
  choose(0);
  expect(page.state).toMatchObject({ transitionTime: 2000, loop: 0 });
  choose(2);
  expect([page.state, close()]).toMatchObject([{ transitionTime: 0, loop: 2 }, { transitionTime: -3 }]);
});

test('a group gets its programme as a group, and not by the address of a lamp in it', () => {
  const { page } = open([lamp(KELVIN, { group: [0, 160] })], { controlId: 160, isGroup: true });
  const navigate = jest.spyOn(page.navigation, 'navigate');
  page.mode.choose();
  expect(navigate.mock.lastCall).toMatchObject(['TesmireMode', { controlId: 160, isGroup: true, pid: KELVIN }]);
});
