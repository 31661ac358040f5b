import { newSensor } from '../../../sim/cloud/rest/devices';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonRecord, DeviceSensor, SceneItem, SceneRecord } from '../../core/types/cloud';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { awaitedScene, buttonCopies, sceneCopies, sensorCopy, type SceneCloneRecord } from './copies';
import type { ChosenRow } from './sourceRows';

const cid = 32771;
const PANEL = 82;
const SLAT_CURTAIN = 121;

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

const light = (controlId: string, target: string, more: Partial<ChosenRow> = {}): ChosenRow => ({
  controlId, unitIndex: 0, name: controlId, apperanceType: 'light', pid: 8, cid, isHsl: false, isCtl: false, isLevel: true,
  cloneControlId: target, cloneIndex: 0, cloneName: target, cloneRoomId: 3, clonePid: 8, cloneCid: cid, ...more,
});
const item = (bdAddr: string, level: number, unit = 0) => ({ destType: 'unit', bdAddr, unit, level, appearanceType: 'light' }) as SceneItem;
const scene = (sceneId: number, items: SceneItem[]) => ({ sceneId, name: 'Reading', icon: 2, quick: true, groupId: 5, items }) as SceneRecord;

const lights = [light('A', 'X'), light('B', 'Y', { cloneIndex: 1 })];

test('a copied scene contains the chosen lights, without other lights and groups', () => {
  const group = { destType: 'group', groupId: 0, level: 9 } as SceneItem;
  const copies = sceneCopies([scene(1, [group, item('A', 30), item('C', 50)]), scene(2, [item('C', 1), group]), scene(3, [item('B', 70), item('A', 80)])], lights, 3);
  expect(copies.map(({ sceneId, head, rows }) => [sceneId, head.groupId, ...rows.map(row => `${row.controlId} ${row.index} ${row.level}`)]))
    .toEqual([[1, 3, 'X 0 30'], [3, 3, 'X 0 80', 'Y 1 70']]);
  expect(sceneCopies([scene(1, [item('A', 30), item('B', 70)])], [light('A', 'X'), light('B', 'X')], 3)[0].rows).toMatchObject([{ controlId: 'X', level: 70 }]);
  const blind = light('A', 'X', { apperanceType: 'curtain', clonePid: SLAT_CURTAIN });
  expect(sceneCopies([scene(1, [item('A', 30, 1), item('A', 60)])], [blind], 3)[0].rows).toMatchObject([{ level: 60, angle: 30 }]);
});

const known: SceneCloneRecord = { sceneId: 1, head: { name: '', icon: 0, quick: false, groupId: 3 }, rows: [], cloneSceneId: 12 };
const copied = { lights, scenes: [known, { ...known, sceneId: 2, cloneSceneId: undefined }] };
const { BTN_FUNC_CUSTOM: CUSTOM, BTN_FUNC_SCENE: SCENE, BTN_FUNC_LEVEL: LEVEL } = AppGlobals;

test.each<[string, func: number, dests: Partial<ButtonCmdDest>[], expected: object | undefined]>([
  ['a copied scene', SCENE, [{ destType: 'scene', sceneId: 1, notAuto: true }], { para: 12, targets: [], sceneAuto: false }],
  ['a scene that is still missing', SCENE, [{ destType: 'scene', sceneId: 2 }], undefined],
  ['a scene of another room', SCENE, [{ destType: 'scene', sceneId: 9 }], undefined],
  ['lamps', LEVEL, [{ destType: 'unit', bdAddr: 'B', unit: 0, percent: 10 }, { destType: 'unit', bdAddr: 'C', percent: 10 }, { destType: 'group', groupId: 3, percent: 20 }],
    { para: 20, targets: [expect.objectContaining({ controlId: 'Y', index: 1, isGroup: false, apperanceType: 'light', pid: 8, cid })], sceneAuto: true }],
  ['a group', LEVEL, [{ destType: 'group', groupId: 3, percent: 20 }], undefined],
  ['lamps, each with its own values', CUSTOM, [{ destType: 'unit', bdAddr: 'A', unit: 0, percent: 0, isLevel: true, level: 40 }],
    { targets: [expect.objectContaining({ controlId: 'X', isLevel: true, level: 40 })] }],
  ['scenes one after another', CUSTOM, [9, 1, 1].map(sceneId => ({ destType: 'scene', sceneId })), { targets: [12, 12].map(sceneId => expect.objectContaining({ sceneId })) }],
])('a key is only copied if its targets are: %s', (_, func, dests, expected) => {
  const button = { index: 2, cmds: [{ function: func, dests: [] }, { function: func, dests }] } as unknown as DeviceButtonRecord;
  expect(buttonCopies([button], copied, { clonePid: PANEL, cloneCid: cid })).toEqual(expected ? [expect.objectContaining({ button: 2, func, ...expected })] : []);
});

test('keys and sensors list a target only once if two of their lights are copied to it', () => {
  const both = { lights: [light('A', 'X'), light('B', 'X')], scenes: [] };
  const dests = ['A', 'B'].map(bdAddr => ({ destType: 'unit', bdAddr, unit: 0, percent: 0 }));
  const button = { index: 0, cmds: [{ function: LEVEL, dests }] } as unknown as DeviceButtonRecord;
  expect(buttonCopies([button], both, { clonePid: PANEL, cloneCid: cid })[0].targets).toHaveLength(1);
  expect(sensorCopy(['A', 'B'].map(destBdAddr => action({ destBdAddr, destUnit: 0, level: 40 })), both)!.work.targets).toHaveLength(1);
});

test('only a scene that is still to be copied is waited for', () => {
  expect([1, 2, 9, undefined].map(id => awaitedScene(copied, [id])?.sceneId)).toEqual([undefined, 2, undefined, undefined]);
});

const action = (target: Partial<DeviceSensor>) => ({ ...newSensor, step1Time: 60, offDuration: 5, luxLimit: 80, timeType: 1, startHour: 22, endHour: 6, ...target }) as DeviceSensor;
const limit = { timeType: 1, luxLimit: 80, startHour: 22, startMinute: 0, endHour: 6, endMinute: 0 };

test.each<[string, Partial<DeviceSensor>[], mode: number | undefined, targets: object[]]>([
  ['a copied scene', [{ destType: 'scene', destScene: 1 }], 1, [{ apperanceType: 'scene', controlId: 12 }]],
  ['lamps on absence', [{ destBdAddr: 'A', destUnit: 0, sensorMode: 'nobody', level: 40 }, { destBdAddr: 'C', destUnit: 0, sensorMode: 'nobody' }], 2, [{ controlId: 'X', index: 0, level: 40 }]],
  ['a group', [{ destType: 'group', destGroup: 3 }], undefined, []],
  ['a scene of another room', [{ destType: 'scene', destScene: 9 }], undefined, []],
])('a sensor is only copied if its targets are: %s', (_, actions, mode, targets) => {
  const copy = sensorCopy(actions.map(action), copied);
  if (!mode) expect(copy).toBeUndefined();
  else expect(copy).toMatchObject({ mode, work: { targets, offTime: 60, interval: 5, limit } });
});
