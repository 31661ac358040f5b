import { LumenoSwitchBtnConfig } from '../../app/commands/LumenoSwitchBtnConfig';
import { SensorModeConst } from '../../app/commands/SensorModeConst';
import { multiCmdDevicesGroup, oneCmdDevicesGroupsNormal, oneCmdScene } from '../../app/commands/SensorUtil/linkFrames';
import { AppGlobals } from '../../app/core/AppGlobals';
import type { ButtonDeviceTarget, SensorTarget } from '../../app/core/types/vendor';
import { astroPoints } from '../../app/mesh/day/rhythm';
import { driverProduct } from '../../app/mesh/frames/lamps';
import { VENDOR_OP_LUMENO } from '../../app/mesh/frames/operations';
import { MeshProfileConst } from '../../app/mesh/profile';
import { homes } from '../data/homes';
import { MeshWorld } from './MeshWorld';

/** Keys and sensors must do what the app has configured with its own frames. */

const FULL = 65535;
const DARK = 22;
const DAY = 12;

let world: MeshWorld;
let heard: [event: string, payload: unknown][];
const device = (name: string) => [...world.meshes.get('1001')!.devices.values()].find(({ state }) => state.name === name)!;
const lamp = (name: string) => device(name).units[0].state;
const on = (name: string): ButtonDeviceTarget => ({ controlId: device(name).btAddr, index: 0, isGroup: false, apperanceType: 'light' });
const ceiling: ButtonDeviceTarget = { controlId: 160, index: 0, isGroup: true, apperanceType: 'light' };
const told = (event: string) => heard.filter(([name]) => name === event).map(([, payload]) => payload);

beforeEach(() => {
  jest.useFakeTimers();
  world = new MeshWorld(homes, { paceMs: 1 });
  heard = [];
  const phone = world.phone((event, payload) => heard.push([event, payload]));
  phone.join({ meshId: '1001', password: '4711', name: '' });
  jest.advanceTimersByTime(10);
});
afterEach(() => jest.useRealTimers());

function store(name: string, frame: number[]): void {
  device(name).state.buttons[frame[0]] = frame.map(byte => byte & 255);
}

function click(name: string, key: number): void {
  device(name).press(key);
  device(name).release(key);
}

function longClick(name: string, key: number): void {
  device(name).press(key);
  device(name).hold(key);
  device(name).release(key);
}

const { oneCmdDevicesGroups: one, oneCmdScene: scene, multiCmdDevicesGroup: custom } = LumenoSwitchBtnConfig;
const { BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_ONOFF_TOGGLE, BTN_FUNC_LEVEL_TOGGLE, BTN_FUNC_LEVEL, BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE } = AppGlobals;

test.each<[string, frame: () => number[], use: typeof click, lampName: string, levels: number[]]>([
  ['on', () => one(2, [on('Floor lamp')], BTN_FUNC_ON, 3, true), click, 'Floor lamp', [FULL, FULL]],
  ['off', () => one(2, [ceiling], BTN_FUNC_OFF, 3, true), click, 'Ceiling lamp', [0]],
  ['toggle a group', () => one(2, [ceiling], BTN_FUNC_ONOFF_TOGGLE, 3, true), click, 'Spot by the shelf', [FULL, 0, FULL]],
  ['toggle a light mode', () => one(2, [on('Light strip')], BTN_FUNC_ONOFF_TOGGLE, 70, true), click, 'Light strip', [FULL, 0]],
  ['steps while a toggle key is held', () => one(2, [on('Floor lamp')], BTN_FUNC_ONOFF_TOGGLE, 3, true), longClick, 'Floor lamp', [6550, 13100]],
  ['toggle a level', () => one(2, [on('Floor lamp')], BTN_FUNC_LEVEL_TOGGLE, 32767, true), click, 'Floor lamp', [32767, 0]],
  ['a level step', () => one(2, [on('Floor lamp')], BTN_FUNC_LEVEL, 6550, true), click, 'Floor lamp', [6550, 13100]],
  ['a scene', () => scene(2, 2, true, BTN_FUNC_SCENE, true, true), click, 'Floor lamp', [52400, 52400]],
  ['a scene on a long press', () => scene(2, 2, true, BTN_FUNC_SCENE, false, true), longClick, 'Floor lamp', [52400]],
  ['toggle a scene', () => scene(2, 2, true, BTN_FUNC_SCENE_TOGGLE, true, true), click, 'Floor lamp', [52400, 0]],
  ['custom values', () => custom(2, [{ ...on('Floor lamp'), isLevel: true, level: 40, onOff: true }]), click, 'Floor lamp', [26200]],
])('a key does what the app has configured: %s', (_, frame, use, lampName, levels) => {
  store('Door panel', frame());
  const seen = levels.map(() => {
    use('Door panel', 2);
    return lamp(lampName).level;
  });
  expect(seen).toEqual(levels);
});

test('keys and sensors switch both units of a music lamp, though it appears as one light', () => {
  const musicLamp = world.unpack({ btAddr: 'C8:2B:00:00:00:90', name: 'Music lamp', model: 'musicLamp', room: 0, groups: [] });
  device('Door panel').mesh!.admit(musicLamp);
  const target = { ...on('Floor lamp'), controlId: musicLamp.btAddr, pid: 107, cid: 32778, isLevel: true, level: 100, onOff: true };
  store('Door panel', one(2, [target], BTN_FUNC_ONOFF_TOGGLE, 3, true));
  store('Door panel', custom(3, [{ ...target, level: 40 }]));
  store('Hallway sensor', multiCmdDevicesGroup([target], SensorModeConst.SENSOR_MODE_EXIT, 60, 10, 32750));
  const steps = [() => click('Door panel', 2), () => click('Door panel', 3), () => device('Hallway sensor').walkPast()];
  const levels = steps.map(step => {
    step();
    return musicLamp.units.map(({ state }) => state.level);
  });
  expect(levels).toEqual([[FULL, FULL], [26200, 26200], [FULL, FULL]]);
});

test('a key that was never configured dims its lamp while it is held, as the app says', () => {
  click('Door panel', 0);
  longClick('Door panel', 0);
  expect(lamp('Ceiling lamp').level).toBe(FULL - 6550);
});

test('a panel has eight keys once the app has set it to its 8-key mode', () => {
  const { state, mesh, addressBytes } = device('Kitchen switch');
  mesh!.perform(['vendorSend', addressBytes, 0, VENDOR_OP_LUMENO, driverProduct.set({ pid: 66 })]);
  expect(state.buttonCount).toBe(8);
});

test('while the child lock is active, the keys of a panel do nothing', () => {
  const levelAt = (hour: number) => {
    world.clock.turnTo(hour);
    click('Door panel', 0);
    return lamp('Ceiling lamp').level;
  };
  device('Door panel').state.settings.lockHours = { startHour: 22, startMinute: 0, endHour: 6, endMinute: 30 };
  expect([DARK, DAY].map(levelAt)).toEqual([0, FULL]);
});

test('a key that switches a group on reports this, and every lamp reports its state', () => {
  store('Door panel', one(2, [ceiling], BTN_FUNC_ON, 3, true));
  click('Door panel', 2);
  expect(told('onAutoOn')).toEqual([{ countrolType: 2, target: [160] }]);
  expect(told('onOnoffStatus')).toMatchObject([{ onoff: 1 }, { onoff: 1 }, { onoff: 1 }]);
});

describe('when someone walks past a sensor', () => {
  const { SENSOR_MODE_EXIT, SENSOR_MODE_NO_ONE } = SensorModeConst;
  const target = (): SensorTarget => ({ ...on('Hallway lamp'), isLevel: true, level: 80, onOff: true });
  const after = (seconds: number) => {
    jest.advanceTimersByTime(seconds * 1000);
    return lamp('Hallway lamp').level;
  };

  test('the lamp goes on, dims and goes off, and each movement restarts the time', () => {
    store('Hallway sensor', multiCmdDevicesGroup([target()], SENSOR_MODE_EXIT, 60, 10, 32750));
    device('Hallway sensor').walkPast();
    expect([after(0), after(50)]).toEqual([52400, 52400]);
    device('Hallway sensor').walkPast();
    expect([after(59), after(2), after(10)]).toEqual([52400, 32750, 0]);
    device('Hallway lamp').units[0].turn(true);
    expect(after(0)).toBe(52400);
  });

  test('a lamp of two sensors stays on until the later one lets it go off', () => {
    const sensors = ['Hallway sensor', 'Kitchen sensor'];
    for (const sensor of sensors) {
      store(sensor, multiCmdDevicesGroup([target()], SENSOR_MODE_EXIT, 60, 10, 32750));
      device(sensor).walkPast();
      after(40);
    }
    expect([after(10), after(15), after(10)]).toEqual([52400, 32750, 0]);
  });

  test('a lamp goes off in time, also if someone walks past once it is too bright to light it', () => {
    const sensor = device('Hallway sensor');
    store('Hallway sensor', multiCmdDevicesGroup([target()], SENSOR_MODE_EXIT, 60, 10, 32750));
    world.meshes.get('1001')!.perform(['sensorMotionActiveLimitAdd', sensor.addressBytes, 0, 0, 50, sensor.addressBytes, 0, 0, 0, 0, 0]);
    for (const lux of [20, 320]) {
      world.clock.lux = lux;
      sensor.walkPast();
    }
    expect([after(50), after(25)]).toEqual([52400, 0]);
  });

  test('in unmanned mode, a lamp later goes off even if the sensor didn\'t switch it on', () => {
    store('Hallway sensor', multiCmdDevicesGroup([target()], SENSOR_MODE_NO_ONE, 60, 0, 0));
    device('Hallway sensor').walkPast();
    expect(after(1)).toBe(0);
    device('Hallway lamp').units[0].turn(true);
    expect([after(50), after(10)]).toEqual([FULL, 0]);
  });

  test('a scene starts and later ends', () => {
    store('Hallway sensor', oneCmdScene(2, 60));
    device('Hallway sensor').walkPast();
    expect(lamp('Floor lamp').level).toBe(52400);
    after(71);
    expect(lamp('Floor lamp').level).toBe(0);
    expect(told('onSceneOff')).toMatchObject([{ sceneId: 2 }]);
  });

  test('normal mode has one action for presence and one for absence', () => {
    store('Hallway sensor', oneCmdDevicesGroupsNormal(1, [on('Hallway lamp')], BTN_FUNC_ON));
    store('Hallway sensor', oneCmdDevicesGroupsNormal(0, [on('Hallway lamp')], BTN_FUNC_OFF));
    device('Hallway sensor').walkPast();
    expect(after(1)).toBe(0);
    device('Hallway sensor').state.settings.link = { mode: 3, sceneId: 0 };
    device('Hallway sensor').walkPast();
    expect([after(1), after(10)]).toEqual([FULL, 0]);
  });

  test.each<[string, luxLimit: number, timeType: number, hour: number, isLit: boolean]>([
    ['too bright', 50, 0, DAY, false],
    ['dark enough', 50, 0, DARK, true],
    ['at night, if limited to daytime', 0, 2, DARK, false],
    ['outside its hours', 0, 1, DAY, false],
    ['within hours that pass midnight', 0, 1, DARK, true],
  ])('the lamp only goes on if the limits allow it: %s', (_, luxLimit, type, hour, isLit) => {
    const sensor = device('Hallway sensor');
    store('Hallway sensor', multiCmdDevicesGroup([target()], SENSOR_MODE_EXIT, 60, 10, 32750));
    world.meshes.get('1001')!.perform(['sensorMotionActiveLimitAdd', sensor.addressBytes, 0, type, luxLimit, sensor.addressBytes, 21, 0, 6, 0, 0]);
    world.clock.turnTo(hour);
    sensor.walkPast();
    expect(lamp('Hallway lamp').level > 0).toBe(isLit);
  });
});

test('in a scene, a lamp follows its rhythm in level, in colour temperature or in both', () => {
  const { addressBytes, units: [unit] } = device('Ceiling lamp');
  const mesh = world.meshes.get('1001')!;
  world.clock.turnTo(12, 2);
  const shown = [17, 18, 19].map(functionId => {
    mesh.perform(['sceneAddWithParameter', addressBytes, 0, 9, functionId, [100, 0, 200, 0, 0, 0], 0, 0, 0]);
    mesh.perform(['sceneRecall', addressBytes, -1, 9]);
    return [unit.state.level, unit.state.temperature];
  });
  expect(shown).toEqual([[FULL, 200], [100, FULL], [FULL, FULL]]);
});

test('a lamp with a delay waits after a recall of the scene, unless it is switched in the meantime', () => {
  const { addressBytes, units: [unit] } = device('Ceiling lamp');
  const mesh = world.meshes.get('1001')!;
  mesh.perform(['sceneAddWithParameter', addressBytes, 0, 9, 3, [100, 0, 0, 0, 0, 0], 0, 50, 0]);
  const levelAfter = (seconds: number) => {
    jest.advanceTimersByTime(1000 * seconds);
    return unit.state.level;
  };
  mesh.perform(['sceneRecall', addressBytes, -1, 9]);
  expect([levelAfter(4), levelAfter(2)]).toEqual([0, 100]);
  mesh.perform(['sceneRecall', addressBytes, -1, 9]);
  mesh.perform(['onoffSet', addressBytes, 0, 0, 0, 0, 1]);
  expect(levelAfter(6)).toBe(0);
});

test('a device\'s own one-time timer runs once', () => {
  const { addressBytes, units: [unit] } = device('Bookcase');
  const { SCHEDULE_TYPE_ONCE, CLIENT_CONTROL_TARGET_ONESELF, CLIENT_CONTROL_TYPE_ON } = MeshProfileConst;
  world.meshes.get('1001')!.perform(['scheduleSet', addressBytes, 0, 0, 1, SCHEDULE_TYPE_ONCE, 0, 7, 0, CLIENT_CONTROL_TARGET_ONESELF, [], CLIENT_CONTROL_TYPE_ON, 0, 0]);
  const isLit = [1, 2].map(() => {
    unit.turn(false);
    world.clock.turnTo(7);
    world.runTimers(world.clock.now());
    return unit.isOn;
  });
  expect(isLit).toEqual([true, false]);
});

test('a lit lamp follows its rhythm until it is dimmed by hand, and again after it was off', () => {
  const { addressBytes, units: [unit] } = device('Floor lamp');
  const days = [['06:00', 50], ['12:00', 100], ['18:00', 50], ['22:00', 30], ['22:02', 6], ['05:58', 6]] as const;
  const mesh = world.meshes.get('1001')!;
  const levelAt = (hour: number, minute = 0) => {
    world.clock.turnTo(hour, minute);
    world.runTimers(world.clock.now());
    return unit.state.level;
  };
  world.clock.turnTo(12, 2);
  mesh.perform(['dynamicSet', addressBytes, 0, false, 1, 1, 480, 960, 240, 1260, 480, 960, 1]);
  mesh.perform(['astroRegSet', addressBytes, 0, astroPoints(days.map(([time, level], key) => ({ key, time, level, temp: 0 }))), 1]);
  expect(unit.isOn).toBe(false);
  unit.turn(true);
  expect([levelAt(12, 2), levelAt(23)]).toEqual([FULL, 3930]);
  unit.changeByHand({ level: 20000 });
  expect(levelAt(12, 2)).toBe(20000);
  unit.turn(false);
  unit.turn(true);
  expect(levelAt(12, 2)).toBe(FULL);
  unit.turn(false);
  levelAt(12, 3);
  unit.changeByHand({ level: 20000 });
  expect(levelAt(12, 2)).toBe(20000);

  mesh.perform(['dynamicFastSet', addressBytes, 0, 1, 1]);
  jest.advanceTimersByTime(30_000);
  expect(unit.state.level).toBe(3930);
  jest.advanceTimersByTime(40_000);
  expect(unit.state.level).toBe(FULL);
});

test('a device that reports for the first time increases the device count', () => {
  const before = told('deviceNum').at(-1) as number;
  const late = world.unpack({ btAddr: 'C8:2B:00:00:00:77', name: '', model: 'dimmer', room: 0, groups: [] });
  world.nearby.delete(late.btAddr);
  world.meshes.get('1001')!.admit(late);
  for (const { units } of world.meshes.get('1001')!.awake) units[0].changeByHand({});
  expect(told('deviceNum').at(-1)).toBe(before + 1);
});
