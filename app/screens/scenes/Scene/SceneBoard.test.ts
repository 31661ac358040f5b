import { SceneService } from '../../../cloud/services/SceneService';
import { AppGlobals } from '../../../core/AppGlobals';
import { homeKey, writeJson } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { writeHome } from '../../../core/homeDocuments';
import { Screen } from '../../../core/Screen';
import type { GatewayScenes } from '../../../core/types/gateway';
import { AdvanceSceneUtil, gatewayScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { recordingNavigator } from '../../screen.fixture';
import { SceneBoard } from './SceneBoard';

class Page extends Screen<object> {
  state = {};
}

const settled = () => new Promise(resolve => setTimeout(resolve, 0));

test('scenes that could not be read are looked for again until they are there', async () => {
  jest.useFakeTimers();
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '' });
  const detail = jest.spyOn(AdvanceSceneUtil, 'getMeshAdvanceSceneDetail').mockResolvedValue({ error: 'closed' });
  const page = new Page({}, recordingNavigator());
  const board = new SceneBoard(page);
  page.mount();
  board.listen();
  await jest.advanceTimersByTimeAsync(1000);
  const { isUnread, dynamic } = board.state.get();
  detail.mockResolvedValue({ text: '{"advancedScene":[{"id":10001,"name":"Dawn","actions":[{}]}]}' });
  await jest.advanceTimersByTimeAsync(3000);
  page.unmount();
  jest.useRealTimers();
  expect([isUnread, dynamic, board.state.get().dynamic?.map(({ name }) => name)]).toEqual([true, undefined, ['Dawn']]);
});

test('the scenes of a partner stay while the phone reads its own copy, which has none', async () => {
  Object.assign(AppGlobals, { UUID: 'lakeside', AUTHORITY: 'owner', MESH_DEMO: 0, HOMEKIT_IP: '192.168.1.9' });
  const document: GatewayScenes = { advancedScene: [], schedule: [], devices: [] };
  writeJson(homeKey('lakeside', 'meshAdvanceSceneDetail'), document);
  writeHome('homeScene', { scenes: [] });
  jest.spyOn(SceneService, 'getSceneList').mockResolvedValue({ scenes: [] });
  jest.spyOn(gatewayScenes, 'change').mockResolvedValue({ ...document, castrel: [{ uuid: 'castrel', scenes: [{ id: 2, name: 'Dinner' }] }] });
  const page = new Page({}, recordingNavigator());
  const board = new SceneBoard(page);
  const names = () => board.state.get().partners.map(({ name }) => name);
  page.mount();
  board.listen();
  await settled();
  const before = names();
  events.emit('update_timers', 0);
  await settled();
  page.unmount();
  expect([before, names()]).toEqual([['Dinner'], ['Dinner']]);
});
