import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import type { SensorTarget } from '../../core/types/vendor';
import { bridge, joinMesh, LAMP, unit } from '../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { VENDOR_OP_LUMENO, vendorOpcode } from '../../mesh/frames/operations';
import { SensorModeConst } from '../SensorModeConst';
import { SensorUtil } from './index';

jest.mock('../../core/feedback', () => ({ toastShort: jest.fn() }));

const { SENSOR_MODE_EXIT: EXIST, SENSOR_MODE_NO_ONE: UNMANNED, SENSOR_MODE_CONSTANT_ILLUMINATION: ILLUMINATION } = SensorModeConst;
const SENSOR = '11:12:13:14:15:16';
const SENSOR_BYTES = [0x16, 0x15, 0x14, 0x13, 0x12, 0x11];

const lamp = (more: Partial<SensorTarget> = {}): SensorTarget => ({ controlId: LAMP, index: 0, isGroup: false, apperanceType: 'light', ...more });
const group = (more: Partial<SensorTarget> = {}): SensorTarget => ({ ...lamp(more), controlId: 161, isGroup: true });
const zeros = (count: number) => '00'.repeat(count);
const part = (command: string) => (command.length / 2).toString(16).padStart(2, '0') + command.padEnd(28, '0');
const unitAt = 'ffeeddccbbaa0100';
const everybody = 'ff'.repeat(8);

/** What was written to the sensor, as operation and bytes. */
const written = () => bridge.sent().map(([name, address, to, operation, data]) => {
  expect([name, address, to]).toEqual(['vendorSend', SENSOR_BYTES, 0]);
  return [operation, Buffer.from(data as number[]).toString('hex')];
});

beforeEach(() => {
  joinMesh([unit({ group: [1] })]);
  DeviceFunctionTable.IS_SYNC_CONTROL = true;
  jest.mocked(toastShort).mockClear();
});

const colour = { isHsl: true, level: 50, hue: 300, saturation: 40, temperature: -1 };
const white = { isHsl: true, level: 50, temperature: 400, deltaUv: 5 };

test.each<[string, number, SensorTarget[], string]>([
  ['nothing', EXIST, [], '00ff00'],
  ['a lamp in colour', EXIST, [lamp(colour)], `00841704${unitAt}6f04ee7f2c0128003c000a00ee7f`],
  ['a colour lamp in white', EXIST, [lamp(white)], `00841704${unitAt}6e04ee7f900105003c000a00ee7f`],
  ['a white lamp', EXIST, [lamp({ ...white, isHsl: false, isCtl: true, level: 100 })], `00841704${unitAt}6e04ffff900105003c000a00ee7f`],
  ['a dimmed lamp', EXIST, [lamp({ isLevel: true, level: 50 })], `00841304${unitAt}6d04ee7f3c000a00ee7f`],
  ['a relay', EXIST, [lamp({ onOff: true })], `00841204${unitAt}6c04013c000a00ee7f`],
  ['a group and a unit', EXIST, [group({ isLevel: true, level: 0 }), lamp({ onOff: true })], `00841204${unitAt}6c04013c000a00ee7f0c05a16d0400003c000a00ee7f`],
  ['lamps that it only switches off', UNMANNED, [lamp(colour), group(colour)], `00840d04${unitAt}71043c000605a171043c00`],
  ['lamps for constant illumination', ILLUMINATION, [lamp(), group()], `0183${zeros(15)}0000${part('')}00${part('5c04')}0d0902${unitAt}0203a1`],
  ['no lamps for constant illumination', ILLUMINATION, [], `0183${zeros(15)}0000${part('')}00${part('5c04')}00`],
])('a sensor link with %s has the right frame', (_, mode, targets, frame) => {
  expect(SensorUtil.sensorLinkDeviceNew(SENSOR, targets, mode, 6, 32771, 60, 10, 32750)).toBe(true);
  expect(written()).toEqual([[0x7ffa, frame]]);
});

test('a sensor can be linked with a scene, but not with scene id 256', () => {
  SensorUtil.sensorLinkSceneNew(SENSOR, 5, 6, 32771, 60);
  expect(written()).toEqual([[0x7ffa, `00841204${everybody}7004053c000a00ee7f`]]);
  expect(SensorUtil.sensorLinkSceneNew(SENSOR, 256, 6, 32771, 60)).toBe(false);
  expect([bridge.sent(), jest.mocked(toastShort).mock.calls]).toEqual([[], [['Binding the current scene is not supported']]]);
});

test('a sensor link with more colours than fit into a packet is rejected', () => {
  const targets = (count: number) => Array.from({ length: count }, (_, index) => lamp({ ...colour, index }));
  expect(SensorUtil.sensorLinkDeviceNew(SENSOR, targets(8), EXIST, 6, 32771, 60, 10, 32750)).toBe(true);
  expect(written()).toHaveLength(1);
  expect(SensorUtil.sensorLinkDeviceNew(SENSOR, targets(9), EXIST, 6, 32771, 60, 10, 32750)).toBe(false);
  expect([bridge.sent(), jest.mocked(toastShort).mock.calls]).toEqual([[], [['Please select within 8 devices']]]);
});

const { BTN_FUNC_ON, BTN_FUNC_OFF, BTN_FUNC_CUSTOM, BTN_FUNC_SCENE, BTN_FUNC_NO_USE, BTN_FUNC_LEVEL } = AppGlobals;
const scene = (controlId: number): SensorTarget => ({ apperanceType: 'scene', controlId, index: 0, isGroup: false });
const keyAction = (slot: number) => `0${slot}8008${everybody}${part('')}0000${part('')}00${part(`82050${slot}01`)}${zeros(17)}`;
const oneCommand = (slot: number, up: string, area: string, hold = '0000', flag = '00') =>
  `0${slot}83${zeros(15)}${hold}${part('')}${flag}${part(up)}${area}`;

test.each<[string, number, number, SensorTarget[], string]>([
  ['lamp on', 1, BTN_FUNC_ON, [lamp()], oneCommand(1, '4a0301', `0e0902${unitAt}03080101`)],
  ['group off', 0, BTN_FUNC_OFF, [group()], oneCommand(0, '490300', '030203a1')],
  ['another function', 0, BTN_FUNC_LEVEL, [lamp()], oneCommand(0, '', `0a0902${unitAt}`)],
  ['custom values', 1, BTN_FUNC_CUSTOM, [lamp({ isLevel: true, level: 50 })], `01841104${unitAt}6303ee7f0000000003080100`],
  ['scene', 1, BTN_FUNC_SCENE, [scene(5)], oneCommand(1, '100305', `0a0902${everybody}`, 'e803', '01')],
  ['scene of the gateway', 1, BTN_FUNC_SCENE, [scene(10000)], keyAction(1)],
  ['no function', 0, BTN_FUNC_NO_USE, [lamp()], keyAction(0)],
  ['no target', 1, BTN_FUNC_ON, [], keyAction(1)],
])('a sensor in normal mode stores the right action: %s', (_, slot, func, targets, frame) => {
  SensorUtil.sensorNormalLinkDevice(SENSOR, slot, func, targets);
  expect(written()).toEqual([[0x7ffa, frame], [0x7ffa, 'ff00']]);
});

test('devices that can\'t be switched in sync get mode bytes without the sync flag', () => {
  DeviceFunctionTable.IS_SYNC_CONTROL = false;
  const frames = [SensorUtil.oneCmdSceneNormal(256, 1), SensorUtil.oneCmdDevicesGroups(1, []), SensorUtil.oneCmdScene(5, 60)];
  expect(frames.map(frame => frame[1])).toEqual([0, 3, 4]);
});

describe('commands to a sensor', () => {
  const operation = (code: number, ...data: number[]) => ['vendorSend', SENSOR_BYTES, 0, code, data];
  // 500 lux, all day, every 2 s; fast beyond 150 lux, slow beyond 75
  const illumination = [
    0xf4, 1, 0, 0, 0, 0, 0, 20, 0,
    0x8a, 2, 0xfe, 10, 0, 20, 0, 10, 0x3f, 2, 0xff, 20, 0, 50, 0, 0, 0xa9, 1, 1, 20, 0, 50, 0, 0, 0x5e, 1, 2, 10, 0, 20, 0, 10,
  ];
  const setIllumination = () => SensorUtil.setSensorConstantIllumination(SENSOR, 500, 2, 150, 2, 1000, 2000, 10, 75, 1, 2000, 5000, 0, 0, 0, 0, 0);

  test.each<[string, () => void, unknown[][]]>([
    ['motion steps', () => SensorUtil.sensorSetTimeAndLevel(SENSOR, 1, 1, 60, 4, 32750, 400, 5, 30),
      [['sensorMotionStepSettingSet', SENSOR_BYTES, 1, 1, 60, 4, 32750, 400, 5, 10, 32750, 0, 30, 1]]],
    ['motion steps of newer firmware', () => SensorUtil.sensorSetTimeAndLevelNew(SENSOR, 0, 2, 60, 5, 30),
      [['sensorMotionStepSettingSet', SENSOR_BYTES, 0, 2, 60, 0, 0, 0, 5, 10, 32750, 0, 30, 0]]],
    ['motion steps of a group', () => SensorUtil.sensorSetGroupTimeAndLevelNew('161', 1, 60, 5, 30),
      [['sensorMotionStepSettingSetGroup', 161, 1, 60, 0, 0, 0, 5, 10, 32750, 0, 30, 0]]],
    ['hours of a normal action', () => SensorUtil.sensorMotionActiveLimitAddNormal(SENSOR, 0, 0, 300, [0, 0, 0, 0, 0, 2], 22, 0, 6, 30),
      [['sensorMotionActiveLimitAdd', SENSOR_BYTES, 0, 0, 300, [0, 0, 0, 0, 0, 2], 22, 0, 6, 30, 0]]],
    ['reading the link', () => SensorUtil.getSensorSettingNew(SENSOR, 3, 1), [operation(0x7ff9, 1)]],
    ['reading the link of a battery sensor', () => SensorUtil.getPowerSensorSetting(SENSOR, 0, 1), [operation(0x7ff9, 1), ['clientControlTargetGet', SENSOR_BYTES, 0]]],
    ['sensing off', () => SensorUtil.sensorMotionSettingOnOff(SENSOR, 0, 2, true), [['sensorSettingOnoffSet', SENSOR_BYTES, 0, 2, 0, 0]]],
    ['reading the radar', () => SensorUtil.getSeptumSensor(SENSOR, 1), [operation(5, 111)]],
    ['reading the radar with parameter 0', () => SensorUtil.getSeptumSensor(SENSOR, 0), [operation(5, 111, 0)]],
    ['writing the radar', () => SensorUtil.setSeptumSensor(SENSOR, 5, 100 * 1.15, 300, 12.7, 600, 7, 30), [operation(5, 112, 5, 115, 0, 44, 1, 12, 0, 88, 2, 7, 30, 0)]],
    ['reading the 2.4 GHz sensor', () => SensorUtil.getAmbrel24GSensor(SENSOR, 0), [operation(5, 114, 0)]],
    ['writing the 2.4 GHz sensor', () => SensorUtil.setAmbrel24GSensor(SENSOR, 80, 300, 1, 0, 1), [operation(5, 115, 80, 44, 1, 1, 0, 1)]],
    ['reading the constant illumination', () => SensorUtil.getSensorConstantIllumination(SENSOR), [operation(5, 131)]],
    ['writing the constant illumination', setIllumination, [operation(5, 132, ...illumination)]],
    ['switching the constant illumination off', () => SensorUtil.setSensorConstantIlluminationTargetLux(SENSOR, 0, illumination), [operation(5, 132, 0, 0, ...illumination.slice(2))]],
    ['switching the constant illumination off before it was read', () => SensorUtil.setSensorConstantIlluminationTargetLux(SENSOR, 0, illumination.slice(1)), []],
    ['reading the record', () => SensorUtil.getSensorRecord(SENSOR), [operation(5, 143)]],
    ['identifying the sensor', () => SensorUtil.identifyDevice(SENSOR), [operation(5, 45)]],
  ])('are right for %s', (_, run, calls) => {
    run();
    expect(bridge.sent()).toEqual(calls);
  });

  test('report a new constant illumination once the sensor has accepted it, and it reads back unchanged', async () => {
    const heard: number[][] = [];
    const off = events.on('change_sensor_constant_illumination', frame => heard.push(frame));
    for (const status of [5, 0]) {
      const isTaken = setIllumination();
      bridge.report('onVendorDataReceived', { opcode: vendorOpcode(VENDOR_OP_LUMENO), srcType: AppGlobals.SOURCE_ADDRESS_PUBLIC, addr: SENSOR_BYTES, data: [133, status] });
      expect(await isTaken).toBe(status === 0);
    }
    off();
    expect(heard).toEqual([[132, ...illumination]]);
    expect(SensorUtil.initSensorConstantIllumination(heard[0].slice(1))).toEqual({
      targetLux: 500, timeType: 0, startHour: 0, startMinute: 0, endHour: 0, endMinute: 0, intervalTime: 2,
      fastHighLowLux: 150, fastHighLowLevel: 2, fastHighLowTime: 1000, fastHighLowInterval: 2000, fastHighLowTimes: 10,
      slowHighLowLux: 75, slowHighLowLevel: 1, slowHighLowTime: 2000, slowHighLowInterval: 5000,
    });
    expect(SensorUtil.initSensorConstantIllumination([0, 0, 1, 98, 5, 14, 1])).toMatchObject({ targetLux: 0, startHour: 22, startMinute: 58, endHour: 4, endMinute: 30 });
    expect(new Set(Object.values(SensorUtil.initSensorConstantIllumination([])))).toEqual(new Set([0]));
  });
});

describe('a sensor link reads back as written', () => {
  const read = (frame: number[]) => SensorUtil.initSensorSetting({ data: frame });

  test('in existence mode, with every kind of light', () => {
    const targets = [
      lamp({ onOff: true }), lamp({ isLevel: true, level: 30, index: 1, onOff: true }), lamp({ ...white, index: 9, onOff: true }), lamp({ ...colour, index: 3, onOff: true }),
      group({ onOff: true }),
    ];
    const place = { isGroup: false, name: LAMP, controlId: LAMP, apperanceType: 'light', onOff: true, step1Time: 60 };
    expect(read(SensorUtil.multiCmdDevicesGroup(targets, EXIST, 60, 10, 32750))).toEqual({ btn: 0, mode: EXIST, controlData: [
      { ...place, index: 0, isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: 0, hue: 0, saturation: 65535, deltaUv: 0 },
      { ...place, index: 1, isHsl: false, isCtl: false, isLevel: true, level: 30, temperature: -1, hue: -1, saturation: 65535, deltaUv: 0 },
      { ...place, index: 9, isHsl: false, isCtl: true, isLevel: true, level: 50, temperature: 400, hue: -1, saturation: 65535, deltaUv: 5 },
      { ...place, index: 3, isHsl: true, isCtl: true, isLevel: true, level: 50, temperature: -1, hue: 300, saturation: 40, deltaUv: 0 },
      {
        ...place, controlId: 161, name: '161', isGroup: true, index: 0, isHsl: false, isCtl: false, isLevel: false, level: 0, temperature: -1, hue: -1,
        saturation: 40, deltaUv: 0,
      },
    ] });
  });

  test('in unmanned mode, with a scene, with constant illumination, and without targets', () => {
    expect(read(SensorUtil.multiCmdDevicesGroup([lamp(colour), group()], UNMANNED, 300, 0, 0))).toMatchObject({
      mode: UNMANNED, controlData: [{ controlId: LAMP, onOff: false, isHsl: false, level: 0, step1Time: 300 }, { controlId: 161, isGroup: true, step1Time: 300 }],
    });
    expect(read(SensorUtil.oneCmdScene(5, 60))).toMatchObject({ mode: EXIST, controlData: [{ apperanceType: 'scene', controlId: 5, index: 0, step1Time: 60 }] });
    expect(read(SensorUtil.oneCmdDevicesGroups(1, [lamp({ index: 2 }), group()]))).toEqual({
      btn: 1, mode: EXIST, controlData: [{ controlId: LAMP, index: 2, isGroup: false }, { controlId: 161, index: 0, isGroup: true }],
    });
    for (const frame of [[0, 255, 0], SensorUtil.oneCmdSceneNormal(256, 0)]) expect(read(frame)).toEqual({ btn: 0, mode: EXIST, controlData: [] });
  });

  test('with only the later of two entries for one lamp', () => {
    const twice = [lamp({ isLevel: true, level: 30 }), lamp({ index: 1 }), lamp({ isLevel: true, level: 70 })];
    expect(read(SensorUtil.multiCmdDevicesGroup(twice, EXIST, 60, 10, 32750))?.controlData).toMatchObject([{ index: 1 }, { index: 0, level: 70 }]);
  });

  test('unless truncated, and random answers never throw', () => {
    const whole = [SensorUtil.multiCmdDevicesGroup([lamp(colour), group()], EXIST, 60, 10, 32750), SensorUtil.oneCmdDevicesGroups(1, [lamp()])];
    for (const frame of whole) {
      expect(read([...frame, 0, 0, 0, 0, 0])).toEqual(read(frame));
      expect(read(frame.slice(0, -4))).toBeUndefined();
    }
    expect(read([9])).toBeUndefined();
    let seed = 11;
    const random = (below: number) => {
      seed = (seed * 48271) % 2147483647;
      return seed % below;
    };
    for (let round = 0; round < 3000; round++) {
      const data = Array.from({ length: random(90) }, () => random(256) - 128);
      if (round % 2) data[1] = [0, 3, 4, 0x83, 0x84][random(5)];
      read(data);
      SensorUtil.initSensorConstantIllumination(data);
    }
  });
});
