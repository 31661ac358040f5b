import { AppGlobals } from '../../core/AppGlobals';
import { writeJson } from '../../core/ConfigStore';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { DeviceFunctionTable } from '../../mesh/DeviceFunctionTable';
import { unit } from '../../mesh/MeshUtil/fakeMesh';
import { readButtonConfiguration } from '../../mesh/MeshUtil/vendorReplies/buttonConfiguration';
import { LumenoSwitchBtnConfig } from './index';

const { oneCmdDevicesGroups, oneCmdScene, multiCmdDevicesGroup, getSceneDevicesInScene } = LumenoSwitchBtnConfig;

const ADDRESS = 'AA:BB:CC:DD:EE:FF';
const lamp = (more: Partial<ButtonDeviceTarget> = {}): ButtonDeviceTarget => ({ controlId: ADDRESS, index: 0, isGroup: false, apperanceType: 'light', pid: 9, cid: 32771, ...more });
const group = (more: Partial<ButtonDeviceTarget> = {}): ButtonDeviceTarget => ({ controlId: 161, index: 0, isGroup: true, apperanceType: 'light', ...more });
const hex = (frame: number[]) => Buffer.from(frame).toString('hex');
const zeros = (count: number) => '00'.repeat(count);
const part = (command: string) => (command.length / 2).toString(16).padStart(2, '0') + command.padEnd(28, '0');

beforeEach(() => {
  DeviceFunctionTable.IS_SYNC_CONTROL = true;
  AppGlobals.UUID = 'home';
  AppGlobals.ALL_DEVICES_UNITS = [unit({ controlId: ADDRESS, group: [1], profileVer: 25 })];
});

test('stopping one curtain', () => {
  const frame = oneCmdDevicesGroups('1', [lamp({ apperanceType: 'curtain' })], AppGlobals.BTN_FUNC_CURTAIN_STOP, 0, true);
  expect(hex(frame)).toBe(`0183${zeros(15)}e803${part('0390')}00${part('0390')}0a0902ffeeddccbbaa0100`);
  DeviceFunctionTable.IS_SYNC_CONTROL = false;
  expect(oneCmdDevicesGroups(1, [lamp({ apperanceType: 'curtain' })], AppGlobals.BTN_FUNC_CURTAIN_STOP, 0, true)[1]).toBe(3);
});

test.each<[string, number, number, ButtonDeviceTarget[], boolean, string, string]>([
  ['lamp on', AppGlobals.BTN_FUNC_ON, 3, [lamp()], true, '670396190000', '4a0301'],
  ['group off', AppGlobals.BTN_FUNC_OFF, 3, [group()], false, '6c036ae6ffff', '490300'],
  ['loop', AppGlobals.BTN_FUNC_ON, 2, [lamp()], true, '', '0580120102b80b'],
  ['light mode', AppGlobals.BTN_FUNC_ON, 65, [lamp()], true, '', '07060141'],
  ['music', AppGlobals.BTN_FUNC_ON, -1, [lamp({ pid: 161 })], true, '', '05806701'],
  ['toggle a level', AppGlobals.BTN_FUNC_LEVEL_TOGGLE, 32767, [lamp()], true, '6a03ff7f200300000000', '6a03ff7f0000'],
  ['rhythm', AppGlobals.BTN_FUNC_RHYTHM_MODE, 3, [lamp()], true, '', '040501'],
])('commands: %s', (_, func, para, targets, withAuto, hold, up) => {
  const frame = hex(oneCmdDevicesGroups(0, targets, func, para, withAuto));
  expect([frame.slice(38, 68), frame.slice(70, 100)]).toEqual([part(hold), part(up)]);
});

test('a curtain\'s angle is its second unit', () => {
  const frame = oneCmdDevicesGroups(0, [lamp({ apperanceType: 'curtain', index: 3 })], AppGlobals.BTN_FUNC_CURTAIN_ANGLE, 1, true);
  expect(frame.slice(-2)).toEqual([2, 0]);
});

test('a scene, with its groups and the scenes that it ends', () => {
  const item = (level: number) => ({ destType: 'unit', bdAddr: ADDRESS, unit: 0, onOff: true, level, temperature: 0, hue: 0 });
  writeJson('homehomeScene', { scenes: [
    { sceneId: 5, items: [item(50)] }, { sceneId: 6, items: [item(60)] }, { sceneId: 7, items: [item(50)] },
    { sceneId: 8, items: [{ ...item(60), bdAddr: 'other' }] },
  ] });
  expect(getSceneDevicesInScene(5)).toEqual([6]);
  const frame = oneCmdScene(0, 5, true, AppGlobals.BTN_FUNC_SCENE, true, false);
  expect(hex(frame)).toBe(`0083${zeros(15)}d007${part('')}01${part('100305')}110902ffffffffffffffff03080101020c06`);
});

test('a button without a use, and a scene of the gateway', () => {
  const everybody = '08ffffffffffffffff';
  expect(hex(oneCmdScene(2, -1, true, AppGlobals.BTN_FUNC_NO_USE)))
    .toBe(`0280${everybody}${part('82050200')}0000${part('82050202')}01${part('82050201')}${zeros(17)}`);
  expect(hex(oneCmdScene(2, 10000, true, AppGlobals.BTN_FUNC_KEY_ACTION)))
    .toBe(`0280${everybody}${part('')}e803${part('')}00${part('82050201')}${zeros(17)}`);
});

describe('what was written reads back', () => {
  const targets = [lamp({ index: 2 }), group()].map(({ controlId, index, isGroup }) => ({ controlId, index, isGroup }));

  test.each<[string, number, number, number]>([
    ['on', AppGlobals.BTN_FUNC_ON, 3, 3],
    ['off', AppGlobals.BTN_FUNC_OFF, 3, 0],
    ['toggle', AppGlobals.BTN_FUNC_ONOFF_TOGGLE, 3, 3],
    ['loop', AppGlobals.BTN_FUNC_ONOFF_TOGGLE, 1, 1],
    ['level', AppGlobals.BTN_FUNC_LEVEL_TOGGLE, 32767, 50],
    ['colour temperature', AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE, 32767, 50],
    ['hue', AppGlobals.BTN_FUNC_HUE_TOGGLE, 32767, 50],
    ['level step', AppGlobals.BTN_FUNC_LEVEL, -6550, -10],
    ['colour temperature step', AppGlobals.BTN_FUNC_TEMPERATURE, 6550, 10],
    ['rhythm', AppGlobals.BTN_FUNC_RHYTHM_MODE, 3, 3],
    ['rhythm demonstration', AppGlobals.BTN_FUNC_RHYTHM_DEMO, 3, 3],
  ])('%s', (_, func, para, per) => {
    const frame = oneCmdDevicesGroups(4, [lamp({ index: 2 }), group()], func, para, true);
    expect(readButtonConfiguration(frame)).toMatchObject([{ btn: 4, func, per, controlData: targets }]);
  });

  test.each([
    [AppGlobals.BTN_FUNC_SCENE, true, true, true], [AppGlobals.BTN_FUNC_SCENE, false, true, false],
    [AppGlobals.BTN_FUNC_SCENE_TOGGLE, true, false, true], [AppGlobals.BTN_FUNC_SCENE_TOGGLE, true, true, false],
  ])('scene function %i, auto %p, click %p, long click %p', (func, sceneAuto, isClick, isLongClick) => {
    const frame = oneCmdScene(1, 9, sceneAuto, func, isClick, isLongClick);
    expect(readButtonConfiguration(frame)).toMatchObject([{ btn: 1, func, scene: 9, sceneAuto, isClick, isLongClick }]);
  });

  test('a custom button', () => {
    const custom: ButtonTargetItem[] = [
      lamp({ isHsl: true, level: 50, hue: 300, saturation: 65535, temperature: -1, deltaUv: 0, onOff: true }),
      group({ isCtl: true, level: 100, temperature: 400, onOff: true }),
      group({ controlId: 162, isLevel: true, level: 10, onOff: true }),
      group({ controlId: 163, onOff: true }),
      { apperanceType: 'scene', sceneId: 5, name: '', delayTime: 0, sort: 0 },
      { apperanceType: 'scene', sceneId: 6, name: '', delayTime: 1500, sort: 1 },
    ];
    const [read] = readButtonConfiguration(multiCmdDevicesGroup(0, custom))!;
    expect(read.controlData).toMatchObject([
      { controlId: ADDRESS, isHsl: true, level: 50, hue: 300, saturation: 65535, temperature: -1, onOff: true },
      { controlId: 161, isCtl: true, level: 100, temperature: 400 },
      { controlId: 162, isLevel: true, isCtl: false, level: 10 },
      { controlId: 163, isLevel: false, onOff: true },
      custom[4], custom[5],
    ]);
  });
});
