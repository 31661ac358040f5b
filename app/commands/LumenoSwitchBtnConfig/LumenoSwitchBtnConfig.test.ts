import { AppGlobals } from '../../core/AppGlobals';
import { storeHome } from '../../core/store.fixture';
import type { ButtonDeviceTarget, ButtonTargetItem } from '../../core/types/vendor';
import { readButtonConfiguration } from '../../home/replies/buttonConfiguration';
import { unit } from '../../mesh/control/fakeMesh';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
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

test('a button that stops a curtain has the right frame', () => {
  const frame = oneCmdDevicesGroups('1', [lamp({ apperanceType: 'curtain' })], AppGlobals.BTN_FUNC_CURTAIN_STOP, 0, true);
  expect(hex(frame)).toBe(`0183${zeros(15)}e803${part('0390')}00${part('0390')}0a0902ffeeddccbbaa0100`);
  DeviceFunctionTable.IS_SYNC_CONTROL = false;
  expect(oneCmdDevicesGroups(1, [lamp({ apperanceType: 'curtain' })], AppGlobals.BTN_FUNC_CURTAIN_STOP, 0, true)[1]).toBe(3);
});

const music = lamp({ pid: 161 });
const curtain = lamp({ apperanceType: 'curtain' });
const { BTN_FUNC_ON: ON, BTN_FUNC_OFF: OFF, BTN_FUNC_ONOFF_TOGGLE: TOGGLE } = AppGlobals;

test.each<[string, number, number, ButtonDeviceTarget[], boolean, string, string, string]>([
  ['lamp on', ON, 3, [lamp()], true, '0000', '670396190000', '4a0301'],
  ['lamp on, without automatic rules', ON, 3, [lamp()], false, '0000', '670396190000', '430301'],
  ['lamp and group on', ON, 3, [lamp(), group()], true, '0000', '660396190000', '490301'],
  ['curtain open', ON, 3, [curtain], true, 'd007', '039096190000', '430301'],
  ['loop', ON, 2, [lamp()], true, '0000', '', '0580120102b80b'],
  ['light mode', ON, 65, [lamp()], true, '0000', '', '07060141'],
  ['music', ON, -1, [music], true, '0000', '', '05806701'],
  ['group off', OFF, 3, [group()], false, '0000', '6c036ae6ffff', '490300'],
  ['curtain closed', OFF, 3, [curtain], true, 'd007', '03906ae6ffff', '430300'],
  ['music off', OFF, 2, [music], true, '0000', '', '0580670002'],
  ['toggle', TOGGLE, 3, [lamp()], true, '0000', '6a0396190000', '4d03'],
  ['toggle, without automatic rules', TOGGLE, 3, [lamp()], false, '0000', '6a0396190000', '4703'],
  ['toggle a curtain', TOGGLE, 3, [curtain], true, 'd007', '039096190000', '4d03'],
  ['toggle a loop', TOGGLE, 0, [lamp()], true, '0000', '', '0580120200b80b'],
  ['toggle a light mode', TOGGLE, 65, [lamp()], true, '0000', '', '07060241'],
  ['toggle music', TOGGLE, 1, [music], true, '0000', '', '0580670201'],
  ['toggle a level', AppGlobals.BTN_FUNC_LEVEL_TOGGLE, 32767, [lamp()], true, '0000', '6a03ff7f200300000000', '6a03ff7f0000'],
  ['toggle a colour temperature', AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE, 65535, [lamp()], true, '0000', 'a903ffff200300000000', 'a903ffff0000'],
  ['toggle a hue', AppGlobals.BTN_FUNC_HUE_TOGGLE, 32767, [group()], true, '0000', 'e803ff7f200300000000', 'e803ff7f0000'],
  ['toggle an angle', AppGlobals.BTN_FUNC_CURTAIN_ANGLE, 16383, [curtain], true, 'd007', '6a03ff3f200300000000', '6a03ff3f0000'],
  ['darker', AppGlobals.BTN_FUNC_LEVEL, -6550, [lamp()], true, '0000', '67036ae6ffff200300000000', '67036ae6ffff'],
  ['colder', AppGlobals.BTN_FUNC_TEMPERATURE, 6550, [group()], true, '0000', '9f0396190000200300000000', '9f0396190000'],
  ['rhythm demonstration', AppGlobals.BTN_FUNC_RHYTHM_DEMO, 0, [lamp()], true, '0000', '', '07060148'],
  ['rhythm', AppGlobals.BTN_FUNC_RHYTHM_MODE, 3, [lamp()], true, '0000', '', '040501'],
])('a button stores the right commands: %s', (_, func, para, targets, withAuto, holdTime, hold, up) => {
  const frame = hex(oneCmdDevicesGroups(0, targets, func, para, withAuto));
  expect([frame.slice(34, 38), frame.slice(38, 68), frame.slice(68, 100)]).toEqual([holdTime, part(hold), `00${part(up)}`]);
});

const unitAt = 'ffeeddccbbaa0100';

test.each<[string, ButtonTargetItem, string]>([
  ['colour', lamp({ isHsl: true, level: 50, hue: 300, saturation: 40, temperature: -1, onOff: true }), `1104${unitAt}d303ee7f2c012800`],
  ['white of a colour lamp', lamp({ isHsl: true, level: 50, temperature: 400, deltaUv: 5, onOff: true }), `1104${unitAt}9303ee7f90010500`],
  ['white', lamp({ isCtl: true, level: 100, temperature: 400, deltaUv: 5, onOff: true }), `1104${unitAt}9303ffff90010000`],
  ['level', lamp({ isLevel: true, level: 1, onOff: true }), `1104${unitAt}63038f0200000000`],
  ['off', lamp(), `1104${unitAt}4303000000000000`],
  ['colour of a group', group({ isHsl: true, level: 50, hue: 300, saturation: 40, temperature: -1 }), '0a05a1d203ee7f2c01ffff'],
  ['white of a group', group({ isCtl: true, level: 50, temperature: 400 }), '0a05a19203ee7f90010000'],
  ['level of a group', group({ isLevel: true, level: 50 }), '0a05a16203ee7f00000000'],
  ['group on', group({ onOff: true }), '0a05a14203010000000000'],
  ['scene', { apperanceType: 'scene', sceneId: 5, name: '', delayTime: 1599, sort: 1 }, '0b0500100305000000000f00'],
])('a custom button stores the right values: %s', (_, target, block) => {
  AppGlobals.ALL_DEVICES_UNITS = [];
  expect(hex(multiCmdDevicesGroup(7, [target]))).toBe(`0784${block}`);
});

test('the angle of a curtain is addressed as its second unit', () => {
  const frame = oneCmdDevicesGroups(0, [lamp({ apperanceType: 'curtain', index: 3 })], AppGlobals.BTN_FUNC_CURTAIN_ANGLE, 1, true);
  expect(frame.slice(-2)).toEqual([2, 0]);
});

test('a scene button stores the scene with its groups and the scenes that it ends', () => {
  const item = (level: number) => ({ destType: 'unit', bdAddr: ADDRESS, unit: 0, onOff: true, level, temperature: 0, hue: 0 });
  storeHome('home', { homeScene: { scenes: [
    { sceneId: 5, items: [item(50)] }, { sceneId: 6, items: [item(60)] }, { sceneId: 7, items: [item(50)] },
    { sceneId: 8, items: [{ ...item(60), bdAddr: 'other' }] },
    { sceneId: 9, items: [{ ...item(10), bdAddr: 'rhythmic', rhythmType: 19 }] }, { sceneId: 10, items: [{ ...item(20), bdAddr: 'rhythmic', rhythmType: 19 }] },
  ] } });
  expect([5, 9].map(getSceneDevicesInScene)).toEqual([[6], []]);
  const frame = oneCmdScene(0, 5, true, AppGlobals.BTN_FUNC_SCENE, true, false);
  expect(hex(frame)).toBe(`0083${zeros(15)}d007${part('')}01${part('100305')}110902ffffffffffffffff03080101020c06`);
});

test('a button without a function and one for a gateway scene have their own frames', () => {
  const everybody = '08ffffffffffffffff';
  expect(hex(oneCmdScene(2, -1, true, AppGlobals.BTN_FUNC_NO_USE)))
    .toBe(`0280${everybody}${part('82050200')}0000${part('82050202')}01${part('82050201')}${zeros(17)}`);
  expect(hex(oneCmdScene(2, 10000, true, AppGlobals.BTN_FUNC_KEY_ACTION)))
    .toBe(`0280${everybody}${part('')}e803${part('')}00${part('82050201')}${zeros(17)}`);
});

describe('a button configuration reads back as written', () => {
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
    [AppGlobals.BTN_FUNC_ON, 7], [AppGlobals.BTN_FUNC_OFF, 0], [AppGlobals.BTN_FUNC_ONOFF_TOGGLE, -1],
  ])('music: function %i with track %i', (func, track) => {
    expect(readButtonConfiguration(oneCmdDevicesGroups(0, [lamp({ pid: 212 })], func, track, true))).toMatchObject([{ func, per: track }]);
  });

  test('stopping a curtain, and its angle', () => {
    const curtain = [lamp({ apperanceType: 'curtain' })];
    const read = (func: number, para: number) => readButtonConfiguration(oneCmdDevicesGroups(0, curtain, func, para, true));
    expect(read(AppGlobals.BTN_FUNC_CURTAIN_STOP, 0)).toMatchObject([{ func: AppGlobals.BTN_FUNC_CURTAIN_STOP }]);
    // Only its unit distinguishes an angle from a level.
    expect(read(AppGlobals.BTN_FUNC_CURTAIN_ANGLE, 16383)).toMatchObject([{ func: AppGlobals.BTN_FUNC_LEVEL_TOGGLE, per: 25, controlData: [{ index: 1 }] }]);
  });

  test.each([
    [AppGlobals.BTN_FUNC_NO_USE, -1, AppGlobals.BTN_FUNC_NO_USE], [AppGlobals.BTN_FUNC_KEY_ACTION, 10000, AppGlobals.BTN_FUNC_KEY_ACTION],
    [AppGlobals.BTN_FUNC_KEY_ACTION, 9, AppGlobals.BTN_FUNC_SCENE],
  ])('key function %i with scene %i', (func, sceneId, read) => {
    expect(readButtonConfiguration(oneCmdScene(3, sceneId, true, func, true))).toMatchObject([{ btn: 3, func: read }]);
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
