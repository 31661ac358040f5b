import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceButtonRecord, DeviceSensor, GroupRecord } from '../../../core/types/cloud';
import { indexCloudUnits } from '../../../home/data/cloudUnits';
import type { PlainScene } from '../../../home/scenes/plainScenes';
import { joinMesh, unit } from '../../../mesh/control/fakeMesh';
import { loadProducts } from '../../../mesh/devices/PidCidCache';
import { buttonReferences, reaches, scenesOf, sensorReferences } from './references';

const LAMP = 'AA:00:00:00:00:01';
const [FIRST, SECOND, SENSOR] = ['BB:00:00:00:00:01', 'BB:00:00:00:00:02', 'CC:00:00:00:00:01'];
const lamp = { isGroup: false, controlId: LAMP, unitIndex: 0 };
const scenes = [
  { sceneId: 1, items: [{ destType: 'unit', bdAddr: LAMP, unit: 0 }] },
  { sceneId: 2, items: [{ destType: 'unit', bdAddr: LAMP, unit: 1 }, { destType: 'group', groupId: 170 }] },
  { sceneId: 3, items: [] },
] as unknown as PlainScene[];

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => joinMesh([unit({ controlId: LAMP, index: 0, group: [0, 3, 170] }), unit({ controlId: FIRST, index: 0, group: [0] })]));

test.each<[string, object, boolean]>([
  ['the unit itself', { destType: 'unit', bdAddr: LAMP, unit: 0 }, true],
  ['another unit of its device', { destType: 'unit', bdAddr: LAMP, unit: 1 }, false],
  ['its room', { destType: 'group', groupId: 3 }, true],
  ['the whole home', { destType: 'group', groupId: '0' }, true],
  ['another room', { destType: 'group', groupId: 4 }, false],
  ['a scene that holds it', { destType: 'scene', sceneId: 1 }, true],
  ['a scene that does not', { destType: 'scene', sceneId: 2 }, false],
])('keys and sensors that control %s are listed for a lamp, or not', (_, destination, expected) => {
  expect(reaches(lamp, scenes)(destination as never)).toBe(expected);
});

test('references to any part of a desk lamp are listed on its page', () => {
  joinMesh([unit({ controlId: LAMP, index: 0, group: [0, 3] }), unit({ controlId: LAMP, index: 1, group: [0, 171] })]);
  const desk = { ...lamp, unitIndex: AppGlobals.UNIT_MASK_ALL };
  const isReached = reaches(desk, scenes);
  expect(scenesOf(desk, scenes).map(({ sceneId }) => sceneId)).toEqual([1, 2]);
  expect([isReached({ destType: 'unit', bdAddr: LAMP, unit: 1 }), isReached({ destType: 'group', groupId: 171 })]).toEqual([true, true]);
});

test('references to a group are found even if the mesh reports none of its members', () => {
  const group = { isGroup: true, controlId: 170, unitIndex: 0 };
  joinMesh([]);
  const isReached = reaches(group, scenes);
  expect(scenesOf(group, scenes).map(({ sceneId }) => sceneId)).toEqual([2]);
  expect([170, 3].map(groupId => isReached({ destType: 'group', groupId }))).toEqual([true, false]);
});

test('buttons stand panel by panel with their room; a battery panel can always be opened', () => {
  const record = (bdAddr: string, name: string, pid: number, appearanceType: string, group: number[]) => ({ bdAddr, unit: 0, name, pid, cid: 32771, appId: 1, appearanceType, group, visible: true });
  const units = indexCloudUnits([record(FIRST, 'Door', 27, 'switch', [0, 3]), record(SECOND, 'Remote', 11, 'switch', [0]), record(SENSOR, 'Eye', 7, 'sensor', [64, 67])] as never);
  const groups = [[0, 'lightGroupType', ''], [3, 'lightGroupType', 'Study'], [67, 'sensorGroupType', 'Study']].map(([groupId, groupType, name]) => ({ groupId, groupType, name })) as GroupRecord[];
  const button = (bdAddr: string, index: number, groupId: number) => ({ bdAddr, index, name: `Key ${index}`, cmds: [{ function: 1, dests: [{ destType: 'group', groupId }] }] }) as unknown as DeviceButtonRecord;
  const buttons = [button(FIRST, 2, 3), button(SECOND, 0, 170), button(FIRST, 1, 0), button(FIRST, 0, 9)];
  const found = buttonReferences(buttons, reaches(lamp, scenes), { units, groups });
  expect(found.map(({ name, button: key, roomName, roomId, isReachable }) => [name, key, roomName, roomId, isReachable])).toEqual([
    ['Door', 2, 'Study', 3, true], ['Door', 3, 'Study', 3, true], ['Remote', 1, 'All devices', 0, true],
  ]);

  const sensor = { bdAddr: SENSOR, unit: 0, destType: 'scene', destScene: 1 } as DeviceSensor;
  expect(sensorReferences([sensor, { ...sensor, destScene: 2 }], reaches(lamp, scenes), { units, groups }))
    .toEqual([expect.objectContaining({ name: 'Eye', roomName: 'Study', roomId: 67, version: '', isReachable: false })]);
});
