import type { AdvancedSceneAction, AdvancedSceneEntry, GatewayScenes, KeyRule, ScheduleEntry } from '../core/types/gateway';
import { matchMusic, matchScenes, newSceneId, putTimer, removeGroups, removeScene, removeStarts, sceneDocument, sceneNames, setKeyRule, takenSceneIds } from './sceneDocument';

const entry = (id: number, fields: Partial<AdvancedSceneEntry> = {}): AdvancedSceneEntry =>
  ({ id, name: `scene ${id}`, actionLoopCounter: 1, actionRoundEndTime: 1000, actions: [action('level', 'lamp', 1)], ...fields });
const action = (name: string, target: string, ...parameter: number[]): AdvancedSceneAction => ({ time: 0, type: 'all', target, action: name, parameter, transitionTime: 0 });
const starting = (id: number, name: string, start: AdvancedSceneAction) => entry(id, { name, actions: [start] });
const document = (advancedScene: AdvancedSceneEntry[], others: Partial<GatewayScenes> = {}): GatewayScenes => ({ advancedScene, schedule: [], devices: [], ...others });
const shown = ({ advancedScene }: GatewayScenes) => advancedScene.map(({ id, name }) => [id, name]);

test.each<[string, GatewayScenes, number[]]>([
  ['the first scene', document([entry(3)]), [10000, 10001]],
  ['in a gap between other ids', document([entry(10003), entry(10000), entry(10001)]), [10002, 10004]],
  ['not below the lowest one', document([entry(10003)]), [10004, 10005]],
  ['not that of a member or stopped scene', document([entry(10000, { advancedScenes: [10001], stop: [10002] }), entry(10003, { advancedScenes: null, stop: null })]), [10004, 10005]],
  ['not one that a timer or key still uses', document([entry(10000)], { schedule: [{ sceneID: 10001 } as ScheduleEntry], devices: [{ sceneID: 10002 } as KeyRule] }), [10003, 10004]],
])('a new scene takes a free id: %s', (_, before, ids) => {
  const taken = takenSceneIds(before);
  expect([newSceneId(taken), newSceneId(taken)]).toEqual(ids);
});

test('each scene of the home has one gateway entry that starts it, under its current name', () => {
  const before = document([
    starting(0, 'Morning timer', action('sceneAuto', '3', 3)),
    starting(10000, 'Old name', action('scene', 'all', 5)),
    starting(10001, 'Gone', action('scene', 'all', 9)),
    entry(10002),
    entry(10003, { actions: [], advancedScenes: [10002, 10004] }),
    entry(10004, { actions: [] }),
    entry(10005, { actions: [] }),
  ]);
  const scenes = [[256, 'All on'], [5, 'New name'], [3, 'Sunrise'], [7, 'Dinner'], [-1, 'Add']].map(([sceneId, name]) => ({ sceneId: Number(sceneId), name: String(name) }));
  expect(shown(matchScenes(before, scenes))).toEqual([
    [0, 'Sunrise'], [10000, 'New name'], [10002, 'scene 10002'], [10003, 'scene 10003'], [10004, 'scene 10004'], [10001, 'Dinner'],
  ]);
  const text = JSON.stringify(before);
  expect(JSON.stringify(matchScenes(before, scenes))).toBe(text);
});

test('a timer of an unknown scene is kept until the complete scene list lacks that scene', () => {
  const home = () => document([starting(0, 'Dinner', action('sceneAuto', '7', 7))], { schedule: [{ id: 0 } as ScheduleEntry] });
  expect(matchScenes(home(), [], 'sceneAuto', false)).toMatchObject({ advancedScene: [{ name: 'Dinner' }], schedule: [{ id: 0 }] });
  expect(matchScenes(home(), [], 'sceneAuto')).toMatchObject({ advancedScene: [], schedule: [] });
  expect(removeStarts(home(), 7)).toMatchObject({ advancedScene: [], schedule: [] });
});

test('null in place of a list is read as an empty list', () => {
  const told = JSON.parse('{"advancedScene":[{"id":10000,"name":"Rhythm","actions":[{"action":"dynamicFast","parameter":null}]}],"schedule":[{"id":1,"date":null}]}') as unknown;
  const home = matchScenes(sceneDocument.read(told)!, []);
  expect([sceneNames(home).map(({ name }) => name), home.schedule[0].date, home.devices]).toEqual([['Rhythm'], [], []]);
});

test('partner scenes follow the list of the gateway, and stay unchanged without one', () => {
  const partner = () => [starting(10000, 'Reading', action('castrelScene', 'old', 1))];
  const castrel = [{ uuid: 'new', scenes: [{ id: 1, name: 'Reading' }] }];
  expect(shown(matchScenes(document(partner()), []))).toEqual([[10000, 'Reading']]);
  expect(shown(matchScenes(document(partner(), { castrel }), []))).toEqual([[10001, 'Reading']]);
  expect(shown(matchScenes(document(partner(), { castrel: [] }), []))).toEqual([]);
});

test('music can be played, paused and chosen', () => {
  const before = document([starting(10000, 'Old', action('harluneMusicPlay', 'hall', 0)), starting(10001, 'Gone', action('harluneMusicSelectList', 'hall', 8))]);
  const hall = { uuid: 'hall', name: 'Hall', ip: '', playList: [{ id: 0, name: 'Jazz' }] };
  expect(shown(matchMusic(before, [hall]))).toEqual([[10000, 'Hall(Pause)'], [10001, 'Hall(Play)'], [10002, 'Jazz']]);
});

test('a key runs the scene that was assigned last; a deleted scene leaves neither keys nor timers', () => {
  const home = document([entry(10000), entry(10001)]);
  for (const [id, does] of [[0, 10000], [1, 10001]]) putTimer(home, { id } as ScheduleEntry, does);
  setKeyRule(home, 'A1:B2:C3:D4:E5:F6', 0, 10000);
  setKeyRule(home, 'A1:B2:C3:D4:E5:F6', 1, 10000, 'next');
  setKeyRule(home, 'A1:B2:C3:D4:E5:F6', 0, 10001);
  expect(home.devices).toEqual([{ mac: 'A1B2C3D4E5F6', key: 1, func: 'next', sceneID: 10000 }, { mac: 'A1B2C3D4E5F6', key: 0, func: 'toggle', sceneID: 10001 }]);
  setKeyRule(home, 'A1:B2:C3:D4:E5:F6', 0, 5);
  expect(removeScene(home, 10000)).toMatchObject({ advancedScene: [{ id: 10001 }, { id: 1 }], schedule: [{ id: 1 }], devices: [] });
});

test('scene lists only contain dynamic and fusion scenes', () => {
  const home = document([
    entry(3), starting(10000, '', action('scene', 'all', 5)), starting(10001, '', action('castrelScene', 'a', 5)), starting(10002, '', action('harluneMusicPlay', 'a', 1)),
    entry(10003, { actions: [] }), entry(10004, { icon: 2 }), entry(10005, { actions: [], advancedScenes: [10004], roomId: 4 }),
  ]);
  expect(sceneNames(home)).toEqual([{ sceneId: 10004, name: 'scene 10004', icon: 2, roomId: 0 }, { sceneId: 10005, name: 'scene 10005', icon: undefined, roomId: 4 }]);
});

test('actions for a deleted group are removed from scenes, and the other actions stay', () => {
  const switches = (type: string, target: string) => ({ ...action('onoff', target, 1), type });
  const rest = [switches('group', '161'), switches('single', '160')];
  const home = document([entry(3, { actions: [switches('group', '160'), ...rest] }), entry(4, { actions: null })]);
  expect(removeGroups(home, [160])?.advancedScene[0].actions).toEqual(rest);
  expect(removeGroups(home, [160])).toBeUndefined();
});

test('a dynamic scene of a deleted room belongs to the whole home, and not to the next room with that id', () => {
  const home = document([entry(10000, { roomId: 7 }), entry(10001, { roomId: 8 }), entry(10002)]);
  expect(removeGroups(home, [7, 39, 71])?.advancedScene.map(({ roomId, actions }) => [roomId, actions!.length])).toEqual([[0, 1], [8, 1], [undefined, 1]]);
  expect(removeGroups(home, [7, 39, 71])).toBeUndefined();
});
