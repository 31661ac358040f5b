import { AdvanceSceneConstants } from '../../../cloud/AdvanceSceneConstants';
import { SceneService } from '../../../cloud/services/SceneService';
import { AppGlobals } from '../../../core/AppGlobals';
import { homeKey, writeJson } from '../../../core/ConfigStore';
import { feedback, hideToast } from '../../../core/feedback';
import { writeHome } from '../../../core/homeDocuments';
import type { GatewayScenes, ScheduleEntry } from '../../../core/types/gateway';
import { gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { recordingNavigator } from '../../screen.fixture';
import { keepingGateway } from '../gateway.fixture';
import { timerRows } from '../rows';
import { AutoScene } from './AutoScene';

const NOON = new Date(2026, 5, 1, 12, 0);
const timer: ScheduleEntry = { onoff: true, id: 0, name: 'Noon', dateType: 'once', date: [1000], hour: 12, minute: 0, sceneID: 0 };
const action = { time: 0, type: 'group', target: '0', action: 'onoff', parameter: [1], transitionTime: 0 };

let gateway: ReturnType<typeof keepingGateway>;
let navigator: ReturnType<typeof recordingNavigator>;
let page: AutoScene;

const row = () => timerRows(page.state.document!, page.state.lists)[0];
const toast = () => feedback.get().toast?.text;

beforeEach(() => {
  jest.useFakeTimers({ now: NOON });
  hideToast();
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0 });
  AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = '3.9';
  const kept: GatewayScenes = { advancedScene: [{ id: 0, name: 'Noon', actionLoopCounter: 0, actionRoundEndTime: 5000, actions: [action] }], schedule: [timer], devices: [] };
  gateway = keepingGateway(kept);
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), kept);
  writeHome('homeScene', { scenes: [] });
  writeHome('homeGroup', { groups: [] });
  writeHome('homeDeviceUnitGroups', { deviceUnits: [] });
  writeHome('homeAirSystemDevices', { airSystems: [] });
  navigator = recordingNavigator();
  page = new AutoScene({}, navigator);
  page.mount();
});
afterEach(() => {
  page.unmount();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test.each([['owner', 1], ['user', 0]])('when an %s opens the list, the scenes are synced to the gateway %i times', async (role, times) => {
  Object.assign(AppGlobals, { AUTHORITY: role });
  Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: true });
  jest.spyOn(gatewayScenes, 'read').mockResolvedValue(gateway.document);
  jest.spyOn(SceneService, 'getSceneList').mockResolvedValue({ scenes: [] });
  const opened = new AutoScene({}, navigator);
  opened.mount();
  await jest.advanceTimersByTimeAsync(0);
  opened.unmount();
  Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: false });
  expect(gatewayScenes.change).toHaveBeenCalledTimes(times);
});

test('the list shows the gateway\'s timers while the server doesn\'t answer', async () => {
  Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: true });
  jest.spyOn(gatewayScenes, 'read').mockResolvedValue({ ...gateway.document, schedule: [{ ...timer, name: 'Later' }] });
  jest.spyOn(SceneService, 'getSceneList').mockReturnValue(new Promise(() => {}));
  const opened = new AutoScene({}, navigator);
  opened.mount();
  await jest.advanceTimersByTimeAsync(0);
  opened.unmount();
  Object.assign(RemoteUtil, { GET_ADVANCE_SCHEDULE_BY_GATEWAY: false });
  expect(opened.state.document?.schedule[0].name).toBe('Later');
});

test('a one-time timer that has run is off; switched on again, it runs the next day', async () => {
  expect(row().isOn).toBe(false);
  await page.toggle(row());
  expect([gateway.document.schedule[0], row().isOn]).toEqual([{ ...timer, date: [new Date(2026, 5, 2, 12, 0).getTime() / 1000] }, true]);
});

test('a one-time timer shows as off as soon as it has run', async () => {
  await page.toggle(row());
  jest.advanceTimersByTime(24 * 3_600_000);
  expect(row().isOn).toBe(true);
  const drawn = jest.fn();
  page.watch(drawn);
  jest.advanceTimersByTime(1000);
  expect([row().isOn, drawn.mock.calls.length]).toEqual([false, 1]);
});

test('a timer that another phone has deleted is not made again', async () => {
  gateway.document.schedule = [];
  await page.toggle(row());
  expect([gateway.document.schedule, toast()]).toEqual([[], 'Operation failed']);
});

test.each<[string, () => void, step: () => Promise<void>, opened: string[], told: string | undefined]>([
  ['an owner can add a timer', () => {}, () => page.add(), ['AddTimer'], undefined],
  ['an owner can open a timer', () => {}, () => page.edit(row()), ['EditTimer'], undefined],
  ['a member can\'t add a timer', () => (AppGlobals.AUTHORITY = 'user'), () => page.add(), [], undefined],
  ['a member can\'t switch a timer', () => (AppGlobals.AUTHORITY = 'user'), () => page.toggle(row()), [], undefined],
  ['timers of a gateway with an unknown version can\'t be changed remotely', () => (AdvanceSceneConstants.HOMEKIT_GATEWAY_VERSION = ''), () => page.toggle(row()), [], 'Remote connection does not support configuration'],
])('%s', async (_, arrange, step, opened, told) => {
  arrange();
  await step();
  expect([navigator.visited, gateway.document.schedule, toast()]).toEqual([opened, [timer], told]);
});
