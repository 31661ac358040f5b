import { AppGlobals } from '../../core/AppGlobals';
import { LoginStatus } from '../../core/conditions';
import { ConfigStore, readJson, writeJson } from '../../core/ConfigStore';
import { events, type EventName } from '../../core/events';
import { session } from '../../core/session';
import { settings } from '../../core/settings';
import { ajax, ApiRequest, HttpUtil, type Outcome } from '../../home/HttpUtil';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { HomeApiV5Table } from '../services/HomeApiV5Table';
import { encrypt, sessionToken } from '../tokenCipher';
import { forgetReads } from './attempt';

interface Sent {
  method: string;
  address: string;
  body?: string;
  headers: Record<string, string>;
}

/** What the network does with a request: answer with status and text, stay silent, or fail. */
type Answer = { status: number; text?: string; headers?: Record<string, string> } | 'silence' | 'failure';

const OK = { result: true, body: { a: 1 } };
const ok: Answer = { status: 200, text: JSON.stringify(OK) };
const refused: Answer = { status: 200, text: '{"result":false,"error":"no such room"}' };

let sent: Sent[];
let emitted: string[];
let answer: Answer;

const heard: EventName[] = ['network_error', 'token_out_time', 'loading', 'home_list', 'create', 'sync_server_data'];
heard.forEach(name => events.on(name, value => void emitted.push(`${name} ${String(value)}`)));

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation(() => {});
  sent = [];
  emitted = [];
  answer = ok;
  Object.assign(AppGlobals, { UUID: 'home', MESH_ID: '7', MESH_DEMO: 0, HOMEKIT_IP: '192.168.1.9', SKYFERN_ID: encrypt('token-1'), NETWORK_ERROR: 0 });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = false;
  globalThis.fetch = jest.fn((address: string, { method, body, headers, signal }: RequestInit) => {
    sent.push({ method: method!, address, body: body as string | undefined, headers: headers as Record<string, string> });
    if (answer === 'failure') return Promise.reject(new TypeError('network request failed'));
    if (answer === 'silence') return new Promise((_, reject) => signal!.addEventListener('abort', () => reject(new Error('aborted'))));
    const { status, text = '', headers: given = {} } = answer;
    return Promise.resolve({ status, text: async () => text, headers: { get: (name: string) => given[name] ?? null } });
  }) as never;
});

afterEach(() => jest.useRealTimers());

/** How the request ended, once every time-out and pause has passed. */
async function ending<Result>(request: Promise<Result>): Promise<Result> {
  await jest.advanceTimersByTimeAsync(120_000);
  return request;
}

const reasonOf = (outcome: Outcome<unknown>) => (outcome.ok ? 'ok' : outcome.reason);
const url = (path: string) => AppGlobals.BASE_URL + path;

describe('every request ends, and reports whether the cloud is reachable', () => {
  const error1 = 'network_error 1';
  const error0 = 'network_error 0';
  const expired = 'token_out_time 0';
  const six = Array<string>(6).fill(error1);

  type Sender = 'newGet' | 'newPostJson' | 'get' | 'postJson' | 'put' | 'delete';

  test.each<[Sender, Answer, string, string[]]>([
    ['newGet', ok, 'ok', [error0]],
    ['newGet', { status: 201, text: ok.text }, 'ok', []],
    ['newGet', { status: 500 }, 'status', []],
    ['newGet', { status: 403 }, 'expired', []],
    ['newGet', 'silence', 'timeout', six],
    ['newPostJson', 'failure', 'unreachable', six],
    ['newPostJson', refused, 'refused', [error0]],
    ['get', ok, 'ok', [error0]],
    ['get', refused, 'refused', [error0]],
    ['get', { status: 200, text: '<html>' }, 'unreadable', [error1]],
    ['get', { status: 403 }, 'expired', [expired, error1]],
    ['get', 'silence', 'timeout', [error1]],
    ['postJson', { status: 201, text: ok.text }, 'ok', []],
    ['postJson', { status: 403 }, 'expired', [expired]],
    ['postJson', 'silence', 'timeout', []],
    ['put', { status: 500 }, 'status', []],
    ['put', { status: 403 }, 'expired', [expired]],
    ['put', 'failure', 'unreachable', []],
    ['delete', ok, 'ok', []],
    ['delete', { status: 500 }, 'status', []],
  ])('%s, answered with %j, ends as "%s"', async (send, given, reason, told) => {
    answer = given;
    expect(reasonOf(await ending(HttpUtil[send](url('v3/homeScene'), (/get/i.test(send) ? undefined : {}) as never)))).toBe(reason);
    expect(emitted).toEqual(told);
  });

  test('a failed request returns an error text for the user', async () => {
    answer = refused;
    expect(await ending(HttpUtil.newPut(url('v3/homeGroup'), {}))).toMatchObject({ error: 'no such room' });
    answer = 'silence';
    expect(await ending(HttpUtil.newPut(url('v3/homeGroup'), {}))).toMatchObject({ error: 'Please check the network!' });
  });
});

test.each([[200, []], [403, ['token_out_time 0']]])('if another service rejects the session, the status of the account service decides: %i', async (status, told) => {
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_IN;
  const end = events.on('token_out_time', () => void (session.hasExpired = true));
  jest.mocked(fetch).mockImplementation(async address => new Response('{}', { status: address === AppGlobals.GET_HOME_LIST ? status : 403 }));
  await ending(Promise.all([ajax('/x'), ajax('/y'), HttpUtil.newPut(url('v3/homeGroup'), {})]));
  expect(emitted).toEqual(told);
  end();
  session.begin();
  AppGlobals.LOGIN_STATUS = LoginStatus.LOGGED_OUT;
});

test('failures of other services, or without a known gateway, don\'t mark the cloud as offline', async () => {
  answer = { status: 500 };
  await ending(HttpUtil.get(AppGlobals.GET_OTA));
  await ending(HttpUtil.newGet(AppGlobals.PID_CID_URL));
  await ending(HttpUtil.newGet('http://192.168.1.9:9090/scene/config'));
  await ending(HttpUtil.newGet('http://192.168.1.77:8098/api-gateway-mqtt/v1/meshS/numberS'));
  AppGlobals.HOMEKIT_IP = '';
  await ending(HttpUtil.newGet(url('v3/homeScene')));
  expect([sent.length, emitted]).toEqual([25, []]);
});

test('the geocoding service has its own success field, and its errors don\'t mark the cloud as offline', async () => {
  answer = { status: 200, text: '{"info":"OK"}' };
  expect(await ending(HttpUtil.get(`${AppGlobals.GET_LOCATION}location=1,2`))).toEqual({ ok: true, reply: { info: 'OK' } });
  answer = { status: 403 };
  expect(await ending(HttpUtil.get(`${AppGlobals.SEARCH_URL}address=x`))).toMatchObject({ ok: false });
  expect(emitted).toEqual([]);
});

describe('the session token', () => {
  const login = () => url('api/login/v2');

  test.each([
    ['the older service', () => url('api/home/v1'), 'token-1'],
    ['the newer service', () => `${settings.baseUrlNewV5}/api-home/v5/homes`, 'token-1'],
    ['log-in', login, undefined],
    ['a gateway', () => 'http://192.168.1.9:8098/api-gateway-mqtt/v1/meshS/numberS', undefined],
    ['a public service', () => `${AppGlobals.GET_LOCATION}location=1,2`, undefined],
    ['a host that only begins like the cloud', () => `${settings.baseUrlNewV5}80.example/x`, undefined],
  ])('is only sent to the cloud\'s own services: %s', async (_, address, token) => {
    await ending(HttpUtil.newGet(address()));
    expect(sent[0].headers['Skyfern-Id']).toBe(token);
  });

  test('is read again for each retry', async () => {
    answer = 'failure';
    const request = HttpUtil.newGet(url('v3/homeScene'));
    await jest.advanceTimersByTimeAsync(1000);
    AppGlobals.SKYFERN_ID = encrypt('token-2');
    await ending(request);
    expect(sent.map(({ headers }) => headers['Skyfern-Id'])).toEqual(['token-1', ...Array<string>(5).fill('token-2')]);
  });

  test.each<[string, Answer, string]>([
    ['accepted', { ...ok, headers: { 'skyfern-id': 'token-2' } }, 'token-2'],
    ['rejected', { ...refused, headers: { 'skyfern-id': 'token-2' } }, 'token-1'],
    ['accepted without a token', ok, 'token-1'],
  ])('is only replaced by an accepted log-in that contains one: %s', async (_, given, token) => {
    answer = given;
    ConfigStore.putValue('token', AppGlobals.SKYFERN_ID);
    await ending(HttpUtil.postJson(login(), {}));
    expect([sessionToken(), ConfigStore.getValue('token')]).toEqual([token, AppGlobals.SKYFERN_ID]);
    expect(ConfigStore.getValue('token')).not.toContain(token);
  });
});

test.each<[string, Answer]>([['an answer', ok], ['an expired session', { status: 403 }]])('after a change of account, %s for the previous one is ignored', async (_, given) => {
  answer = given;
  const request = HttpUtil.get(url('api/home/v1'));
  AppGlobals.SKYFERN_ID = encrypt('token-2');
  expect(await ending(request)).toMatchObject({ reason: 'expired' });
  expect(emitted.filter(event => !event.startsWith('network_error'))).toEqual([]);
});

test('request bodies contain the ids of home and mesh where the service expects them', async () => {
  const body = { name: 'Study' };
  await ending(HttpUtil.newPostJson(url('v3/homeGroup'), body));
  await ending(HttpUtil.newPostJson(AppGlobals.APP_INFO, { name: 'x' }));
  await ending(HttpUtil.newPostJson(url('v3/homeLocationMesh'), { name: 'x' }));
  await ending(HttpUtil.postJson(AppGlobals.HOME_LOCK, { other: 1 }));
  expect(sent.map(({ body: text }) => JSON.parse(text!))).toEqual([
    { name: 'Study', homeUid: 'home', meshId: '7' }, { name: 'x' }, { name: 'x' }, { homeUid: 'home', seconds: 17, loginDeviceUid: '' },
  ]);
  expect(body).toEqual({ name: 'Study', homeUid: 'home', meshId: '7' });
});

test('an accepted answer that lacks its list leaves the homes and the role as they are', async () => {
  const homes = [{ uuid: 'home', name: 'Home', homes: [] }];
  Object.assign(AppGlobals, { HOME_LIST: homes, AUTHORITY: 'owner' });
  answer = { status: 200, text: '{"result":true,"body":null}' };
  await ending(Promise.all([HttpUtil.getHomeList(), HttpUtil.getLoginAuthority()]));
  expect([AppGlobals.HOME_LIST, AppGlobals.AUTHORITY, emitted.includes('home_list 0')]).toEqual([homes, 'owner', false]);
  answer = { status: 200, text: '{"result":true,"body":[{"uuid":"new","name":"New"}]}' };
  await ending(HttpUtil.getHomeList());
  expect([AppGlobals.HOME_LIST, readJson('homeList')]).toEqual([[{ uuid: 'new', name: 'New', homes: [] }], AppGlobals.HOME_LIST]);
});

describe('details of the current home', () => {
  const ask = () => ending(HttpUtil.get(AppGlobals.GET_HOME_DETAILS + AppGlobals.UUID));
  const local = { data: [{ uuid: 'other' }, { uuid: 'home' }] };

  beforeEach(() => ConfigStore.putValue('data', JSON.stringify(local)));

  test('replace the local document', async () => {
    answer = { status: 200, text: JSON.stringify({ result: true, body: { config: '{"uuid":"","name":"Lakeside"}', version: 3 } }) };
    await ask();
    expect([readJson('data'), AppGlobals.VERSION]).toEqual([{ data: [{ uuid: 'home', name: 'Lakeside' }] }, 3]);
    expect(emitted).toContain('sync_server_data 0');
  });

  test('that can\'t be parsed leave the local document unchanged', async () => {
    answer = { status: 200, text: '{"result":true,"body":{"config":"{"}}' };
    await ask();
    expect(readJson('data')).toEqual(local);
  });

  test('of a deleted home remove it from the phone', async () => {
    answer = { status: 200, text: '{"result":false,"error":"home not found"}' };
    await ask();
    expect([readJson('data'), AppGlobals.NET_INDEX, emitted]).toEqual([{ data: [{ uuid: 'other' }] }, 1, ['network_error 0', 'create 5']]);
    await ask();
    expect([AppGlobals.NET_INDEX, emitted.length]).toEqual([-1, 3]);
  });
});

test.each([
  ['no product', [], false, [1]],
  ['a product', [{ productId: 2 }], true, [2]],
])('only a catalogue with products replaces the stored one: %s', async (_, productInfoS, hasCome, products) => {
  writeJson('apperance', [{ productId: 1 } as never]);
  answer = { status: 200, text: JSON.stringify({ productInfoS }) };
  expect(await ending(HttpUtil.getCidPidInfo())).toBe(hasCome);
  expect(readJson('apperance')?.map(({ productId }) => productId)).toEqual(products);
});

describe('a promise-based request', () => {
  test('puts the data into the query or the body, depending on the method', async () => {
    const data = { name: 'a b&c', sort: 2, left: undefined };
    await ending(ApiRequest.get('/api-home/v5/homes', { data }));
    await ending(ApiRequest.delete('api-home/v5/homes', { data, baseURL: 'http://192.168.1.9:8100/' }));
    await ending(ApiRequest.put('/x', {}, { data }));
    await ending(ApiRequest.post('/x', { data: { second: 1 } }));
    expect(sent.map(({ method, address, body }) => [method, address, body])).toEqual([
      ['GET', `${settings.baseUrlNew}/api-home/v5/homes?name=a%20b%26c&sort=2`, undefined],
      ['DELETE', 'http://192.168.1.9:8100/api-home/v5/homes?name=a%20b%26c&sort=2', undefined],
      ['PUT', `${settings.baseUrlNew}/x`, '{"name":"a b&c","sort":2}'],
      ['POST', `${settings.baseUrlNew}/x`, '{"second":1}'],
    ]);
  });

  test('returns an error text after five attempts, and emits no event', async () => {
    answer = 'silence';
    expect(await ending(ajax('/x'))).toEqual({ error: 'Please check the network!', failure: 'timeout' });
    answer = { status: 403 };
    expect(await ending(ajax('/x'))).toMatchObject({ failure: 'expired' });
    expect([sent.length, emitted]).toEqual([10, []]);
  });

  test('isn\'t given up while it waits for earlier ones, as phones and browsers only send a few at the same time', async () => {
    let count = 0;
    globalThis.fetch = jest.fn((_, { signal }: RequestInit) => new Promise((resolve, reject) => {
      setTimeout(() => resolve({ status: 200, text: async () => '{}', headers: { get: () => null } }), 8000 * ++count);
      signal!.addEventListener('abort', () => reject(new Error('aborted')));
    })) as never;
    const requests = Promise.all(['/x', '/y', '/z'].map(path => ajax(path)));
    await jest.advanceTimersByTimeAsync(24_000);
    expect([await requests, count]).toEqual([[{}, {}, {}], 3]);
  });

  test('is not sent for the home of a visitor, which has no uid', async () => {
    expect(await HomeApiV5Table.advanceSceneDetailGetByParam({ homeUid: '' })).toMatchObject({ failure: 'demo' });
    expect(sent).toEqual([]);
  });
});

describe('the virtual experience', () => {
  beforeEach(() => Object.assign(AppGlobals, { UUID: '1111', MESH_DEMO: 1 }));

  test('sends no requests about its home or gateway', async () => {
    const v5 = settings.baseUrlNewV5;
    const outcomes = [
      await HttpUtil.newPut(url('v3/homeGroup'), {}),
      await HttpUtil.get(AppGlobals.GET_HOME_DETAILS + AppGlobals.UUID),
      await HttpUtil.postJson(AppGlobals.HOME_LOCK, {}),
      await HttpUtil.delete(`${AppGlobals.DELETE_DEVICE}AA:BB:CC:DD:EE:FF`),
      await HttpUtil.gateWayGet('http://192.168.1.9:9090/scene/config'),
    ];
    expect(outcomes.map(reasonOf)).toEqual(Array(5).fill('demo'));
    expect(await ajax('/api-home/v5/homes/1111/groups', { baseURL: v5 })).toMatchObject({ failure: 'demo' });
    expect([sent, emitted]).toEqual([[], []]);
  });

  test.each([
    ['log-in', () => url('api/login/v2')],
    ['account', () => url('api/customer/v1/detail')],
    ['share code', () => `${AppGlobals.GET_SHARE}abc`],
    ['catalogue', () => AppGlobals.PID_CID_URL],
    ['list of homes', () => AppGlobals.GET_HOME_LIST],
    ['verification code', () => `${settings.baseUrlNewV5}/api/v1/captchas/captcha`],
  ])('still sends requests for: %s', async (_, address) => {
    await ending(HttpUtil.postJson(address(), {}));
    expect(sent).toHaveLength(1);
  });
});

test('equal GET requests share a response, but not with a request from before a change', async () => {
  const read = () => HttpUtil.get(url('api/home/v1'));
  const requests: Promise<unknown>[] = [read(), read(), HttpUtil.put(url('api/home/v1'), {}), read(), read()];
  forgetReads();
  requests.push(read());
  await ending(Promise.all(requests));
  expect(sent.map(({ method }) => method)).toEqual(['GET', 'PUT', 'GET', 'GET']);
});

test('a request that is sent again while the first one hangs gets a response of its own', async () => {
  const read = () => HttpUtil.get(url('api/home/v1'));
  answer = 'silence';
  void read();
  await jest.advanceTimersByTimeAsync(5000);
  answer = ok;
  expect([(await ending(read())).ok, sent.length]).toEqual([true, 2]);
});

describe('requests to the gateway on the LAN', () => {
  const scenes = 'http://192.168.1.9:9090/scene/config';
  const music = 'http://192.168.1.9:9090/3rd/harluneMusic/status';

  test.each<[string, 'gateWayGet' | 'gateWayPut', string, Answer, boolean, boolean]>([
    ['an answer', 'gateWayGet', scenes, ok, false, true],
    ['an error status', 'gateWayGet', scenes, { status: 404 }, false, true],
    ['an error status after a write', 'gateWayPut', scenes, { status: 404 }, false, false],
    ['no answer', 'gateWayGet', scenes, 'silence', true, false],
    ['no answer after a write', 'gateWayPut', scenes, 'silence', true, false],
    ['an answer that isn\'t JSON', 'gateWayGet', scenes, { status: 200, text: 'x' }, true, false],
    ['no answer from an optional service', 'gateWayGet', music, 'silence', true, true],
    ['no answer from an optional service of a home', 'gateWayGet', `${music}?homeUid=home`, 'silence', true, true],
  ])('show whether it is reachable: %s', async (_, name, address, given, before, after) => {
    answer = given;
    RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = before;
    await ending(HttpUtil[name](address, ''));
    expect([RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY, sent.length, emitted]).toEqual([after, 1, []]);
  });

  test('use the port that is configured in place of the usual one', async () => {
    settings.lanPorts = { 9090: '41000' };
    await ending(HttpUtil.gateWayGet('http:192.168.1.9:9090/ota/status'));
    expect(sent[0].address).toBe('http://192.168.1.9:41000/ota/status');
    settings.lanPorts = {};
  });
});
