import { SceneService } from '../../../cloud/services/SceneService';
import { AppGlobals } from '../../../core/AppGlobals';
import { homeKey, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { feedback, hideToast } from '../../../core/feedback';
import { HomeChange } from '../../../core/HomeChange';
import { writeHome } from '../../../core/homeDocuments';
import { Screen } from '../../../core/Screen';
import type { GatewayScenes } from '../../../core/types/gateway';
import { AdvanceSceneUtil, gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import * as matching from '../../../home/scenes/matchGatewayScenes';
import { bridge } from '../../../mesh/control/fakeMesh';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { recordingNavigator } from '../../screen.fixture';
import { SceneBoard } from './SceneBoard';

class Page extends Screen<object> {
  state = {};
}

const settled = () => new Promise(resolve => setTimeout(resolve, 0));

function show(roomId?: number) {
  const page = new Page({}, recordingNavigator());
  const board = new SceneBoard(page, roomId);
  page.mount();
  board.listen();
  return { page, board };
}

async function open(roomId?: number) {
  const shown = show(roomId);
  await settled();
  return shown;
}

test('scenes that could not be read are looked for again until they are there, if there is a gateway', async () => {
  jest.useFakeTimers();
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '', HOMEKIT_BTADDR: '' });
  const detail = jest.spyOn(AdvanceSceneUtil, 'getMeshAdvanceSceneDetail').mockResolvedValue({ error: 'closed' });
  const { page, board } = show();
  await jest.advanceTimersByTimeAsync(10_000);
  const asked = detail.mock.calls.length;
  AppGlobals.HOMEKIT_BTADDR = 'C8:2B:03:E9:00:01';
  events.emit('gate_way_ip', 1);
  await jest.advanceTimersByTimeAsync(1000);
  const { hasLoadFailed, dynamic } = board.state.get();
  detail.mockResolvedValue({ text: '{"advancedScene":[{"id":10001,"name":"Dawn","actions":[{}]}]}' });
  await jest.advanceTimersByTimeAsync(3000);
  page.unmount();
  jest.useRealTimers();
  expect([asked, hasLoadFailed, dynamic, board.state.get().dynamic?.map(({ name }) => name)]).toEqual([1, true, undefined, ['Dawn']]);
});

test('scenes that the server refused come once it answers, on the home tab too', async () => {
  jest.useFakeTimers();
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '', HOMEKIT_BTADDR: '' });
  const list = jest.spyOn(SceneService, 'getSceneList').mockResolvedValueOnce({ error: 'try later' }).mockResolvedValueOnce({ scenes: [{ sceneId: 4, name: 'Dusk' }] } as never);
  const told = jest.fn();
  const stop = events.on('create', told);
  const { page, board } = show();
  await jest.advanceTimersByTimeAsync(4000);
  page.unmount();
  stop();
  list.mockRestore();
  jest.useRealTimers();
  expect([board.state.get().plain?.map(({ name }) => name), told.mock.calls]).toEqual([['Dusk'], [[HomeChange.SCENES]]]);
});

test('an unfinished scene without a name is listed as "New scene"', async () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0 });
  writeHome('homeScene', { scenes: [{ sceneId: 4, name: '' }, { sceneId: 5, name: 'Evening' }] } as never);
  const { page, board } = await open();
  page.unmount();
  expect(board.state.get().plain?.map(({ name }) => name).sort()).toEqual(['Evening', 'New scene']);
});

test.each([['a scene that somebody else deletes closes', 4, undefined, 'Dusk'], ['a scene that somebody else renames shows the new name', 5, 'menu', 'Supper']])('the menu of %s', async (_, sceneId, question, name) => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '' });
  const scenes = [{ sceneId: 4, name: 'Dusk' }, { sceneId: 5, name: 'Evening' }];
  writeHome('homeScene', { scenes } as never);
  const { page, board } = await open();
  await board.openMenu(board.state.get().plain!.find(scene => scene.sceneId === sceneId)!);
  writeHome('homeScene', { scenes: [{ sceneId: 5, name: 'Supper' }] } as never);
  events.emit('home_scene', {});
  await settled();
  page.unmount();
  expect([board.state.get().question, board.chosen?.name]).toEqual([question, name]);
});

test.each([['the page of all scenes', undefined, ['Dawn', 'Rain', 'Party']], ['the whole home', 0, ['Rain']], ['a room', 2, ['Party']]])('a gateway scene without a room is listed only on the page of all scenes: %s', async (_, roomId, names) => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'user', MESH_DEMO: 0, HOMEKIT_IP: '' });
  const advancedScene = [['Dawn'], ['Rain', 0], ['Party', 2]].map(([name, placed], i) => ({ id: 10_000 + i, name, roomId: placed, actions: [{}] }));
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), { advancedScene } as never);
  const { page, board } = await open(roomId);
  page.unmount();
  expect(board.state.get().dynamic?.map(({ name }) => name)).toEqual(names);
});

test.each(['owner', 'user'])('the scenes of a partner stay while the phone reads its own copy, which has none: %s', async AUTHORITY => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY, MESH_DEMO: 0, HOMEKIT_IP: '192.168.1.9' });
  const document: GatewayScenes = { advancedScene: [], schedule: [], devices: [] };
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), document);
  writeHome('homeScene', { scenes: [] });
  jest.spyOn(SceneService, 'getSceneList').mockResolvedValue({ scenes: [] });
  const told = { ...document, castrel: [{ uuid: 'castrel', scenes: [{ id: 2, name: 'Dinner' }] }] };
  jest.spyOn(gatewayScenes, 'read').mockResolvedValue(told);
  const silentMusic = jest.spyOn(matching, 'readMusic').mockReturnValue(new Promise(() => {}));
  const { page, board } = await open();
  const names = () => board.state.get().partners.map(({ name }) => name);
  const before = names();
  events.emit('update_timers', 0);
  await settled();
  page.unmount();
  silentMusic.mockRestore();
  expect([before, names()]).toEqual([['Dinner'], ['Dinner']]);
});

test.each(['owner', 'user'])('everybody in the home can play what its music systems offer, also without the internet: %s', async AUTHORITY => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY, MESH_DEMO: 0, HOMEKIT_IP: '192.168.1.9' });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  const status = [{ uuid: 'music-1', name: 'Lounge', ip: '' }];
  const document: GatewayScenes = { advancedScene: [], schedule: [], devices: [] };
  jest.spyOn(gatewayScenes, 'change').mockResolvedValue(document);
  jest.spyOn(gatewayScenes, 'read').mockResolvedValue(document);
  jest.spyOn(SceneService, 'getSceneList').mockReturnValue(new Promise(() => {}));
  jest.spyOn(global, 'fetch').mockImplementation(async () => new Response(JSON.stringify({ status })));
  const { page, board } = await open();
  page.unmount();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  expect(board.state.get().music.map(({ name }) => name)).toEqual(['Lounge']);
});

test('users who may edit see the scenes of a partner even if the home\'s own can\'t be read', async () => {
  Object.assign(AppGlobals, { UUID: 'hillcrest', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '192.168.1.9' });
  const document: GatewayScenes = { advancedScene: [], schedule: [], devices: [] };
  writeJson(homeKey('hillcrest', 'meshAdvanceSceneDetail'), document);
  jest.spyOn(SceneService, 'getSceneList').mockResolvedValue({ error: 'closed' });
  jest.spyOn(gatewayScenes, 'change').mockImplementation(async edit => edit({ ...document, castrel: [{ uuid: 'castrel', scenes: [{ id: 2, name: 'Dinner' }] }] }));
  const { page, board } = await open();
  page.unmount();
  expect(board.state.get().partners.map(({ name }) => name)).toEqual(['Dinner']);
});

test('the running scenes come from the gateway\'s report, even if its bytes are signed', async () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'user', MESH_DEMO: 0, HOMEKIT_IP: '' });
  const { page, board } = await open();
  const running = [[16, 39, 0, 0, -12, 39, 0, 0], []].map(data => {
    bridge.report('onAdvancedSceneStatus', { srcType: 2, addr: [], data });
    return [...board.state.get().running];
  });
  page.unmount();
  expect(running).toEqual([[10_000, 10_228], []]);
});

test.each([['no answer', false, [10_001], 'Operation failed'], ['confirmed', true, [10_001, 10_000], undefined]])('a scene started over the mesh stays marked as running only if its gateway confirms it: %s', async (_, answers, running, told) => {
  Object.assign(AppGlobals, { UUID: 'lakeside', HOMEKIT_BTADDR: 'C8:2B:03:E9:00:01', JOIN_MESH: 1, MESH_DEMO: 0 });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  hideToast();
  jest.useFakeTimers();
  const page = new Page({}, recordingNavigator());
  const board = new SceneBoard(page);
  page.mount();
  board.state.set({ ...board.state.get(), running: new Set([10_001]) });
  if (answers) bridge.answer('advancedSceneGet', () => bridge.report('onAdvancedSceneStatus', { srcType: 2, addr: [], data: [16, 39, 0, 0] }));
  board.start({ sceneId: 10_000, name: 'Dawn', roomId: 0 });
  const atOnce = [...board.state.get().running];
  await jest.advanceTimersByTimeAsync(5000);
  page.unmount();
  jest.useRealTimers();
  expect([atOnce, [...board.state.get().running], feedback.get().toast?.text]).toEqual([[10_001, 10_000], running, told]);
});

test.each([[true, [10_000], 'Successful operation'], [false, [], 'Operation failed']])('a second tap stops a scene on the LAN only if the gateway has accepted its start: %s', async (success, running, told) => {
  Object.assign(AppGlobals, { UUID: 'lakeside', HOMEKIT_IP: '192.168.1.9', JOIN_MESH: 1, MESH_DEMO: 0 });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  const sent: unknown[] = [];
  jest.spyOn(global, 'fetch').mockImplementation(async (_, request) => {
    if (request?.method === 'POST') sent.push(JSON.parse(String(request.body)).control);
    // Requests for the running scenes stay unanswered.
    return request?.method === 'POST' ? new Response(JSON.stringify({ success })) : new Promise(() => {});
  });
  const page = new Page({}, recordingNavigator());
  const board = new SceneBoard(page);
  page.mount();
  board.start({ sceneId: 10_000, name: 'Dawn', roomId: 0 });
  await settled();
  expect([[...board.state.get().running], feedback.get().toast?.text]).toEqual([running, told]);
  board.start({ sceneId: 10_000, name: 'Dawn', roomId: 0 });
  page.unmount();
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  expect(sent).toEqual(['start', success ? 'stop' : 'start']);
});
