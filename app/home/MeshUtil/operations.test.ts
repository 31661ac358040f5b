import { encrypt } from '../../cloud/tokenCipher';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import type { RhythmPoint } from '../../core/types/cloud';
import { bridge, joinMesh, LAMP, LAMP_BYTES, LAMP_VIRTUAL, unit } from '../../mesh/control/fakeMesh';
import { PidCidCache } from '../../mesh/devices/PidCidCache';
import { PingUtil } from '../../mesh/transport/PingUtil';
import * as meshes from '../data/ServerUtil/meshes';
import { MeshUtil } from './index';

const SENSOR = '11:22:33:44:55:66';
const SENSOR_BYTES = [0x66, 0x55, 0x44, 0x33, 0x22, 0x11];

beforeEach(() => {
  joinMesh([unit({ group: [0, 3] })]);
  Object.assign(AppGlobals, { LATITUDE: 40, LONGITUDE: 4, AUTHORITY: 'owner' });
  PidCidCache.ALL_PID_CID = {};
});

describe('each function makes one call to the bridge', () => {
  const setting = (...frame: number[]) => ['vendorSend', LAMP_BYTES, 0, 5, frame];
  const sun = [1, 2, 3, 4, 5, 6] as const;

  test.each<[string, () => void, ...unknown[]]>([
    ['curtainStop', () => MeshUtil.curtainStop(LAMP), 'vendorSend', LAMP_BYTES, 0, 4099, []],
    ['curtainGroupStop', () => MeshUtil.curtainGroupStop('33'), 'vendorSendGroup', 33, 4099, [0]],
    ['changeCurtainDir', () => MeshUtil.changeCurtainDir(LAMP), 'vendorSend', LAMP_BYTES, 0, 4100, []],
    ['getSwitchButtonSetting', () => MeshUtil.getSwitchButtonSetting(SENSOR, 1, 3), 'vendorSend', SENSOR_BYTES, 0, 0x7ff9, [3]],
    ['setLumenoW9BgLevel', () => MeshUtil.setLumenoW9BgLevel(LAMP, 100), ...setting(7, 255, 255, 255, 255)],
    ['setLumenoW9BgLevel, dimmed', () => MeshUtil.setLumenoW9BgLevel(LAMP, 10), ...setting(7, 0x96, 0x19, 255, 255)],
    ['setLumenoW9BgLevelTime', () => MeshUtil.setLumenoW9BgLevelTime(LAMP, 259), ...setting(9, 3, 1)],
    ['setSwitchBgLedTime', () => MeshUtil.setSwitchBgLedTime(LAMP, 22, 30, 6, 5), ...setting(13, 22, 30, 6, 5)],
    ['setAmbrelGroup', () => MeshUtil.setAmbrelGroup(LAMP, [3, '35']), ...setting(16, 3, 35)],
    ['setPwm5Pid', () => MeshUtil.setPwm5Pid(LAMP, 301), ...setting(30, 0x2d, 1)],
    ['setCurrent', () => MeshUtil.setCurrent(LAMP, 350), ...setting(36, 0x5e, 1)],
    ['sensorLinkScene', () => MeshUtil.sensorLinkScene(LAMP, 12, 1), ...setting(24, 1, 12, 0)],
    ['setIndicatorLed', () => MeshUtil.setIndicatorLed(LAMP, true), ...setting(41, 1)],
    ['getHomeKitServerConfig', () => MeshUtil.getHomeKitServerConfig(LAMP), ...setting(26)],
    ['addDeviceGroup', () => MeshUtil.addDeviceGroup('3', LAMP, 1), 'addGroups', LAMP_BYTES, 1, 3],
    ['astroRegGet', () => MeshUtil.astroRegGet(LAMP, 0), 'astroRegGet', LAMP_BYTES, 0, 255],
    ['lightnessTimeSet', () => MeshUtil.lightnessTimeSet(LAMP, 0, 700.5), 'lightDefaultTransitionTimeSet', LAMP_BYTES, 0, 700, 0],
    ['setIpManual', () => MeshUtil.setIpManual(LAMP, [1, 2], 0), 'setIpStatic', LAMP_BYTES, [1, 2], 0],
    ['sensorMotionActiveLimitDel', () => MeshUtil.sensorMotionActiveLimitDel(LAMP, 0, SENSOR, 17), 'sensorMotionActiveLimitDel', LAMP_BYTES, 0, SENSOR_BYTES, 17, 0],
    ['sensorMotionActiveLimitAdd', () => MeshUtil.sensorMotionActiveLimitAdd(LAMP, 0, 17, 5, SENSOR, 8, 0, 9, 30), 'sensorMotionActiveLimitAdd', LAMP_BYTES, 0, 17, 5, SENSOR_BYTES, 8, 0, 9, 30, 0],
    ['sensorMotionActiveLimitGroupTime', () => MeshUtil.sensorMotionActiveLimitGroupTime(0, ...sun), 'dynamicDayNightSetGroup', 0, ...sun, 0],
    ['sensorSetTimeAndLevel', () => MeshUtil.sensorSetTimeAndLevel(LAMP, 0, 1, 2, 3, 4, 5, 60), 'sensorMotionStepSettingSet', LAMP_BYTES, 0, 1, 1, 2, 3, 4, 5, 10, 32750, 0, 60, 1],
    ['rhythmSet', () => MeshUtil.rhythmSet(LAMP, 0, 1, ...sun), 'dynamicSet', LAMP_BYTES, 0, false, 1, 1, ...sun, 1],
    ['addScene', () => MeshUtil.addScene(LAMP, 0, 5, 100, 1500), 'sceneAdd', LAMP_BYTES, 0, 5, 100, 15, 1],
    ['addScene with the device\'s own delay', () => MeshUtil.addScene(LAMP, 0, 5, 0, 1), 'sceneAdd', LAMP_BYTES, 0, 5, 0, 1, 1],
    ['scene', () => MeshUtil.scene(5), 'sceneRecallWithGroups', [-1, -1, -1, -1], -2147418113, 5, 0, 0, 0, false, []],
    ['deleteScene', () => MeshUtil.deleteScene(5), 'sceneDel', [-1, -1, -1, -1], -2147418113, 5, 0],
    ['addSingleDeviceLevel', () => MeshUtil.addSingleDevice(LAMP, 2), 'addSingleDeviceLevel', LAMP, 2],
    ['addSingleDevice', () => MeshUtil.addSingleDevice(LAMP, 1), 'addSingleDevice', LAMP],
  ])('%s', (_, run, ...call) => {
    run();
    expect(bridge.sent().at(-1)).toEqual(call);
  });

  test('nothing is sent if a required value is missing', () => {
    const missing = undefined as never;
    MeshUtil.addDeviceGroup(3, LAMP, missing);
    MeshUtil.setIpManual(LAMP, [], missing);
    MeshUtil.setAmbrelGroup(LAMP, []);
    MeshUtil.addSingleDevice(missing);
    MeshUtil.curtainGroupStop(missing);
    MeshUtil.pingSingleDevice('AABB');
    AppGlobals.IS_CONTROL_BTADDR = false;
    MeshUtil.setLumenoW9BgLevelTime(LAMP, 1);
    MeshUtil.curtainStop(SENSOR);
    expect([bridge.sent(), PingUtil.IS_PING_SINGLE]).toEqual([[], false]);
  });
});

test('Bluetooth and virtual addresses of devices are found by each other', () => {
  expect([MeshUtil.getvAddr(LAMP), MeshUtil.getvAddr(SENSOR)]).toEqual([LAMP_VIRTUAL, []]);
  expect([MeshUtil.getBtAddr(LAMP_VIRTUAL), MeshUtil.getBtAddr([1, 2, 3])]).toEqual([LAMP, '']);
  AppGlobals.ALL_DEVICES[0].vAddr = [200, 2, 3, 4];
  expect(MeshUtil.getBtAddr([-56, 2, 3, 4])).toBe(LAMP);
});

test('only owners and managers may change the home, others see a hint', () => {
  const refused = jest.fn();
  const off = events.on('show_modal_tips', refused);
  const allowed = ['owner', 'manage', 'user', 'visiter'].map(role => {
    AppGlobals.AUTHORITY = role;
    return MeshUtil.authorityAdminOrUser();
  });
  off();
  expect([allowed, refused.mock.calls]).toEqual([[true, true, false, false], [[0], [0]]]);
});

describe('daylight rhythm', () => {
  const points = [[3, 30, '22:00'], [1, 100, '07:05'], [2, 50, '']].map(([key, level, time]) => ({ key, level, temp: 0, time }) as RhythmPoint);

  test('points go out in the order of the day', () => {
    MeshUtil.setRhythm(points, LAMP, 0, 1);
    const [, astro] = bridge.sent();
    expect((astro[3] as string[]).map(text => JSON.parse(text))).toEqual([
      { index: 0, offsetMinute: 425, funcId: 4, funcPara: [255, 255, 0, 0, 0, 0] },
      { index: 1, offsetMinute: 0, funcId: 4, funcPara: [0xee, 0x7f, 0, 0, 0, 0] },
      { index: 2, offsetMinute: 1320, funcId: 4, funcPara: [0xc2, 0x4c, 0, 0, 0, 0] },
    ]);
  });

  test('ending it sends no points, and without a location nothing is sent', () => {
    MeshUtil.setGroupRhythm(points, '160', 0);
    expect(bridge.sent().map(call => call.slice(0, 5))).toEqual([['dynamicSetGroup', 160, true, 0, 1]]);
    AppGlobals.LATITUDE = 0;
    MeshUtil.setRhythm(points, LAMP, 0, 1);
    expect(bridge.sent()).toEqual([]);
  });
});

test('a driver below its full power gets a matching share of the brightness range', () => {
  const top = (current: number, maxPower: number) => {
    MeshUtil.lightnessRangeSet(LAMP, 0, 1, 100, 9, current, maxPower, 32771);
    return bridge.sent()[0]?.[4];
  };
  expect(top(350, 500)).toBe(-1);
  const light = { powers: [{ power: 350, percent: 80 }] };
  PidCidCache.ALL_PID_CID = { 932771: { attributes: { maxPower: 500, light } } } as never;
  expect([top(350, 500), top(250, 500), top(500, 500), top(0, 500), top(NaN, 500)]).toEqual([655 * 80, 655 * 50, -1, -1, undefined]);
});

test('a light loop of a group runs in sync, and its devices are shown as on', () => {
  MeshUtil.lumenoLoopGroup(3, 1, 2, 3000);
  expect(bridge.sent()).toEqual([
    ['useSyncCmd', true], ['vendorSendGroup', 3, 5, [18, 1, 2, 0xb8, 0x0b]], ['useSyncCmd', false],
    ['setDeviceOnOff', LAMP, 0, 1], ['allDevices'],
  ]);
});

describe('a gateway', () => {
  test('gets its key from the cloud', async () => {
    ConfigStore.putValue('using', '77');
    const keyIs = (publicKey: string) => new Response(JSON.stringify({ result: true, body: { publicKey } }));
    const cloud = jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(keyIs('0a0b')).mockResolvedValueOnce(keyIs('0a0'));
    await MeshUtil.getGatewayKey(LAMP);
    const [address, request] = cloud.mock.calls[0];
    expect(address).toMatch(/[^/]\/api\/serverECC\/v1$/);
    expect(JSON.parse(request!.body as string)).toEqual({ gwBtAddr: 'AABBCCDDEEFF', homeUid: 'home', meshId: '77' });
    expect(bridge.sent()).toEqual([['vendorSend', LAMP_BYTES, 0, 5, [21, 10, 11]]]);
    await MeshUtil.getGatewayKey(LAMP);
    expect(bridge.sent()).toEqual([]);
  });

  test('gets the id of its home and the session token, but not from a visitor', async () => {
    jest.spyOn(meshes, 'getHomeMeshUid').mockReturnValue('u'.repeat(16));
    const cloud = jest.spyOn(globalThis, 'fetch').mockClear();
    Object.assign(AppGlobals, { SKYFERN_ID: encrypt('t'.repeat(32)), AUTHORITY: AppGlobals.VISITER });
    MeshUtil.setGatewayConfig(LAMP);
    await MeshUtil.getGatewayKey(LAMP);
    expect([bridge.sent(), cloud.mock.calls]).toEqual([[], []]);
    AppGlobals.AUTHORITY = AppGlobals.OWNER;
    MeshUtil.setGatewayConfig(LAMP);
    const frame = bridge.sent()[0][4] as number[];
    expect([frame.length, frame.slice(0, 3), frame.slice(19, 22)]).toEqual([53, [27, 17, 2], [33, 3, 't'.charCodeAt(0)]]);
  });
});

describe('storing a scene', () => {
  beforeEach(() => {
    PidCidCache.ALL_PID_CID = { 932771: { functions: [2, 3, 4] }, 1032771: { functions: [2] }, 532771: { functions: [2, 3, 4, 14] } } as never;
  });

  type Flags = [isHsl: boolean, isCtl: boolean, isLevel: boolean];
  test.each<[string, number, Flags, hue: number, isGroup: boolean, functionId: number, parameter: number[]]>([
    ['the colour temperature of a colour lamp', 5, [true, true, true], -1, false, 4, [0xee, 0x7f, 0x34, 0x12, 0, 0]],
    ['a colour', 5, [true, true, true], 200, true, 5, [0xee, 0x7f, 200, 0, 255, 255]],
    ['only the level to a lamp without colours', 9, [true, true, true], 200, true, 3, [0xee, 0x7f, 0, 0, 0, 0]],
    ['only "on" to a relay', 10, [true, true, true], 200, true, 2, [1, 0, 0, 0, 0, 0]],
    ['"on"', 9, [false, false, false], 0, false, 2, [1, 0, 0, 0, 0, 0]],
  ])('sends %s', (_, pid, flags, hue, isGroup, functionId, parameter) => {
    MeshUtil.sceneAddWithParameter(LAMP, 0, pid, 32771, 7, ...flags, hue, 50, 0x1234, true, 0, 150, isGroup);
    expect(bridge.sent()).toEqual([['sceneAddWithParameter', LAMP_BYTES, 0, 7, functionId, parameter, 0, 1, 0]]);
  });

  test('first sets the state on devices with older firmware', () => {
    const item = { isHsl: true, isCtl: true, isLevel: true, hue: -1, level: 50, temperature: 32767, onOff: true, transitionTime: 0, delayTime: 99 };
    MeshUtil.sceneAddWithCommand(unit({}), 7, item as never);
    expect(bridge.sent()).toEqual([['ctlSet', LAMP_BYTES, 0, 32750, 32750, 0, 0, 0, 2], ['sceneAdd', LAMP_BYTES, 0, 7, 0, 0, 1]]);
  });
});

test('scenes that match the current states are reported', () => {
  const on = { destType: 'unit', bdAddr: LAMP, unit: 0, onOff: true, level: 40, hue: 300, temperature: 0 };
  const scenes = [
    { sceneId: 1, items: [on] },
    { sceneId: 2, items: [on, { ...on, destType: 'group', groupId: 3, level: 50 }] },
    { sceneId: 3, items: [{ ...on, destType: 'group', groupId: 99 }] },
    { sceneId: 4, items: [] },
    { sceneId: 5, items: [{ ...on, destType: 'group', groupId: 3, level: 40 }] },
  ];
  const shown = jest.fn();
  const off = events.on('execute_scenes', shown);
  MeshUtil.tellScenesInForce({ scenes } as never, [unit({ group: [3], onOff: true, level: 40, isHsl: true, hue: 0 })]);
  off();
  expect(shown).toHaveBeenCalledWith([1, 5]);
});
