import { forgetReads } from '../../cloud/HttpUtil/attempt';
import { gateWayGet } from '../../cloud/HttpUtil/gateway';
import { ServerOpCode } from '../../cloud/MqttClientUtil/cloudFrames';
import { receiveMeshMessage } from '../../cloud/MqttClientUtil/meshMessages';
import * as MqttClientUtil from '../../cloud/MqttClientUtil/operations';
import { MqttUtil } from '../../cloud/MqttClientUtil/topics';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { MeshUpgrade } from '../../commands/firmware/MeshUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { feedback, hideToast } from '../../core/feedback';
import { Screen } from '../../core/Screen';
import { session } from '../../core/session';
import { storeKeys } from '../../core/store.fixture';
import { addAllDevices } from '../../mesh/control/deviceOperations';
import { unit } from '../../mesh/control/fakeMesh';
import { askUnit, unitNow } from '../../mesh/devices/unitStates';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { RecordingBridge } from '../../mesh/QxBleApi/recording';
import { AreaUtil } from '../../mesh/transport/AreaUtil';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { isOnBluetooth, isOnCloud, isOnLan, setTransport, type Transport } from '../../mesh/transport/transport';
import { discovery, type LanService } from '../../platform/discovery';
import { mqtt } from '../../platform/mqtt';
import { network } from '../../platform/network';
import { HomeMeshService } from './HomeMeshService';
import { HomeTransports } from './HomeTransports';
import { closeHome } from './leaveAccount';
import { mqttClose, mqttStart } from './MultiMqttClientUtil/operations';
import { enterMeshes } from './storedHome';
import { saveDemo } from './virtualHome';

class Below extends Screen<{ isSplash: boolean }> {
  state = { isSplash: false };
  readonly transports = new HomeTransports(this);

  protected override mounted(): void {
    this.transports.listen();
  }
}

const bridge = RecordingBridge.install();
const GATEWAY = 'AA:00:00:00:00:01';
let page: Below;
let lan: Parameters<typeof mqtt.connect>[2];
let isLanConnected = false;
let isDelivered: boolean | Promise<boolean> = true;

const transport = (): Transport => (isOnBluetooth() ? 'bluetooth' : isOnCloud() ? 'cloud' : isOnLan() ? 'lan' : 'bluetoothBesideLan');
const mesh = (meshId: string) => ({ homeUid: 'home', meshId, pwd: meshId, name: meshId, uid: meshId });

/** Starts with this transport. The home's gateway is online in the cloud. */
async function start(from: Transport): Promise<void> {
  jest.useFakeTimers();
  jest.spyOn(network, 'onChange').mockReturnValue(() => {});
  jest.spyOn(globalThis, 'fetch').mockImplementation(url => (String(url).includes('gwBdAddr')
    ? Promise.resolve(new Response('{"exist":true}'))
    : new Promise(() => {})));
  jest.spyOn(mqtt, 'connect').mockImplementation((_address, _name, handlers) => {
    lan = handlers;
    return {
      get isConnected() { return isLanConnected; },
      subscribe() {}, unsubscribe() {}, publish: async () => isDelivered, checkConnection() {},
      close() { isLanConnected = false; },
    };
  });
  Object.assign(AppGlobals, {
    UUID: 'home', MESH_ID: '1001', HOMEKIT_BTADDR: GATEWAY, JOIN_MESH: 1, MESH_DEMO: 0, AUTHORITY: 'owner', LOGIN_STATUS: 2,
  });
  storeKeys({ phone: 'a@b.c', homeUid: 'home', using: '1001' });
  RemoteUtil.BLE_MANAGER_STATE = 'on';
  page = new Below({}, {} as never);
  page.mount();
  mqttStart('mqtt://10.0.0.5:1883');
  isLanConnected = from === 'lan' || from === 'bluetoothBesideLan';
  setTransport(from);
}

afterEach(() => {
  hideToast();
  LinkUpgrade.current?.quit();
  mqttClose();
  forgetReads();
  page.unmount();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const BESIDE = 'bluetoothBesideLan';
const from: readonly Transport[] = ['bluetooth', 'cloud', 'lan', BESIDE];

describe.each<[event: string, happens: () => void, ...to: Transport[]]>([
  ['the phone joins the mesh', () => bridge.report('onMeshStatus', 1), 'bluetooth', 'bluetooth', 'lan', BESIDE],
  ['the phone loses the mesh', () => bridge.report('onMeshStatus', 0), 'cloud', 'cloud', 'lan', 'lan'],
  ['the phone leaves the mesh to upgrade a device', () => {
    new LinkUpgrade(new Promise(() => {}));
    bridge.report('onMeshStatus', 0);
  }, 'bluetooth', 'cloud', 'lan', BESIDE],
  ['the phone leaves the mesh to upgrade a device while the gateway is being looked up', () => {
    events.emit('get_gate_way_btAddr', 1);
    new LinkUpgrade(new Promise(() => {}));
    bridge.report('onMeshStatus', 0);
  }, 'bluetooth', 'cloud', 'lan', BESIDE],
  ['Bluetooth is switched off', () => page.transports.phone.adapterState('off'), 'cloud', 'cloud', 'lan', 'lan'],
  ['the bridge restarts', () => bridge.report('onServiceConnected', undefined as never), 'cloud', 'cloud', 'lan', 'lan'],
  ['the broker on the LAN connects', () => lan.connected(), 'lan', 'lan', 'lan', 'lan'],
  ['devices are added', addAllDevices, 'bluetooth', 'cloud', BESIDE, BESIDE],
  ['another area is joined', () => AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true), 'bluetooth', 'bluetooth', 'bluetooth', 'bluetooth'],
  ['another area is chosen with Bluetooth off', () => {
    RemoteUtil.BLE_MANAGER_STATE = 'off';
    AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  }, 'cloud', 'cloud', 'cloud', 'cloud'],
  ['a provider without remote access chooses another area with Bluetooth off', () => {
    AppGlobals.AUTHORITY = AppGlobals.PROVIDER[0];
    RemoteUtil.BLE_MANAGER_STATE = 'off';
    AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  }, 'bluetooth', 'bluetooth', 'bluetooth', 'bluetooth'],
  ['an area for new devices is chosen', () => AreaUtil.switchArea('1002', '2', 'Attic', 'uid', false), 'bluetooth', 'cloud', 'lan', BESIDE],
  ['a home with one mesh is entered', () => enterMeshes('home', [mesh('1')]), 'bluetooth', 'bluetooth', 'bluetooth', 'bluetooth'],
  ['a home with several meshes is entered', () => enterMeshes('home', [mesh('1'), mesh('2')]), 'cloud', 'cloud', 'cloud', 'cloud'],
  ['the home is left', closeHome, 'bluetooth', 'bluetooth', 'bluetooth', 'bluetooth'],
])('when %s', (_, happens, ...to) => {
  test.each(from.map((before, i) => [before, to[i]]))('the transport %s becomes %s', async (before, after) => {
    await start(before);
    happens();
    await jest.advanceTimersByTimeAsync(11_000);
    expect(transport()).toBe(after);
  });
});

test('the virtual home needs no Bluetooth', async () => {
  await start('bluetooth');
  saveDemo();
  page.transports.phone.adapterState('off');
  expect(AppGlobals.JOIN_MESH).toBe(1);
});

test('a home that is reached through the cloud stays open if joining over Bluetooth fails', async () => {
  await start('cloud');
  for (const status of [3, 4, 0]) bridge.report('onMeshStatus', status);
  expect([transport(), AppGlobals.JOIN_MESH]).toEqual(['cloud', 1]);
  // A restarted bridge must join first.
  bridge.report('onServiceConnected', undefined as never);
  bridge.report('onMeshStatus', 4);
  expect(AppGlobals.JOIN_MESH).toBe(0);
});

test('the phone returns to the LAN even if it has lost the mesh while adding devices', async () => {
  await start(BESIDE);
  AppGlobals.IS_SCAN_DEVICE = true;
  bridge.report('onMeshStatus', 0);
  RemoteUtil.setDataTransmitByBLE(false);
  expect([transport(), AppGlobals.JOIN_MESH]).toEqual(['lan', 1]);
});

test('the phone doesn\'t count as joined while its bridge is searching for the mesh', async () => {
  await start('bluetooth');
  for (const status of [3, 1, 2]) bridge.report('onMeshStatus', status);
  expect(AppGlobals.JOIN_MESH).toBe(0);
});

test('the mesh is no longer followed through the cloud once the phone has joined an area itself', async () => {
  await start('cloud');
  const closed = jest.spyOn(MqttUtil, 'closeRemoteTopic');
  AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  bridge.report('onMeshStatus', 1);
  expect(closed).toHaveBeenCalledWith('home');
});

test('the chosen area is joined over Bluetooth, even if the broker on the LAN connects just before', async () => {
  await start('bluetooth');
  AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  lan.connected();
  await jest.advanceTimersByTimeAsync(600);
  expect([bridge.sent().some(([name]) => name === 'switchNet'), transport()]).toEqual([true, 'bluetooth']);
});

test('a gateway that answers just after the timeout is still used', async () => {
  await start('cloud');
  AppGlobals.JOIN_MESH = 0;
  enterMeshes('home', [mesh('1'), mesh('2')]);
  await jest.advanceTimersByTimeAsync(8100);
  expect(transport()).toBe('bluetooth');
  lan.connected();
  await jest.advanceTimersByTimeAsync(1000);
  expect(transport()).toBe('lan');
});

test('a phone whose area was deleted goes into the first one that is left', async () => {
  await start('bluetooth');
  const tell = (...meshs: string[]) => {
    events.emit('home_mesh', { meshs: meshs.map(mesh) });
    jest.advanceTimersByTime(1000);
    return AppGlobals.MESH_ID;
  };
  bridge.sent();
  expect([tell('1002', '1001'), tell(), tell('1002'), bridge.sent().filter(([name]) => name === 'switchNet').map(([, id]) => id)]).toEqual(['1001', '1001', '1002', ['1002']]);
});

test('away from home, the cloud is used while the bridge keeps searching, as soon as a gateway is online', async () => {
  await start('bluetooth');
  let isOnline = true;
  jest.mocked(fetch).mockImplementation(async () => new Response(JSON.stringify({ exist: isOnline })));
  const search = async (seconds: number) => {
    for (let second = 0; second < seconds; second += 4) {
      bridge.report('onMeshStatus', 4);
      await jest.advanceTimersByTimeAsync(4000);
    }
    return transport();
  };
  expect(await search(12)).toBe('cloud');
  bridge.report('onMeshStatus', 1);
  isOnline = false;
  expect(await search(4)).toBe('bluetooth');
  await jest.advanceTimersByTimeAsync(60_000);
  isOnline = true;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(transport()).toBe('cloud');
});

test('after leaving the LAN the phone uses the cloud, and after returning the LAN again', async () => {
  await start('lan');
  isLanConnected = false;
  for (let attempt = 0; attempt < 3; attempt++) {
    lan.lost();
    await jest.advanceTimersByTimeAsync(5000);
  }
  expect(transport()).toBe('cloud');
  isLanConnected = true;
  lan.connected();
  await jest.advanceTimersByTimeAsync(20_000);
  expect([transport(), AppGlobals.JOIN_MESH]).toEqual(['lan', 1]);
  // A short loss changes nothing.
  lan.lost();
  await jest.advanceTimersByTimeAsync(5000);
  lan.connected();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(transport()).toBe('lan');
});

test('lamps nearby are reached over Bluetooth if the gateway has lost its power', async () => {
  await start('lan');
  jest.mocked(fetch).mockImplementation(async () => new Response('{"exist":false}'));
  bridge.sent();
  for (let attempt = 0; attempt < 4; attempt++) {
    lan.lost();
    await jest.advanceTimersByTimeAsync(5000);
  }
  expect([transport(), bridge.sent().find(([name]) => name === 'switchNet')?.[1]]).toEqual(['bluetooth', '1001']);
  // The bridge on an iPhone is told all areas again.
  const named = jest.spyOn(RemoteUtil, 'setMultiGatewayMeshIDs');
  AppGlobals.HOME_MESH_LIST = [mesh('1001'), mesh('1002')];
  lan.connected();
  expect([transport(), named.mock.lastCall]).toEqual(['lan', [AppGlobals.HOME_MESH_LIST]]);
});

test('lamps nearby don\'t wait for a gateway that the cloud wrongly reports as online', async () => {
  await start('lan');
  AppGlobals.HOME_MESH_LIST = [mesh('1001'), mesh('1002')];
  isLanConnected = false;
  lan.lost();
  await jest.advanceTimersByTimeAsync(31_000);
  expect(transport()).toBe('bluetooth');
  const loseCloud = async () => {
    setTransport('cloud');
    events.emit('mesh_status', 0);
    await jest.advanceTimersByTimeAsync(16_000);
    return transport();
  };
  expect(await loseCloud()).toBe('bluetooth');
  page.transports.phone.adapterState('off');
  expect(await loseCloud()).toBe('cloud');
  page.transports.phone.adapterState('on');
  expect(transport()).toBe('bluetooth');
});

test('away from home, an offline gateway isn\'t looked up at every failed attempt to join', async () => {
  await start('bluetooth');
  const ask = jest.mocked(fetch).mockImplementation(async () => new Response('{"exist":false}'));
  const search = async (seconds: number) => {
    ask.mockClear();
    for (let second = 0; second < seconds; second += 4) {
      bridge.report('onMeshStatus', 4);
      await jest.advanceTimersByTimeAsync(4000);
    }
    return ask.mock.calls.length;
  };
  expect(await search(600)).toBeLessThan(15);
  // The server would refuse every request until the next log-in.
  session.hasExpired = true;
  expect(await search(600)).toBe(0);
  session.begin();
  await search(4);
  // The user takes the phone up again.
  ask.mockImplementation(async url => new Response(String(url).includes('gwBdAddr') ? '{"exist":true}' : '{"result":1}'));
  void page.transports.refresh();
  await jest.advanceTimersByTimeAsync(2000);
  expect(transport()).toBe('cloud');
});

test('with Bluetooth off, the lamps are requested through the cloud until they answer, and when the gateway returns', async () => {
  await start('bluetooth');
  const asked = jest.spyOn(MqttUtil, 'startRemoteTopic');
  const during = async (seconds: number) => {
    asked.mockClear();
    await jest.advanceTimersByTimeAsync(1000 * seconds);
    return asked.mock.calls.length;
  };
  page.transports.phone.adapterState('off');
  // The gateway is not ready yet.
  expect(await during(30)).toBe(2);
  events.emit('mesh_status', 1);
  expect(await during(300)).toBe(0);
  // When the broker is back, the gateway may be gone.
  events.emit('mesh_status', 0);
  expect(await during(30)).toBe(2);
  events.emit('mesh_status', 1);

  let isOnline = false;
  jest.mocked(fetch).mockImplementation(async () => new Response(JSON.stringify({ exist: isOnline })));
  const told: number[] = [];
  page.on('mesh_status', status => void told.push(status));
  const push = (action: string) => {
    // As with every notice from the broker.
    forgetReads();
    events.emit('push_emitter', { resourceType: 'Gateway', action, homeUid: 'home' } as never);
  };
  // Another gateway still leads there.
  AppGlobals.WIFI_GATE_WAY_BTADDR = 'AA:BB:CC:00:00:99';
  jest.mocked(fetch).mockImplementationOnce(async () => new Response('{"exist":false}')).mockImplementationOnce(async () => new Response('{"exist":true}'));
  push('offline');
  expect([await during(30), AppGlobals.JOIN_MESH, told]).toEqual([0, 1, []]);
  AppGlobals.WIFI_GATE_WAY_BTADDR = '';
  push('offline');
  expect([await during(30), AppGlobals.JOIN_MESH, told]).toEqual([0, 0, [0]]);
  isOnline = true;
  push('online');
  expect(await during(2)).toBe(1);
  // A gateway that was only briefly offline is also asked for the lamps.
  events.emit('mesh_status', 1);
  const count = jest.spyOn(MqttClientUtil, 'getMeshNum');
  push('online');
  expect(count).toHaveBeenCalled();
});

test('a gateway that went offline unnoticed isn\'t used, but a failed request doesn\'t mean that it is offline', async () => {
  await start('cloud');
  const reached = async (isOnline?: boolean) => {
    jest.mocked(fetch).mockImplementation(async () => (isOnline === undefined ? Promise.reject(new TypeError()) : new Response(JSON.stringify({ exist: isOnline }))));
    receiveMeshMessage({ opCode: ServerOpCode.COUNT, cmd: [], meshNum: 0 });
    await jest.advanceTimersByTimeAsync(30_000);
    return AppGlobals.JOIN_MESH;
  };
  expect([await reached(), await reached(true), await reached(false)]).toEqual([1, 1, 0]);
});

test('a late answer through the cloud is used even if the phone has begun to join over Bluetooth', async () => {
  await start('bluetooth');
  enterMeshes('home', [mesh('1001'), mesh('1002')]);
  AppGlobals.JOIN_MESH = 0;
  await jest.advanceTimersByTimeAsync(8500);
  expect(transport()).toBe('bluetooth');
  bridge.sent();
  receiveMeshMessage({ opCode: ServerOpCode.COUNT, cmd: [], meshNum: 12 });
  expect(bridge.sent().map(([name]) => name).filter(name => ['setDataTransmitByBLE', 'pingDelay'].includes(name))).toEqual(['setDataTransmitByBLE', 'pingDelay']);
  for (const status of [3, 4]) bridge.report('onMeshStatus', status);
  expect([transport(), AppGlobals.JOIN_MESH]).toEqual(['cloud', 1]);
  bridge.report('onMeshStatus', 1);
  expect(transport()).toBe('bluetooth');
});

test('a gateway that returns in time isn\'t given up later, nor during a firmware upgrade', async () => {
  await start('lan');
  jest.mocked(fetch).mockImplementation(async () => new Response('{"exist":false}'));
  lan.lost();
  await jest.advanceTimersByTimeAsync(10_000);
  lan.connected();
  await jest.advanceTimersByTimeAsync(4000);
  lan.lost();
  await jest.advanceTimersByTimeAsync(2000);
  expect(transport()).toBe('lan');
  lan.connected();
  const upgrade = new MeshUpgrade({ folder: '/', name: 'new.bin', image: [] } as never, 1);
  for (let attempt = 0; attempt < 5; attempt++) {
    lan.lost();
    await jest.advanceTimersByTimeAsync(5000);
  }
  expect([transport(), upgrade.progress.get().status]).toEqual(['lan', 'sending']);
  upgrade.lose();
  lan.lost();
  await jest.advanceTimersByTimeAsync(16_000);
  expect(transport()).toBe('bluetooth');
});

test('if the phone can\'t join itself and has no internet, it uses the gateway that is found on the LAN', async () => {
  await start('bluetooth');
  jest.mocked(fetch).mockRejectedValue(new TypeError('no route'));
  let announce = () => {};
  jest.spyOn(discovery, 'search').mockImplementation(found => {
    announce = () => found({ name: 'home', hostName: '10.0.0.5', port: 1883 });
    return () => {};
  });
  const ask = jest.spyOn(HomeMeshService, 'getMeshNum').mockResolvedValue();
  events.emit('search_dnssd', 1);
  AppGlobals.JOIN_MESH = 0;
  announce();
  expect(ask).not.toHaveBeenCalled();
  bridge.report('onMeshStatus', MeshState.JOIN_FAILED);
  announce();
  expect(ask.mock.calls).toEqual([['10.0.0.5', '1883']]);
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
});

test('without Bluetooth and internet, another area of the home is reached on the LAN again', async () => {
  await start('lan');
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  jest.mocked(fetch).mockRejectedValue(new TypeError('no route'));
  jest.spyOn(discovery, 'search').mockImplementation(found => {
    setTimeout(found, 100, { name: 'home', hostName: '10.0.0.5', port: 1883 });
    return () => {};
  });
  const ask = jest.spyOn(HomeMeshService, 'getMeshNum').mockImplementation(async () => lan.connected());
  AreaUtil.switchArea('1002', '2', 'Attic', 'uid', true);
  await jest.advanceTimersByTimeAsync(1000);
  expect([ask.mock.calls, transport()]).toEqual([[['10.0.0.5', '1883']], 'lan']);
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
});

test('a gateway with two addresses is only used at the other one once the first doesn\'t answer', async () => {
  await start('lan');
  let announce = (_: LanService) => {};
  jest.spyOn(discovery, 'search').mockImplementation(found => {
    announce = found;
    return () => {};
  });
  const move = jest.spyOn(HomeMeshService, 'getMeshNum').mockResolvedValue();
  events.emit('search_dnssd', 1);
  for (const hostName of ['10.0.0.5', '10.0.0.6']) announce({ name: 'home', hostName, port: 1883 });
  expect(move).not.toHaveBeenCalled();
  isLanConnected = false;
  lan.lost();
  expect(move.mock.calls).toEqual([['10.0.0.6', '1883']]);
  GatewayAppProtocol.SCAN_GATEWAY_IPS = [];
});

test('a home that was entered without the cloud is reached through its gateway once the cloud answers', async () => {
  await start('bluetooth');
  AppGlobals.HOMEKIT_BTADDR = '';
  const answer = jest.mocked(fetch).getMockImplementation()!;
  jest.mocked(fetch).mockRejectedValue(new TypeError('no route'));
  page.transports.phone.adapterState('off');
  await jest.advanceTimersByTimeAsync(30_000);
  jest.mocked(fetch).mockImplementation((url, options) => (String(url).includes('/homes/home/gateway')
    ? Promise.resolve(new Response(JSON.stringify({ homeGateways: [{ bdAddr: GATEWAY }] })))
    : answer(url, options)));
  await jest.advanceTimersByTimeAsync(60_000);
  expect([transport(), AppGlobals.HOMEKIT_BTADDR]).toEqual(['cloud', GATEWAY]);
});

test('without Bluetooth, a home that the cloud didn\'t find is looked up again when the user returns to the app', async () => {
  await start('bluetooth');
  RemoteUtil.BLE_MANAGER_STATE = 'off';
  AppGlobals.JOIN_MESH = 0;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(transport()).toBe('bluetooth');
  page.transports.gateway.lookNow();
  await jest.advanceTimersByTimeAsync(5000);
  expect(transport()).toBe('cloud');
});

test('the gateway of a home isn\'t looked up any more after the user has left it', async () => {
  await start('bluetooth');
  events.emit('get_gate_way_btAddr', 1);
  await jest.advanceTimersByTimeAsync(100);
  closeHome();
  jest.mocked(fetch).mockClear();
  await jest.advanceTimersByTimeAsync(11_000);
  expect(fetch).not.toHaveBeenCalled();
});

test('if a command can\'t be sent, the user sees an error and the lamp shows its old state again', async () => {
  await start('lan');
  const lamp = unit({ controlId: 'AA:00:00:00:00:02', onOff: false });
  AppGlobals.ALL_DEVICES_UNITS = [lamp];
  const send = async () => {
    bridge.report('onDataGenerated', { uuid: '', data: [3, 0, 0, 0, 0, 32, 1, 2] });
    await jest.advanceTimersByTimeAsync(10);
    return [unitNow(lamp).onOff, feedback.get().toast?.text];
  };
  const touch = () => askUnit(lamp.controlId, lamp.index, { onOff: true });
  touch();
  expect(await send()).toEqual([true, undefined]);
  // A slow network.
  isDelivered = new Promise(resolve => setTimeout(resolve, 4100, true));
  touch();
  await send();
  await jest.advanceTimersByTimeAsync(4200);
  expect(await send()).toEqual([true, undefined]);
  isDelivered = false;
  // The app's own requests get lost, too, but the user has not touched anything since.
  expect(await send()).toEqual([true, undefined]);
  touch();
  expect(await send()).toEqual([false, 'Please check the network!']);
  isDelivered = true;
});

test('a gateway that missed a request on the LAN is tried there until it answers', async () => {
  await start('bluetooth');
  const answers = [false, false, true, true];
  const asked = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    if (!answers.shift()) throw new Error('silent');
    return new Response('');
  });
  Object.assign(AppGlobals, { HOMEKIT_IP: '10.0.0.5' });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  await gateWayGet('http://10.0.0.5:9090/scene/config');
  expect(RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY).toBe(false);
  await jest.advanceTimersByTimeAsync(60_000);
  expect([RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY, asked.mock.calls.length]).toEqual([true, 3]);
  Object.assign(AppGlobals, { HOMEKIT_IP: '' });
});

test('a provider stays in a customer\'s home that was never in the list of homes, but leaves a removed one', async () => {
  await start('cloud');
  Object.assign(AppGlobals, { AUTHORITY: 'dealer', HOME_LIST: [] });
  jest.mocked(fetch).mockImplementation(async url => new Response(String(url).endsWith('api/home/v1') ? '{"result":true,"body":[]}' : '{}'));
  await page.transports.refresh();
  expect(AppGlobals.UUID).toBe('home');
  AppGlobals.HOME_LIST = [{ uuid: 'home', name: 'Home', homes: [] }];
  await page.transports.refresh();
  expect(AppGlobals.UUID).toBe('');
});
