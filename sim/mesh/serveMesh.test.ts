import { WebSocket } from 'ws';
import { lakeside } from '../data/homes';
import { Installation } from '../installation';
import { serveMesh } from './serveMesh';

const installation = new Installation();
const { btAddr } = lakeside.meshes[0].devices.find(({ name }) => name === 'Floor lamp')!;

beforeAll(async () => {
  serveMesh(installation, { paceMs: 1 });
  await installation.listen(0);
});

afterAll(() => installation.stop());

test('a browser reaches the devices by its link, and a test by HTTP', async () => {
  const link = new WebSocket(`${installation.url.replace('http', 'ws')}/bridge`);
  const heard = new Map<string, unknown>();
  let tellNext = () => {};
  link.on('message', text => {
    const { event, payload } = JSON.parse(String(text)) as { event: string; payload: unknown };
    heard.set(event, payload);
    tellNext();
  });
  const until = async (event: string) => {
    while (!heard.has(event)) await new Promise<void>(resolve => (tellNext = resolve));
    return heard.get(event);
  };
  const ask = (path: string, body: object) => fetch(`${installation.url}/sim/mesh/${path}`, { method: 'POST', body: JSON.stringify(body) });

  await new Promise(resolve => link.once('open', resolve));
  link.send(JSON.stringify({ call: 'switchNet', values: ['1001', '4711', 'Lakeside', true] }));
  expect(await until('deviceNum')).toBe(lakeside.meshes[0].devices.length - 1);
  await ask('device', { btAddr, shown: { level: 6550 } });
  expect(await until('onLevelStatus')).toMatchObject({ level: 6550, onoff: 1 });
  await ask('device', { btAddr, isShorted: true });
  expect(await until('onVendorDataReceived')).toMatchObject({ data: [64] });
  await ask('phone', { scanned: 'AABB' });
  expect(await until('onScanData')).toBe('AABB');
  expect(installation.log).toContainEqual({ at: 'bridge', what: 'switchNet', details: ['1001', '4711', 'Lakeside', true] });
});
