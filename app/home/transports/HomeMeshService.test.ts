import * as gateway from '../../cloud/GatewayHttpUtil/operations';
import { newGet } from '../../cloud/HttpUtil/retrying';
import { LinkUpgrade } from '../../commands/firmware/LinkUpgrade';
import { AppGlobals } from '../../core/AppGlobals';
import { GatewayAppProtocol } from '../../mesh/transport/GatewayAppProtocol';
import { HomeMeshService } from './HomeMeshService';
import { mqttStart } from './MultiMqttClientUtil/operations';

jest.mock('../../cloud/HttpUtil/retrying', () => ({ newGet: jest.fn() }));
jest.mock('./MultiMqttClientUtil/operations', () => ({ mqttStart: jest.fn() }));

const mesh = (meshId: string) => ({ meshId, pwd: '1', name: meshId, uid: meshId });
const online = (meshId: string, isOnline = true) => ({ meshId, online: isOnline });

beforeEach(() => {
  jest.clearAllMocks();
  AppGlobals.UUID = 'hillcrest';
  AppGlobals.HOME_MESH_LIST = [mesh('1002'), mesh('1003')];
});

it.each([
  ['two meshes of the home', { ok: true, reply: { meshNumberS: [online('1002'), online('1003')] } }, true],
  ['one mesh of the home, others of strangers', { ok: true, reply: { meshNumberS: [online('1002'), online('7'), online('8')] } }, false],
  ['one of two meshes offline', { ok: true, reply: { meshNumberS: [online('1002'), online('1003', false)] } }, false],
  ['no answer', { ok: false, reason: 'timeout', error: 'x' }, false],
])('the phone only uses a gateway that serves two meshes of the home: %s', async (_, outcome, moves) => {
  jest.mocked(newGet).mockResolvedValue(outcome as never);
  await HomeMeshService.getMeshNum('10.0.0.5', '1884');
  expect(jest.mocked(mqttStart).mock.calls).toEqual(moves ? [['mqtt://10.0.0.5:1884']] : []);
});

it('the phone stays in an area that it has joined itself if the gateway doesn\'t serve it', async () => {
  jest.mocked(newGet).mockResolvedValue({ ok: true, reply: { meshNumberS: [online('1002'), online('1003')] } } as never);
  const movesFrom = async (MESH_ID: string) => {
    jest.mocked(mqttStart).mockClear();
    Object.assign(AppGlobals, { MESH_ID, JOIN_MESH: 1 });
    await HomeMeshService.getMeshNum('10.0.0.5', '1884');
    return jest.mocked(mqttStart).mock.calls.length === 1;
  };
  expect([await movesFrom('1005'), await movesFrom('1003')]).toEqual([false, true]);
});

it('the phone doesn\'t use the gateway if the user has switched homes meanwhile', async () => {
  jest.mocked(newGet).mockImplementation(async () => {
    AppGlobals.UUID = 'lakeside';
    return { ok: true, reply: { meshNumberS: [online('1002'), online('1003')] } } as never;
  });
  await HomeMeshService.getMeshNum('10.0.0.5', '1884');
  expect(mqttStart).not.toHaveBeenCalled();
});

it.each<[string, object, string | undefined, number | undefined]>([
  ['by the gateway that is announced on the LAN', { announced: '10.0.0.7' }, '10.0.0.7', 12],
  ['not if the gateway has lost the area', { announced: '10.0.0.7', meshId: '1003' }, '10.0.0.7', undefined],
  ['not if no gateway is announced', {}, undefined, undefined],
])('devices of an area are counted: %s', async (_, { announced, meshId = '1002' }: { announced?: string; meshId?: string }, asked, count) => {
  Object.assign(AppGlobals, { HOMEKIT_IP: '10.0.0.5' });
  GatewayAppProtocol.SCAN_GATEWAY_IPS = announced ? [{ name: 'hillcrest', hostName: announced, port: 1883 }] as never : [];
  const request = jest.spyOn(gateway, 'gateWayRequest').mockResolvedValue({ ok: true, reply: { meshNumberS: [{ ...online('1002'), numberS: 12 }, { ...online('1003', false), numberS: 3 }] } });
  expect(await HomeMeshService.countDevices(meshId)).toBe(count);
  expect(request.mock.calls.map(([, address]) => new URL(address).hostname)).toEqual(asked ? [asked] : []);
});

it('the phone keeps its own link while that is used for new firmware', async () => {
  jest.mocked(newGet).mockResolvedValue({ ok: true, reply: { meshNumberS: [online('1002'), online('1003')] } } as never);
  const upgrade = new LinkUpgrade(Promise.resolve(undefined));
  await HomeMeshService.getMeshNum('10.0.0.5', '1884');
  expect(mqttStart).not.toHaveBeenCalled();
  upgrade.quit();
});
