import { AppGlobals } from '../core/AppGlobals';
import { RemoteUtil } from '../mesh/transport/RemoteUtil';
import { gatewayLogs } from './gatewayLogs';

const credentials = { tmpSecretId: 'id', tmpSecretKey: 'key', token: 'token' };

test.each<[string, object, boolean, number]>([
  ['granted', credentials, true, 2],
  ['rejected', { error: 'busy' }, false, 0],
  ['incomplete', { ...credentials, token: '' }, false, 0],
])('gateway logs are only uploaded with complete credentials: %s', async (_, reply, isTold, uploads) => {
  Object.assign(AppGlobals, { UUID: 'home', HOMEKIT_IP: '192.168.1.20', MESH_DEMO: 0 });
  RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY = true;
  const fetched = jest.spyOn(globalThis, 'fetch').mockReset().mockImplementation(async address => new Response(JSON.stringify(String(address).endsWith('/stss') ? reply : {})));
  expect(await gatewayLogs.upload(['/root/a', '/root/b'])).toBe(isTold);
  const sent = fetched.mock.calls.filter(([address]) => String(address).includes('192.168.1.20'));
  expect(sent.map(([address, options]) => [address, JSON.parse(String(options?.body))])).toEqual(['/root/a', '/root/b'].slice(0, uploads).map(path => [
    'http://192.168.1.20:8100/api-log/v1/logs', { homeUid: 'home', secretId: 'id', secretKey: 'key', token: 'token', path },
  ]));
});
