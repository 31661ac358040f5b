import { AppGlobals } from '../core/AppGlobals';
import { readJson } from '../core/ConfigStore';
import { events } from '../core/events';
import { storeKeys } from '../core/store.fixture';
import { bridge, joinMesh, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from '../mesh/control/fakeMesh';
import { COMPANY, product, useProducts } from '../mesh/devices/catalogue.fixture';
import { setTransport } from '../mesh/transport/transport';
import { LightModeUtil } from './LightModeUtil';
import { LightUtil } from './LightUtil';
import { PinUtil } from './PinUtil';
import { PowerActionUtil } from './PowerActionUtil';

const UNKNOWN = '99:99:99:99:99:99';

beforeEach(() => {
  joinMesh([unit({ group: [0, 160] })]);
});

type Case = [step: string, run: () => void, ...call: unknown[]];

const powerFrame = (start: number[], unitIndex = 0, low = 0, high = 0) => {
  const frame = [...start, ...Array.from({ length: 32 }, () => 0)];
  frame[4 + 2 * unitIndex] = low;
  frame[5 + 2 * unitIndex] = high;
  return frame;
};

test.each<Case>([
  ['PWM frequency', () => LightUtil.setLightFreq(LAMP, 20000), 'vendorSend', LAMP_BYTES, 0, 5, [82, 0x20, 0x4e, 0, 0]],
  ['reading the PWM frequency', () => LightUtil.getLightFreq(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [81]],
  ['keys', () => LightUtil.setKestovaKey(LAMP, [1, 0, 1]), 'vendorSend', LAMP_BYTES, 0, 5, [146, 1, 0, 1]],
  ['reading the keys', () => LightUtil.getKestovaKey(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [145]],
  ['reading the clock', () => LightUtil.getLightTime(LAMP, 1), 'timeGet', LAMP_BYTES, 1],
  ['reading the history', () => LightUtil.getStatusChangeHistory(LAMP), 'getStatusChangeHistory', LAMP_BYTES],
  ['reading the scenes', () => LightUtil.getDeviceScenes(LAMP, 1), 'sceneRegGet', LAMP_BYTES, 1],
  ['switching a found lamp on', () => LightUtil.controlScanDevices(LAMP, true), 'discoverableControl', LAMP_BYTES, 866, [0xff, 0x7f]],
  ['switching a found lamp off', () => LightUtil.controlScanDevices(LAMP, false), 'discoverableControl', LAMP_BYTES, 866, [0, 0]],
  ['power', () => LightUtil.setLightPower(LAMP, 1, '150'), 'vendorSend', LAMP_BYTES, 0, 98257, powerFrame([2, 3, 0, 1], 1, 150)],
  ['power in two bytes', () => LightUtil.setLightPower(LAMP, 15, 300), 'vendorSend', LAMP_BYTES, 0, 98257, powerFrame([2, 3, 0, 1], 15, 44, 1)],
  ['no power', () => LightUtil.setLightPower(LAMP, 0, 0), 'vendorSend', LAMP_BYTES, 0, 98257, powerFrame([0, 3, 0, 1])],
  ['power of a unit without a place in the frame', () => LightUtil.setLightPower(LAMP, 16, 9), 'vendorSend', LAMP_BYTES, 0, 98257, powerFrame([2, 3, 0, 1])],
  ['reading the power', () => LightUtil.getLightPower(LAMP), 'vendorSend', LAMP_BYTES, 0, 98256, []],
  ['deep dimming', () => LightUtil.deepControl(false, LAMP, 1, 327, 1), 'levelSet', LAMP_BYTES, 1, 327, 0, 0, 2],
  ['deep dimming while the slider moves', () => LightUtil.deepControl(false, LAMP, 1, 327, 0), 'levelSet', LAMP_BYTES, 1, 327, 800, 0, 0],
  ['deep dimming of a group', () => LightUtil.deepControl(true, '160', 0, 327, 1), 'levelSetGroup', 160, 327, 0, 0, 0],

  ['light mode', () => LightModeUtil.lightModeControl(LAMP, 1, LightModeUtil.LIGHT_MODE_ID9), 'lightModeControl', LAMP_BYTES, 1, 72, 0],
  ['light mode of a group', () => LightModeUtil.lightModeGroupControl('160', 1, LightModeUtil.LIGHT_MODE_ID1), 'lightModeControlGroup', 160, 1, 64, 0],
  ['reading the light mode', () => LightModeUtil.getLightMode(LAMP), 'lightModeStatusGet', LAMP_BYTES],

  ['wiring', () => PinUtil.setPin(LAMP, [2, 1]), 'vendorSend', LAMP_BYTES, 0, 5, [66, 2, 1]],
  ['reading the wiring', () => PinUtil.getPin(LAMP), 'vendorSend', LAMP_BYTES, 0, 5, [65]],

  ['reading the power-on state', () => PowerActionUtil.getPowerSetting(LAMP, 1), 'powerupStateGet', LAMP_BYTES, 1],
])('the command to a lamp is right: %s', (_, run, ...call) => {
  run();
  expect(bridge.sent()).toEqual([call]);
});

describe('the state after a power failure', () => {
  const hsl = [true, true, true] as const;
  const ctl = [false, true, true] as const;
  const level = [false, false, true] as const;
  const relay = [false, false, false] as const;
  /** Hue, saturation, temperature, delta-uv, level, on. */
  const half = [0x1234, 0x5678, 0x8000, 3, 32750, true] as const;
  const off = [0, 0, 0, 0, 0, false] as const;
  const on = [0, 0, 0, 0, -1, true] as const;

  test.each<[string, type: number, readonly [boolean, boolean, boolean], readonly [number, number, number, number, number, boolean], unit: number[], group?: number[]]>([
    ['the previous state', 1, hsl, half, [0, 0, 0]],
    ['off for a colour lamp', 2, hsl, off, [2, 0, 0], [5, 0, 0, 0, 0, 0, 0, 0]],
    ['on for a lamp with colour temperature', 3, ctl, on, [2, 0, 1], [4, 0, 255, 255, 0, 0, 0, 0]],
    ['on for a dimmer', 3, level, on, [2, 0, 1], [3, 0, 255, 255]],
    ['on for a relay', 3, relay, on, [2, 0, 1]],
    ['off for a relay', 2, relay, off, [2, 0, 0]],
    ['a colour', 4, hsl, half, [5, 0, 0xee, 0x7f, 0x34, 0x12, 0x78, 0x56]],
    ['a colour temperature', 4, ctl, half, [4, 0, 0xee, 0x7f, 0, 0x80, 3, 0]],
    ['a level', 4, level, half, [3, 0, 0xee, 0x7f]],
  ])('is sent to a unit and to a group: %s', (_, type, abilities, values, toUnit, toGroup = toUnit) => {
    PowerActionUtil.powerSet(LAMP, 1, type, ...abilities, ...values);
    PowerActionUtil.groupPowerSet(160, type, ...abilities, ...values);
    expect(bridge.sent()).toEqual([['powerupStateSet', LAMP_BYTES, 1, toUnit, 1], ['powerupStateSetGroup', 160, toGroup, 0]]);
  });
});

test('the colour temperature demonstration is sent in packets of five steps and then started', () => {
  const steps = Array.from({ length: 11 }, (_, i) => [4, 100, i, 0, 10, 200]);
  const light = { autoColorTemperatureDemo: steps.flat() } as never;
  useProducts(product(120, 1984, [4], { light }), product(121, 1984, [4]));
  const text = (i: number) => `{"func":4,"value":[100,${i},0],"transitionTime":10,"waitTime":200}`;
  LightUtil.startSunRiseSetLight(LAMP, 120, COMPANY, 2700, 6500);
  expect(bridge.sent()).toEqual([
    ['lightModeConfigSet', LAMP_BYTES, 1, 0, [0, 1, 2, 3, 4].map(text), 1],
    ['lightModeConfigSet', LAMP_BYTES, 2, 0, [5, 6, 7, 8, 9].map(text), 1],
    ['lightModeConfigSet', LAMP_BYTES, 3, 0, [text(10)], 1],
    ['lightModeConfigMixSet', LAMP_BYTES, 0, 255, [1, 0, 2, 0, 3, 0], 1],
    ['lightModeControl', LAMP_BYTES, 1, 0, 1],
  ]);
  LightUtil.startSunRiseSetLight(LAMP, 121, COMPANY, 2700, 6500);
  expect(bridge.sent()).toEqual([['lightModeConfigMixSet', LAMP_BYTES, 0, 255, [], 1], ['lightModeControl', LAMP_BYTES, 1, 0, 1]]);
});

test('through the cloud, deep dimming is only sent when the slider is released', () => {
  setTransport('cloud');
  bridge.sent();
  LightUtil.deepControl(false, LAMP, 0, 327, 0);
  LightUtil.deepControl(true, 160, 0, 327, 0);
  expect([bridge.sent(), AppGlobals.SLIDER_IS_MOVE]).toEqual([[], true]);
  LightUtil.deepControl(true, 160, 0, 327, 1);
  expect([bridge.sent().length, AppGlobals.SLIDER_IS_MOVE]).toEqual([1, false]);
});

test('without an address or a value nothing is sent', () => {
  for (const btAddr of [undefined as never, '', 'AABBCCDDEEFF']) {
    LightUtil.setLightFreq(btAddr, 1000);
    LightUtil.setLightPower(btAddr, 0, 5);
    LightUtil.startSunRiseSetLight(btAddr, 120, COMPANY, 0, 0);
    LightModeUtil.getLightMode(btAddr);
    PowerActionUtil.getPowerSetting(btAddr, 0);
    PinUtil.setPin(btAddr, [1]);
  }
  LightUtil.setLightPower(LAMP, 0, '');
  LightUtil.deepControl(false, LAMP, 0, undefined as never, 1);
  LightModeUtil.lightModeControl(LAMP, 1, undefined as never);
  LightModeUtil.lightModeGroupControl(undefined as never, 1, 64);
  AppGlobals.IS_CONTROL_BTADDR = false;
  LightModeUtil.lightModeControl(UNKNOWN, 1, 64);
  LightUtil.deepControl(false, UNKNOWN, 0, 5, 1);
  PinUtil.getPin(UNKNOWN);
  expect(bridge.sent()).toEqual([]);
  PinUtil.getPin(LAMP);
  expect(bridge.sent()[0][1]).toEqual(LAMP_VIRTUAL);
});

test.each<[string, () => void, lamp: object, group: object, isPublished: boolean]>([
  ['a unit', () => LightUtil.deepControl(false, LAMP, 0, 40, 1), { level: 1, onOff: true }, {}, true],
  ['a unit, while the slider moves', () => LightUtil.deepControl(false, LAMP, 0, 0, 0), { level: 1, onOff: true }, {}, false],
  ['a group', () => LightUtil.deepControl(true, 160, 0, 40, 1), { level: 1, onOff: true }, { level: 1, onOff: true }, true],
])('deep dimming in the demo home changes the stored state: %s', (_, run, lamp, group, isPublished) => {
  Object.assign(AppGlobals, { MESH_DEMO: 1, UUID: '1111' });
  const device = { btAddr: LAMP, index: 0, group: [0, 160], apperanceType: 'light', onOff: false, level: 0 };
  const other = { ...device, btAddr: UNKNOWN, group: [0] };
  storeKeys({ data: { data: [{ uuid: '1111', netData: [{ devices: [device, other], groups: [{ groupId: 160 }], rooms: [] }] }] } });
  const emitted = jest.spyOn(events, 'emit');
  run();
  const mesh = readJson('data')!.data[0].netData[0];
  expect([mesh.devices, mesh.groups]).toEqual([[{ ...device, ...lamp }, other], [{ groupId: 160, ...group }]]);
  expect(emitted.mock.calls.some(([name]) => name === 'all_devices')).toBe(isPublished);
  expect(bridge.sent()).toEqual([]);
  emitted.mockRestore();
});
