import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import type { Navigator } from '../../../core/Screen';
import { storeHome } from '../../../core/store.fixture';
import type { AdvancedSceneAction } from '../../../core/types/gateway';
import { keepingGateway } from '../../automations/gateway.fixture';
import { timerTarget } from '../../automations/targets';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { recordingNavigator } from '../../screen.fixture';
import { AddTimer } from '../AddTimer/AddTimer';
import { EditTimer } from './EditTimer';

const NOON = new Date(2026, 5, 1, 12, 0);
const lampOn: AdvancedSceneAction = { time: 0, type: 'single', target: 'A1B2C3D4E5F60004', action: 'level', parameter: [32750], transitionTime: 0 };
const targets = [timerTarget(lampOn, { scenes: [], units: [], groups: [], airSystems: [] })];
const scene = (sceneId: number) => ({ scene: { sceneId, sceneName: 'Party' } });
const entry = (id: number, name: string, actions = [lampOn]) => ({ id, name, actionLoopCounter: 0, actionRoundEndTime: 5000, actions });
const other = { onoff: false, id: 0, name: 'Other', dateType: 'week' as const, date: [1], hour: 1, minute: 1, sceneID: 0 };
const start = (sceneId: number): AdvancedSceneAction => ({ time: 0, type: 'all', target: String(sceneId), action: 'sceneAuto', parameter: [sceneId], transitionTime: 0 });

let gateway: ReturnType<typeof keepingGateway>;
let navigator: ReturnType<typeof recordingNavigator>;
const toast = () => feedback.get().toast?.text;
const noon = { hour: 12, minute: 0 };

beforeEach(() => {
  jest.useFakeTimers({ now: NOON });
  hideToast();
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0 });
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.9';
  gateway = keepingGateway({ advancedScene: [entry(0, 'Other')], schedule: [other], devices: [] });
  navigator = recordingNavigator();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

function open(params: EditTimer['params'], to: Navigator = navigator): EditTimer {
  const page = new EditTimer(params, to);
  page.isFocused = true;
  return page;
}
const known = (id = 0) => open({ timerId: id, name: 'Mine', ...noon, days: [3], targets });

test.each<[string, number[] | undefined, minute: number, object, object, AdvancedSceneAction]>([
  ['on some days', [1, 3], 30, { targets }, { dateType: 'week', date: [1, 3], sceneID: 1 }, lampOn],
  ['once, at the current minute, so tomorrow', [], 0, { targets }, { dateType: 'once', date: [new Date(2026, 5, 2, 12, 0).getTime() / 1000], sceneID: 1 }, lampOn],
  ['once, in a minute', [], 1, { targets }, { dateType: 'once', date: [new Date(2026, 5, 1, 12, 1).getTime() / 1000], sceneID: 1 }, lampOn],
  ['a scene of the devices', [0, 6], 0, scene(5), { dateType: 'week', date: [0, 6], sceneID: 1 }, start(5)],
  ['a scene of the gateway', [0, 6], 0, scene(10002), { dateType: 'week', date: [0, 6], sceneID: 10002 }, start(10002)],
])('a new timer is added beside the others: %s', async (_, days, minute, work, when, action) => {
  const page = open({ days, hour: 12, minute });
  page.setState({ name: 'New', ...work });
  await page.save();
  expect(gateway.document).toEqual({
    advancedScene: [entry(0, 'Other'), entry(1, 'New', [action])],
    schedule: [other, { onoff: true, id: 1, name: 'New', hour: 12, minute, ...when }], devices: [],
  });
  expect([navigator.visited, toast()]).toEqual([['back 2'], 'Successful operation']);
});

test('saving a timer replaces it, and deleting it removes its actions too', async () => {
  gateway.document.schedule.push({ ...other, id: 4 });
  const page = known();
  page.setState({ name: 'Ours', days: [3, 4] });
  await page.save();
  expect([gateway.document.schedule, gateway.document.advancedScene]).toEqual([[expect.objectContaining({ name: 'Ours', onoff: true, date: [3, 4] }), { ...other, id: 4 }], [entry(0, 'Ours')]]);
  await known().remove();
  expect([gateway.document, navigator.visited]).toEqual([{ advancedScene: [], schedule: [{ ...other, id: 4 }], devices: [] }, ['back 1', 'back 1']]);
});

test('changing the time of a timer keeps the name and actions that another phone has changed meanwhile', async () => {
  const page = known();
  gateway.document.advancedScene = [entry(0, 'Theirs', [start(5)])];
  gateway.document.schedule = [{ ...other, name: 'Theirs', date: [6] }];
  page.setState({ hour: 13 });
  await page.save();
  expect(gateway.document).toMatchObject({ schedule: [{ name: 'Theirs', date: [3], hour: 13, minute: 0 }], advancedScene: [entry(0, 'Theirs', [start(5)])] });

  const again = known();
  again.rename('Ours');
  await again.save();
  expect(gateway.document.schedule).toMatchObject([{ name: 'Ours', date: [3], hour: 13 }]);
});

test('a lamp that another phone deletes leaves the open timer', () => {
  const page = known();
  page.mount();
  events.emit('delete_device', 'A1:B2:C3:D4:E5:F7');
  expect(page.state.targets).toBe(targets);
  events.emit('delete_device', String(targets[0].controlId));
  expect(page.state.targets).toEqual([]);
  page.unmount();
});

test('renaming a timer without days leaves it without any', async () => {
  gateway.document.schedule = [{ ...other, date: [] }];
  const page = open({ timerId: 0, name: 'Other', hour: 1, minute: 1, targets });
  page.rename('Never');
  await page.save();
  expect(gateway.document.schedule).toMatchObject([{ name: 'Never', dateType: 'week', date: [] }]);
});

test('a quick second tap on another timer of the list does not change that one', async () => {
  gateway.document.schedule.push({ ...other, id: 4 });
  const page = known();
  page.reopen({ timerId: 4, name: 'Other', ...noon, targets });
  await page.save();
  await page.remove();
  expect(gateway.document.schedule).toEqual([{ ...other, id: 4 }]);
});

test.each<[string, () => EditTimer, toast: string | undefined]>([
  ['it has no name', () => open({ days: [], ...noon }), 'Please enter a name'],
  ['its name is blank', () => open({ timerId: 0, name: '  ', ...noon, targets }), 'Please enter a name'],
  ['it does nothing', () => open({ timerId: 0, name: 'Mine', ...noon, targets: [] }), 'Please choose'],
  ['another phone has deleted its scene', () => {
    storeHome('lakeside', { homeScene: { scenes: [] } });
    return open({ timerId: 0, name: 'Mine', ...noon, targets: [], ...scene(5) });
  }, 'Please choose'],
  ['another phone has deleted it', () => known(7), 'Operation failed'],
  ['the gateway cannot be read', () => {
    gateway.isUnreadable = true;
    return known();
  }, 'Operation failed'],
  ['a member may only look', () => {
    AppGlobals.AUTHORITY = 'user';
    return known();
  }, undefined],
])('nothing is written and the page stays: %s', async (_, make, told) => {
  const before = JSON.stringify(gateway.document);
  await make().save();
  expect([JSON.stringify(gateway.document), navigator.visited, toast()]).toEqual([before, [], told]);
});

test('the page of a timer closes when another phone deletes it, and only once when it is deleted here', async () => {
  let page = known();
  page.mount();
  events.emit('gateway_scenes', gateway.document);
  expect(navigator.visited).toEqual([]);
  events.emit('gateway_scenes', { ...gateway.document, schedule: [] });
  expect([navigator.visited, toast()]).toEqual([['back 1'], 'Somebody else has deleted it']);
  page.unmount();
  page = known();
  page.mount();
  await page.remove();
  expect(navigator.visited).toEqual(['back 1', 'back 1']);
  page.unmount();
});

test('switching homes does not report the open timer as deleted', async () => {
  const page = known();
  page.mount();
  storeHome('hillcrest', { meshAdvanceSceneDetail: { advancedScene: [], schedule: [], devices: [] } });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  jest.spyOn(gatewayScenes, 'read').mockResolvedValue(undefined);
  events.emit('mesh_advance_scene_detail', '1');
  AppGlobals.UUID = 'hillcrest';
  await jest.advanceTimersByTimeAsync(100);
  expect(toast()).toBeUndefined();
  page.unmount();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
});

test('a member without rights can\'t change anything on the page of a timer', () => {
  AppGlobals.AUTHORITY = 'user';
  const page = known();
  const before = page.state;
  page.rename('Ours');
  for (const touch of ['openTime', 'openTargets', 'openScenes'] as const) page[touch]();
  expect([page.state, navigator.visited]).toEqual([before, []]);
});

test('a new timer is added only once, even if the gateway\'s answer was lost', async () => {
  const page = open({ days: [1], ...noon });
  page.setState({ name: 'New', targets });
  gateway.isAnswering = false;
  await page.save();
  expect([navigator.visited, toast()]).toEqual([[], 'Operation failed']);
  gateway.isAnswering = true;
  await page.save();
  expect(gateway.document.schedule.map(({ id, name }) => [id, name])).toEqual([[0, 'Other'], [1, 'New']]);
});

test('changes made while a slow gateway adds a new timer are saved to that timer', async () => {
  const page = open({ days: [1], ...noon });
  page.setState({ name: 'New', targets });
  const saving = page.save();
  page.blur();
  await saving;
  page.focus();
  page.setState({ name: 'Newer' });
  await page.save();
  expect([gateway.document.schedule.map(({ name }) => name), navigator.visited]).toEqual([['Other', 'Newer'], ['back 2']]);
});

test('a timer has targets or a scene, and leaving the scenes as they were changes nothing', () => {
  let pick!: (sceneId: number, name?: string) => void;
  let take!: (chosen: typeof targets) => void;
  const opening = { ...navigator, navigate: (route: string, { callback }: { callback: never }) => (route === 'TimerChangeScene' ? (pick = callback) : (take = callback)) };
  const page = open({ timerId: 0, name: 'Mine', ...noon, targets }, opening as unknown as Navigator);
  page.openScenes();
  pick(-1);
  expect(page.state.targets).toBe(targets);
  pick(10002, 'Party');
  expect(page.state).toMatchObject({ targets: [], ...scene(10002) });
  page.openTargets();
  take([]);
  expect(page.state).toMatchObject(scene(10002));
  take(targets);
  expect(page.state).toMatchObject({ targets, scene: undefined });
});

test('a new timer needs its days and asks before it is discarded, and an existing one returns its new time', () => {
  const first = new AddTimer({}, navigator);
  first.next();
  expect([first.state, toast(), first.onBack(), first.state.isLeaving]).toEqual([expect.objectContaining(noon), 'Please configure repeated execution mode', true, true]);
  first.setState({ days: [] });
  first.next();
  const callback = jest.fn();
  const second = new AddTimer({ days: [1], hour: 7, minute: 5, callback }, navigator);
  second.setState({ hour: 8 });
  expect([second.onBack(), callback.mock.calls]).toEqual([false, []]);
  second.next();
  expect([callback.mock.calls, navigator.visited]).toEqual([[[{ days: [1], hour: 8, minute: 5 }]], ['EditTimer', 'back 1']]);
});
