import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import type { GatewayHttpReply, GatewayHttpRequest } from '../../core/types/remote';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { MqttClientUtil } from '../MqttClientUtil';
import { GatewayHttpUtil } from '.';
import { gateWayRequest } from './operations';

let published: GatewayHttpRequest[];

beforeEach(() => {
  jest.useFakeTimers();
  published = [];
  AppGlobals.UUID = 'home';
  jest.spyOn(MqttClientUtil, 'mqttPublicServer').mockImplementation(async envelope => {
    published.push(envelope as GatewayHttpRequest);
    return true;
  });
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test.each([
  ['http://192.168.1.20:9090/scene/config?homeUid=home', 'http://127.0.0.1:9090/scene/config?homeUid=home'],
  ['http:192.168.1.20:9090/ota/start', 'http://127.0.0.1:9090/ota/start'],
  ['http://:9090/scene/config', 'http://127.0.0.1:9090/scene/config'],
  ['http://192.168.1.20/scene/config', 'http://192.168.1.20/scene/config'],
])('a request through the cloud addresses the gateway\'s own server: %s', async (address, url) => {
  await GatewayHttpUtil.gateWayHTTPRequest('id-1', address, 'post', '{}');
  expect(published).toEqual([{
    header: { version: 1, messageID: 'id-1', messageType: 'request', resourceType: 'gateway', action: 'HTTP' },
    payload: { url, method: 'post', body: '{}' },
  }]);
});

describe('a request through the cloud', () => {
  const ask = () => GatewayHttpUtil.tunnel('get', 'http://:9090/scene/config');
  const answer = (request: GatewayHttpRequest, payload: GatewayHttpReply['payload'], error?: GatewayHttpReply['error']) =>
    events.emit('mqtt_server_data', { header: request.header, payload, error });

  test.each<[string, GatewayHttpReply['payload'], GatewayHttpReply['error'], object]>([
    ['an answer', { status: 200, body: '{"success":true}' }, undefined, { ok: true, reply: { success: true } }],
    ['an error status', { status: 500, body: '' }, undefined, { ok: false, reason: 'status', status: 500 }],
    ['a timeout of the gateway\'s own server', { status: 'outTime' }, undefined, { ok: false, reason: 'timeout' }],
    ['an answer that isn\'t JSON', { status: 200, body: '<' }, undefined, { ok: false, reason: 'unreadable' }],
    ['an error of the gateway', {}, { error: 'busy' }, { ok: false, reason: 'refused', error: 'busy' }],
  ])('ends with %s', async (_, payload, error, outcome) => {
    const asked = ask();
    answer(published[0], payload, error);
    expect(await asked).toMatchObject(outcome);
  });

  test('times out without an answer, and ignores a late answer to an earlier request', async () => {
    const first = ask();
    await jest.advanceTimersByTimeAsync(10_000);
    expect(await first).toMatchObject({ ok: false, reason: 'timeout' });
    const second = ask();
    answer(published[0], { status: 200, body: '{"late":true}' });
    answer(published[1], { status: 200, body: '{"late":false}' });
    expect(await second).toMatchObject({ reply: { late: false } });
  });
});

test.each(['/scene/config', AppGlobals.GET_MUSIC_BRISELL])('a request that fails on the LAN is sent through the cloud: %s', async path => {
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('no route'));
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  AppGlobals.HOMEKIT_IP = '192.168.1.20';
  void gateWayRequest('get', `http://192.168.1.20:9090${path}`);
  await jest.advanceTimersByTimeAsync(0);
  expect(published.map(({ payload }) => payload.url)).toEqual([`http://127.0.0.1:9090${path}`]);
});
