import type { Fault } from '../../../sim/installation';
import { startInstallation, type RunningInstallation } from '../../../sim/start';
import { MqttClientUtil, MqttUtil } from '../../cloud/MqttClientUtil';
import { encrypt } from '../../cloud/tokenCipher';
import { removeTimer } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { ConfigStore, homeKey } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { settings } from '../../core/settings';
import type { SceneDocument, ScheduleEntry } from '../../core/types/gateway';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { hear, settled } from '../cloudHome.fixture';
import { AdvanceSceneUtil, gatewayScenes, loadScenes } from './AdvanceSceneUtil';

const CONFIG = '/lan/lakeside/9090/scene/config';
const scene = { id: 10000, name: 'Party', icon: 3, actionLoopCounter: 1, actionRoundEndTime: 1000, advancedScenes: [10001] };
const timer: ScheduleEntry = { onoff: true, id: 0, name: 'Morning', dateType: 'week', date: [1], hour: 7, minute: 0, sceneID: 0 };

let running: RunningInstallation;

beforeAll(async () => {
  RecordingBridge.install();
  running = await startInstallation();
  running.cloud.data.sessions.phone = 'demo@lumeno.example';
  Object.assign(settings, running.settings);
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0, HOMEKIT_IP: '127.0.0.1', SKYFERN_ID: encrypt('phone') });
  const connected = new Promise(resolve => events.on('network_error', resolve));
  MqttClientUtil.mqttStart();
  MqttUtil.startHomeTopic('lakeside');
  await connected;
});
afterAll(async () => {
  MqttClientUtil.mqttClose();
  await running.installation.stop();
});

const gateway = () => running.lan.gateways.get('lakeside')!.services.scenes;
const home = () => running.cloud.home('lakeside')!;
const detail = () => ConfigStore.getValue(homeKey('lakeside', 'meshAdvanceSceneDetail'));
const switchOff = () => gatewayScenes.change(document => ({ ...document, schedule: document.schedule.map(one => ({ ...one, onoff: false })) }));

beforeEach(() => {
  running.installation.faults.length = 0;
  gateway().document = { advancedScene: [scene], schedule: [timer], devices: [] };
  Object.assign(home(), { advanceSceneDetail: 'old', advanceSceneSimple: 'old' });
  ConfigStore.putValue(homeKey('lakeside', 'meshAdvanceSceneDetail'), '0');
});

afterEach(settled);

describe.each([['on the LAN', true], ['through the cloud', false]])('%s', (_transport, isOnLan) => {
  beforeEach(() => {
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = isOnLan;
  });

  test('a change reaches the gateway, and then the copies of server and phone', async () => {
    const heard = hear('update_timers');
    await switchOff();
    await settled();
    const document = { advancedScene: [scene], schedule: [{ ...timer, onoff: false }], devices: [] };
    const names = { advancedScene: [{ sceneId: 10000, name: 'Party', icon: 3, roomId: 0 }] };
    expect(gateway().document).toEqual(document);
    expect([home().advanceSceneDetail, detail(), home().advanceSceneSimple].map(text => JSON.parse(String(text)))).toEqual([document, document, names]);
    expect(heard).toEqual([0]);
  });

  test.each<[string, Omit<Fault, 'route'>, method: string]>([
    ['a rejection', { kind: 'error' }, 'POST'],
    ['a broken gateway', { kind: 'status', value: 500 }, 'POST'],
    ['a gateway that cannot read its own document', { kind: 'status', value: 500 }, 'GET'],
    ['a gateway that doesn\'t answer', { kind: 'silence' }, 'POST'],
  ])('%s changes neither the gateway nor the copies', async (_, fault, method) => {
    running.installation.log.length = 0;
    running.installation.faults.push({ route: `${method} ${CONFIG}`, ...fault });
    expect(await switchOff()).toBeUndefined();
    await settled();
    expect([gateway().document.schedule, home().advanceSceneDetail, detail()]).toEqual([[timer], 'old', '0']);
    expect(running.installation.log.filter(({ what }) => what === `POST ${CONFIG}`)).toHaveLength(Number(method === 'POST'));
  }, 10_000);

  test.each<[string, Partial<SceneDocument> | undefined, Partial<SceneDocument> | undefined]>([
    ['a missing list counts as empty', { advancedScene: [scene] }, { advancedScene: [scene], schedule: [timer], devices: [] }],
    ['a missing document isn\'t replaced', undefined, undefined],
  ])('%s', async (_, before, after) => {
    gateway().document = before as SceneDocument;
    await gatewayScenes.change(document => ({ ...document, schedule: [...document.schedule, timer] }));
    expect(gateway().document).toEqual(after);
  });
});

test.each<[string, SceneDocument['schedule'], () => Promise<unknown>]>([
  ['switched off', [{ ...timer, onoff: false }], switchOff],
  ['deleted', [], () => gatewayScenes.change(() => undefined)],
])('changing a timer that another phone has already %s updates the shown list', async (_, schedule, change) => {
  gateway().document.schedule = schedule;
  const heard = hear('gateway_scenes');
  await change();
  expect(heard).toEqual([expect.objectContaining({ schedule })]);
});

test('after leaving the LAN, scenes are read through the cloud, and then from the copy on the server', async () => {
  Object.assign(AppGlobals, { HOMEKIT_IP: '127.0.0.99' });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  expect((await loadScenes())?.schedule).toEqual([timer]);
  home().advanceSceneDetail = '{"schedule":[]}';
  expect([(await loadScenes())?.schedule, detail()]).toEqual([[], '{"schedule":[]}']);
  Object.assign(AppGlobals, { HOMEKIT_IP: '127.0.0.1' });
});

test('a slow server never brings back what was changed since', async () => {
  running.installation.faults.push({ route: 'POST /api-home', kind: 'slow', value: 300 });
  const shown: unknown[] = [];
  const stop = events.on('update_timers', () => void shown.push(detail()));
  await switchOff();
  await gatewayScenes.change(document => removeTimer(document, 0));
  await settled();
  stop();
  expect(shown).toEqual([JSON.stringify({ advancedScene: [scene], schedule: [], devices: [] })]);
});

test('away from the LAN, a change shows before the server has its copy', async () => {
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  ConfigStore.putValue(homeKey('lakeside', 'meshAdvanceSceneDetail'), JSON.stringify(gateway().document));
  running.installation.faults.push({ route: 'POST /api-home', kind: 'slow', value: 300 });
  await gatewayScenes.change(document => removeTimer(document, 0));
  expect((await loadScenes())?.schedule).toEqual([]);
});

test('a copy that the server has missed is sent later, with the current content of the gateway', async () => {
  running.installation.faults.push({ route: 'POST /api-home', kind: 'error' });
  await switchOff();
  await settled();
  await AdvanceSceneUtil.finishCopy();
  expect(home().advanceSceneDetail).toBe('old');
  running.installation.faults.length = 0;
  gateway().document.schedule = [];
  await AdvanceSceneUtil.finishCopy();
  await settled();
  expect(JSON.parse(String(home().advanceSceneDetail))).toEqual(gateway().document);
  running.installation.log.length = 0;
  await AdvanceSceneUtil.finishCopy();
  expect(running.installation.log).toEqual([]);
});

test('the server\'s copy goes to a gateway without scenes only', async () => {
  home().advanceSceneDetail = JSON.stringify({ advancedScene: [{ ...scene, name: 'Old' }] });
  await AdvanceSceneUtil.syncServerToGateway();
  expect(gateway().document.advancedScene[0].name).toBe('Party');
  gateway().document.advancedScene = [];
  await AdvanceSceneUtil.syncServerToGateway();
  expect(gateway().document.advancedScene[0].name).toBe('Old');
});

test('the phone\'s copies stay while the server cannot be read', async () => {
  Object.assign(home(), { advanceSceneDetail: '{"schedule":[]}', advanceSceneSimple: '[]' });
  await AdvanceSceneUtil.getOldData();
  running.installation.faults.push({ route: '/api-home', kind: 'error' });
  Object.assign(home(), { advanceSceneDetail: 'new' });
  await AdvanceSceneUtil.getOldData();
  expect([detail(), ConfigStore.getValue(homeKey('lakeside', 'meshAdvanceSceneSimple'))]).toEqual(['{"schedule":[]}', '[]']);
});
