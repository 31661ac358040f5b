import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { writeHome } from '../../core/homeDocuments';
import { bridge, joinMesh, LAMP, LAMP_BYTES, unit } from '../../mesh/control/fakeMesh';
import { PidCidCache } from '../../mesh/devices/PidCidCache';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { updateStatusByScene, updateStatusBySceneOff, updateStatusBySceneToggle } from './sceneState';
import { sceneUtil } from './sceneUtil';

jest.mock('../../cloud/services/SceneService', () => ({ SceneService: { getScene: jest.fn() } }));
jest.mock('../data/FreshUIUtil', () => ({ FreshUIUtil: { getAllDevicesStatus: jest.fn() } }));

const RELAY = '22:22:22:22:22:22';
const CURTAIN = '33:33:33:33:33:33';
const SENSOR = '44:44:44:44:44:44';

const item = (target: object, more: object = {}) => ({
  destType: 'unit', isHsl: false, isCtl: true, isLevel: true, onOff: true, level: 40, temperature: 700, hue: -1, saturation: 0, deltaUV: 3, ...target, ...more,
});
const group = (groupId: number, more: object = {}) => item({ destType: 'group', groupId }, more);
const single = (bdAddr: string, more: object = {}) => item({ bdAddr, unit: 0 }, more);
const scene = (...items: object[]) => jest.mocked(SceneService.getScene).mockResolvedValue({ items } as never);
const everybody = { sceneId: 5, srcType: 1, addr: [] };
const fromLamp = { sceneId: 5, srcType: 2, addr: LAMP_BYTES, unitIndex: 0 };

beforeEach(() => {
  joinMesh([
    unit({ group: [0, 3, 161], pid: 9 }),
    unit({ controlId: RELAY, group: [0, 161], pid: 10 }),
    unit({ controlId: CURTAIN, group: [32, 35], apperanceType: 'curtain', profileVer: 1 }),
    unit({ controlId: SENSOR, pid: 6, group: [64] }),
  ]);
  PidCidCache.ALL_PID_CID = { 932771: { functions: [2, 3, 4] }, 1032771: { functions: [2] } } as never;
  jest.clearAllMocks();
});

test('a scene recalled for all updates each member as far as it supports the values', async () => {
  scene(group(161), single(SENSOR, { isCtl: false, level: 100 }));
  await updateStatusByScene(everybody);
  expect(bridge.sent()).toEqual([
    ['setDeviceCtl', LAMP, 0, 26200, 700, 3], ['setDeviceSceneToggle', LAMP, 0, 5],
    ['setDeviceOnOff', RELAY, 0, 1], ['setDeviceSceneToggle', RELAY, 0, 5],
    // this sensor shows its load as unit 1
    ['setDeviceLevel', SENSOR, 1, -1], ['setDeviceSceneToggle', SENSOR, 1, 5],
  ]);
  expect(FreshUIUtil.getAllDevicesStatus).toHaveBeenCalledTimes(1);
});

test('a scene recalled by one unit or for one group only updates those members', async () => {
  scene(single(RELAY), group(161), single(LAMP));
  await updateStatusByScene(fromLamp);
  expect(bridge.sent()).toEqual([['setDeviceCtl', LAMP, 0, 26200, 700, 3], ['setDeviceSceneToggle', LAMP, 0, 5]]);
  scene(group(161), single(RELAY), single(LAMP, { isHsl: true, hue: 9 }));
  await updateStatusByScene({ sceneId: 5, srcType: 1, addr: [3] });
  expect(bridge.sent().map(call => call.slice(0, 2))).toEqual([
    ['setDeviceCtl', LAMP], ['setDeviceSceneToggle', LAMP], ['setDeviceHsl', LAMP], ['setDeviceSceneToggle', LAMP],
  ]);
});

test('a scene that several devices start by a timer is only loaded once', async () => {
  scene(group(161));
  await Promise.all([LAMP, RELAY].map(btAddr => updateStatusByScene({ ...fromLamp, addr: btAddr.split(':').reverse().map(byte => parseInt(byte, 16)) })));
  expect([jest.mocked(SceneService.getScene).mock.calls, bridge.sent().map(call => call.slice(0, 2))]).toEqual([
    [[5]], [['setDeviceCtl', LAMP], ['setDeviceSceneToggle', LAMP], ['setDeviceOnOff', RELAY], ['setDeviceSceneToggle', RELAY]],
  ]);
});

test('members follow the rhythm of their scene item instead of its fixed state', async () => {
  const start = jest.spyOn(sceneUtil, 'sceneRecallRhythm').mockImplementation(() => {});
  scene(group(161, { rhythmType: 'ctl' }), single(LAMP, { rhythmType: 'korrantScene6' }), single(LAMP, { rhythmType: 'korrantScene7' }));
  await updateStatusByScene(everybody);
  expect(start.mock.calls).toEqual([[LAMP, 0, true, true, 19, 26200, 700, 161, true], [LAMP, 0, true, true, 7, 26200, 700, 0, false]]);
  expect(bridge.sent().map(call => call.slice(0, 2))).toEqual([
    ['setDeviceOnOff', RELAY], ['setDeviceSceneToggle', RELAY], ['setDeviceCtl', LAMP], ['setDeviceSceneToggle', LAMP],
  ]);
});

test('a lamp with a colour that gets a brightness rhythm shows its last white', async () => {
  const start = jest.spyOn(sceneUtil, 'sceneRecallRhythm').mockImplementation(() => {});
  joinMesh([unit({ temperature: 900 })]);
  scene(single(LAMP, { rhythmType: 'level', isHsl: true, hue: 300, temperature: -1 }));
  await updateStatusByScene(everybody);
  expect(start.mock.lastCall).toEqual([LAMP, 0, true, true, 17, 26200, 900, 0, false]);
});

test('a second toggle ends the scene, and newer curtains stay where they are', async () => {
  const marks: Record<string, number> = {};
  bridge.answer('setDeviceSceneToggle', (address: string, _: number, mark: number) => void (marks[address] = mark));
  bridge.answer('getDeviceSceneToggle', (address: string) => marks[address] ?? -1);
  const written = () => bridge.sent().filter(([name]) => !name.includes('SceneToggle')).map(call => call.slice(0, 2));
  scene(single(LAMP), single(CURTAIN, { isCtl: false }));
  await updateStatusBySceneToggle(5);
  expect([written(), marks]).toEqual([[['setDeviceCtl', LAMP], ['setDeviceLevel', CURTAIN]], { [LAMP]: 5, [CURTAIN]: 5 }]);
  await updateStatusBySceneToggle(5);
  expect([written(), marks]).toEqual([[['setDeviceOnOff', LAMP]], { [LAMP]: -1, [CURTAIN]: -1 }]);
});

test('the end of a scene reaches all members, or those of one group', async () => {
  scene(group(161), single(CURTAIN), single(SENSOR));
  await updateStatusBySceneOff(fromLamp, 5);
  expect(bridge.sent()).toEqual([['setDeviceOnOff', LAMP, 0, 0], ['setDeviceOnOff', RELAY, 0, 0], ['setDeviceOnOff', SENSOR, 1, 0]]);
  await updateStatusBySceneOff({ sceneId: 5, srcType: 1, addr: [3] }, 5);
  expect(bridge.sent()).toEqual([['setDeviceOnOff', LAMP, 0, 0]]);
});

test('an error, or an answer after the user has switched homes, changes nothing', async () => {
  jest.mocked(SceneService.getScene).mockResolvedValueOnce({ error: 'no such scene' });
  await updateStatusByScene(everybody);
  scene(single(LAMP));
  const late = updateStatusByScene(everybody);
  AppGlobals.UUID = 'another home';
  await late;
  expect(bridge.sent()).toEqual([]);
  expect(FreshUIUtil.getAllDevicesStatus).not.toHaveBeenCalled();
});

test('the scene recalled last wins, even if the cloud returns it first', async () => {
  const tell: ((reply: object) => void)[] = [];
  jest.mocked(SceneService.getScene).mockImplementation(() => new Promise(resolve => void tell.push(resolve as never)));
  const shown = [5, 6].map(sceneId => updateStatusByScene({ ...everybody, sceneId }));
  tell[1]({ items: [single(LAMP)] });
  await new Promise(resolve => setTimeout(resolve, 0));
  tell[0]({ items: [single(LAMP)] });
  await Promise.all(shown);
  expect(bridge.sent().filter(([name]) => name === 'setDeviceSceneToggle').map(([, , , mark]) => mark)).toEqual([5, 6]);
});

test('if the cloud doesn\'t answer, the cached scene is shown, and a late answer changes nothing', async () => {
  let tell = (_: object) => {};
  jest.mocked(SceneService.getScene).mockReturnValue(new Promise(resolve => void (tell = resolve as never)));
  writeHome('homeScene', { scenes: [{ sceneId: 5, items: [single(LAMP)] }] } as never);
  await updateStatusByScene(everybody);
  expect(bridge.sent().map(([name]) => name)).toEqual(['setDeviceCtl', 'setDeviceSceneToggle']);
  tell({ items: [single(LAMP)] });
  await new Promise(resolve => setTimeout(resolve, 0));
  expect(bridge.sent()).toEqual([]);
});
