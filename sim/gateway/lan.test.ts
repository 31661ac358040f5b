import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { LumenoSwitchBtnConfig } from '../../app/commands/LumenoSwitchBtnConfig';
import { AppGlobals } from '../../app/core/AppGlobals';
import { settings } from '../../app/core/settings';
import { HttpUtil, type Outcome } from '../../app/home/HttpUtil';
import { discovery, type LanService } from '../../app/platform/discovery';
import { ping } from '../../app/platform/ping';
import { newHome } from '../cloud/rest/data';
import { demoLogin } from '../cloud/rest/seed';
import { startInstallation, type RunningInstallation } from '../start';

/** Tests the simulated gateway through the app's own requests. */

let running: RunningInstallation;

beforeAll(async () => {
  running = await startInstallation();
  Object.assign(settings, running.settings);
  Object.assign(AppGlobals, { UUID: 'lakeside', MESH_DEMO: 0, HOMEKIT_IP: '127.0.0.1' });
});
afterAll(() => running.installation.stop());

const gateway = (port: string, path: string) => `http://127.0.0.1:${port}${path}`;

/** A Mac has only one loopback address, which the first home's gateway gets. */
const testOfSeveral = process.platform === 'darwin' ? test.skip : test;

async function replyOf(request: Promise<Outcome<object>>): Promise<object | undefined> {
  const outcome = await request;
  return outcome.reply;
}

testOfSeveral('the gateway of each home is found on the LAN', async () => {
  const found: LanService[] = [];
  const stop = discovery.search(service => void found.push(service));
  while (found.length < 3) await new Promise(resolve => setTimeout(resolve, 5));
  stop();
  const hosts = found.map(({ hostName }) => hostName);
  expect([found.map(({ name }) => name), hosts[0], new Set(hosts).size]).toEqual([['lakeside', 'hillcrest', 'showroom'], '127.0.0.1', 3]);
  expect(await Promise.all([ping('127.0.0.1', 1000), ping('127.0.0.99', 1000), ping('', 1000)])).toEqual([true, false, false]);
  expect(await replyOf(HttpUtil.gateWayGet(`http://${hosts[1]}:8070/uart/v2/HomeUid`))).toEqual({ homeUid: 'hillcrest' });
});

testOfSeveral('a home that is created later has its own gateway, which skips an address with an occupied port', async () => {
  const { cloud, lan, world } = running;
  const nextHost = (host: string) => `127.0.0.${Number(host.split('.')[3]) + 1}`;
  const taken = nextHost(lan.gateways.get('showroom')!.host);
  const other = createServer().listen(Number(lan.ports['8096']), taken);
  await once(other, 'listening');
  const network = { meshId: '2001', password: '1234', name: 'Seaside' };
  cloud.data.homes.push({ ...newHome('seaside', 'Seaside', []), meshes: [{ uid: 'seaside-1', homeUid: 'seaside', meshId: '2001', pwd: '1234', name: 'Seaside' }] });
  world.mesh(network)!.admit(world.unpack({ btAddr: 'C8:2B:00:00:01:21', name: '', model: 'gateway', room: 0, groups: [] }));
  while (!lan.gateways.get('seaside')?.isAnnounced) await new Promise(resolve => setTimeout(resolve, 5));
  other.close();
  expect([lan.gateways.get('seaside')!.host, world.meshes.get('2001')!.lanHost]).toEqual([nextHost(taken), nextHost(taken)]);
});

test('a gateway keeps what it was given while the installation is not running', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'lumeno-'));
  const timer = { id: 0, name: 'Night', onoff: true, dateType: 'week', date: [1], hour: 22, minute: 30, sceneID: 0 };
  const config = JSON.stringify({ advancedScene: [], schedule: [timer], devices: [] });
  const first = await startInstallation({ folder });
  await fetch(`http://127.0.0.1:${first.lan.ports['9090']}/scene/config`, { method: 'POST', body: JSON.stringify({ config }) });
  await first.installation.stop();

  const second = await startInstallation({ folder });
  const { schedule } = second.lan.gateways.get('lakeside')!.services.scenes.document;
  await second.installation.stop();
  rmSync(folder, { recursive: true });
  expect(schedule).toEqual([timer]);
});

test.each<[string, [port: string, path: string, body: object][], [port: string, path: string], object]>([
  ['the scene document', [['9090', '/scene/config', { config: '{"advancedScene":[{"id":10005,"actionLoopCounter":1,"actionRoundEndTime":5000}],"schedule":[],"devices":[]}' }], ['9090', '/scene/control', { id: 10005, control: 'start' }]],
    ['9090', '/scene/config?homeUid=lakeside'], { result: { advancedScene: [{ id: 10005 }] }, running: [{ id: 10005 }] }],
  ['the state of an air unit', [['9090', '/3rd/airCondition/control', { id: 2, action: 'mode', value: 1, type: 'iracc' }], ['9090', '/3rd/airCondition/control', { id: 2, action: 'temperature', value: 21, type: 'iracc' }]],
    ['9090', '/3rd/airCondition/queryStatus'], { devices: [{ onoff: false }, { onoff: true, mode: 1, settingTemperature: 21 }, { type: 'ovd8' }] }],
  ['a new air gateway', [['9090', '/3rd/airCondition/IraccsIP', { devices: ['Hall', 'Attic'].map(name => ({ name, ip: '192.168.1.40', port: '502' })) }], ['9090', '/3rd/airCondition/IraccsControl', { name: 'Hall', id: 1, action: 'onoff', value: 1 }]],
    ['9090', '/3rd/airCondition/queryIraccsStatus?homeUid=lakeside'], { devices: [{ name: 'Hall', iraccDeviceStatus: [{ id: 1, onoff: true, Alive: true }, { id: 2 }] }, { name: 'Attic' }] }],
  ['a music system', [['9090', '/3rd/harluneMusic/selectList', { uuid: 'music-1', id: 2 }]], ['9090', '/3rd/harluneMusic/status'], { status: [{ playing: 2, conn: true }] }],
  ['a mesh upgrade', [['9090', '/ota/start', { urls: ['a', 'b'] }]], ['9090', '/ota/status'], { status: [{ progress: 0 }, { progress: 0 }] }],
  ['an uploaded log', [['8100', '/api-log/v1/logs', { path: '/root/golang/logs/mesh' }]], ['8100', '/api-log/v1/paths?path=/root/golang/logs'], { filePathS: [{ name: 'mesh', dir: true }, {}, { name: 'gateway.log', dir: false }] }],
])('a gateway stores %s', async (_, writes, [port, path], expected) => {
  for (const [toPort, toPath, body] of writes) expect(await HttpUtil.gateWayPostJson(gateway(toPort, toPath), body)).toMatchObject({ ok: true });
  expect(await replyOf(HttpUtil.gateWayGet(gateway(port, path)))).toMatchObject(expected);
});

test('a key starts and ends its scene, or steps through the members of a fusion scene', () => {
  const mesh = running.world.meshes.get('1001')!;
  const named = (name: string) => [...mesh.devices.values()].find(({ state }) => state.name === name)!;
  const panel = named('Door panel');
  const lights = (name: string, level: number) => ({
    time: 0, type: 'single', target: `${named(name).btAddr.replaceAll(':', '')}0001`, action: 'level', parameter: [level], transitionTime: 0,
  });
  const scene = (id: number, fields: object) => ({ id, name: '', actionLoopCounter: 1, actionRoundEndTime: 0, ...fields });
  const rule = (key: number, func: 'toggle' | 'next', sceneID: number) => ({ mac: panel.btAddr.replaceAll(':', ''), key, func, sceneID });
  const { scenes } = running.lan.gateways.get('lakeside')!.services;
  scenes.running = [];
  scenes.document = {
    advancedScene: [
      scene(10000, { actions: [lights('Floor lamp', 20000)] }), scene(10001, { actions: [lights('Floor lamp', 40000)] }),
      scene(10002, { advancedScenes: [10000, 10001] }),
    ],
    schedule: [],
    devices: [rule(0, 'toggle', 10000), rule(1, 'next', 10002)],
  };
  for (const key of [0, 1]) panel.state.buttons[key] = LumenoSwitchBtnConfig.oneCmdScene(key, 10000, false, AppGlobals.BTN_FUNC_KEY_ACTION, true, false);
  const levels = [0, 0, 1, 1, 1].map(key => {
    panel.press(key);
    panel.release(key);
    return named('Floor lamp').units[0].state.level;
  });
  expect(levels).toEqual([20000, 0, 20000, 40000, 20000]);
});

test('a dynamic scene whose pattern runs inside the lamps switches them on', () => {
  const { scenes } = running.lan.gateways.get('lakeside')!.services;
  const lamp = running.world.device('C8:2B:03:E9:00:05');
  const action = { time: 0, type: 'single', target: `${lamp.btAddr.replaceAll(':', '')}0001`, action: 'loopLumeno', parameter: [0], transitionTime: 2000 };
  scenes.document = { advancedScene: [{ id: 10000, name: '', actionLoopCounter: 1, actionRoundEndTime: 0, actions: [action] }], schedule: [], devices: [] };
  lamp.units[0].turn(false);
  scenes.control(10000, true);
  expect(lamp.units[0].state.level).toBeGreaterThan(0);
});

test('timers and dynamic scenes also drive the air units that the gateway reaches over the LAN', () => {
  const { scenes, airSystems } = running.lan.gateways.get('lakeside')!.services;
  const [bedroom, hall] = [airSystems.units[1], airSystems.units2.Hall![0]];
  const action = (type: string, name: string, target: string, ...parameter: number[]) => ({ time: 0, type, action: name, target, parameter, transitionTime: 0 });
  const scene = (id: number, ...actions: object[]) => ({ id, name: '', actionLoopCounter: 1, actionRoundEndTime: 0, actions });
  scenes.document = {
    advancedScene: [scene(1, action('iracc', 'airCondition', '2', 1, 1, 21, 5), action('Hall', 'iraccs', '1', 1, 0, 24, 3)), scene(10000, action('iracc', 'airCondition', '2', 0, 8, 16, 1))],
    schedule: [{ onoff: true, id: 1, name: '', dateType: 'week', date: [new Date().getDay()], hour: 7, minute: 0, sceneID: 1 }], devices: [],
  } as never;
  const morning = new Date();
  morning.setHours(7, 0);
  scenes.runTimers(morning);
  expect([bedroom, hall]).toMatchObject([{ onoff: true, mode: 1, settingTemperature: 21, windSpeed: 5 }, { onoff: true, mode: 0, windSpeed: 3 }]);
  scenes.control(10000, true);
  expect(bedroom).toMatchObject({ onoff: false, mode: 1, settingTemperature: 21 });
});

test('a fusion scene runs its members in turn, with pauses and repetitions, and ends the one it replaces', async () => {
  const { scenes } = running.lan.gateways.get('lakeside')!.services;
  const turn = (time: number, group: number) => ({ time, type: 'group', target: String(group), action: 'onoff', parameter: [1], transitionTime: 0 });
  const scene = (id: number, fields: object) => ({ id, name: '', actionLoopCounter: 1, actionRoundEndTime: 0, ...fields });
  scenes.document = {
    advancedScene: [
      scene(10010, { actions: [turn(200, 2), turn(0, 1)], actionRoundEndTime: 300, actionLoopCounter: 2 }), scene(10011, { actionRoundEndTime: 1000 }), scene(10012, { actions: [turn(0, 3)], actionRoundEndTime: 100 }),
      scene(10013, { advancedScenes: [10010, 10011, 10012], stop: [10014] }), scene(10014, { actions: [turn(0, 4)], actionLoopCounter: 2147483647, actionRoundEndTime: 50 }),
    ],
    schedule: [], devices: [],
  };
  let now = 0;
  const told: [number, unknown][] = [];
  const { sendToMesh, wait } = scenes;
  Object.assign(scenes, {
    running: [], sendToMesh: (commands: unknown[][]) => commands.forEach(([, group]) => told.push([now, group])),
    wait: (ms: number) => Promise.resolve(void (now += ms)),
  });
  scenes.control(10014, true);
  const begun = now;
  scenes.control(10013, true);
  expect(scenes.running).toEqual([{ id: 10013 }]);
  while (scenes.running.length) await Promise.resolve();
  Object.assign(scenes, { sendToMesh, wait });
  expect(told.slice(1).map(([at, group]) => [at - begun, group])).toEqual([[0, 1], [200, 2], [300, 1], [500, 2], [1600, 3]]);
});

test('a gateway installs the requested firmware on the devices of its mesh', async () => {
  await HttpUtil.gateWayPostJson(gateway('9090', '/ota/start'), { urls: ['http://catalogue/images/61901_2_6.bin'] });
  for (let asked = 0; asked < 5; asked++) await HttpUtil.gateWayGet(gateway('9090', '/ota/status'));
  const versions = new Set([...running.world.meshes.get('1001')!.devices.values()].map(({ state: { appId, version } }) => `${appId === 61901} ${version.minor}`));
  expect([...versions].sort()).toEqual(['false 4', 'true 6']);
});

test('a gateway simulates an error on request', async () => {
  running.installation.faults.push({ route: '/lan/lakeside/8096/api/upgrade', kind: 'status', value: 500, times: 1 });
  const check = gateway('8096', '/api/upgrade/v1/check');
  expect([await HttpUtil.gateWayGet(check), await HttpUtil.gateWayGet(check)]).toMatchObject([{ reason: 'status', status: 500 }, { ok: true }]);
});

test('a gateway follows the cloud\'s commands to air units, even when it isn\'t on the LAN', async () => {
  const { cloud, installation, lan } = running;
  const home = cloud.home('lakeside')!;
  const { airSystems } = lan.gateways.get('lakeside')!.services;
  const state = { name: '', groupId: 1, onOff: false, mode: 2, windSpeed: 2, settingTemperature: 24, environmentTemperature: 26 };
  home.airSystems.push({ ...state, uid: 'panel', index: 1, systemType: 'orvane' });
  home.airSystem2Devices.push({ ...state, uid: 'study', index: 2, systemType: 'iracc', airSystemName: 'Hall' });
  await fetch(`${installation.url}/sim/lan`, { method: 'PUT', body: JSON.stringify({ lakeside: false }) });
  expect(await HttpUtil.gateWayGet(gateway('9090', '/'))).toMatchObject({ ok: false });

  const session = await fetch(`${installation.url}/cloud/api/login/v2`, { method: 'POST', body: JSON.stringify({ name: demoLogin.account, pwd: demoLogin.password }) });
  const control = (path: string, type: number | string) => fetch(`${installation.url}/api-home/v5/homes/${path}/control`, {
    method: 'PUT', headers: { 'skyfern-id': session.headers.get('skyfern-id')! }, body: JSON.stringify({ onOff: true, windSpeed: 1, mode: 1, settingTemperature: 0, type }),
  });
  await control('airSystems/panel', 2);
  await control('lakeside/airSystem2s/name/Hall/devices/index/2', 'windSpeed');
  expect([airSystems.units.at(-1), airSystems.units2.Hall![1]]).toMatchObject([{ type: 'ovd8', onoff: true, mode: 1, windSpeed: 3, settingTemperature: 24 }, { onoff: false, mode: 2, windSpeed: 1 }]);
  expect([home.airSystems.at(-1), home.airSystem2Devices.at(-1)]).toMatchObject([{ onOff: true, mode: 1, windSpeed: 3 }, { onOff: false, mode: 2, windSpeed: 1 }]);
});
