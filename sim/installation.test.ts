import { connect } from 'node:net';
import { WebSocket } from 'ws';
import { startInstallation, type RunningInstallation } from './start';

/** An installation that runs for weeks must cope with closed pages, incomplete messages and outdated clients. */

let running: RunningInstallation;

beforeEach(async () => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  running = await startInstallation({ paceMs: 1 });
});

/** Sends these bytes and hangs up. */
const sendAndLeave = (text: string) => new Promise<void>(resolve => {
  const socket = connect(Number(new URL(running.installation.url).port), 'localhost', () => socket.write(text, () => setTimeout(() => socket.destroy(), 20)));
  socket.on('error', () => {});
  socket.on('close', () => resolve());
});

test('invalid messages don\'t stop the installation, and a request that fails is answered', async () => {
  const { installation, broker } = running;
  await sendAndLeave('POST /cloud/api/login/v2 HTTP/1.1\r\nHost: x\r\nContent-Length: 99\r\n\r\n{');
  await sendAndLeave('GET // HTTP/1.1\r\nHost: x\r\n\r\n');
  expect((await fetch(`${installation.url}/sim/mesh/device`, { method: 'POST', body: '{"btAddr":"none"}' })).status).toBe(500);

  const link = new WebSocket(`${installation.url.replace('http', 'ws')}/bridge`);
  await new Promise(resolve => link.once('open', resolve));
  const answered = new Promise(resolve => link.once('message', text => resolve(JSON.parse(String(text)))));
  link.send('nonsense');
  link.send('{"call":"scanDevice","values":[]}');
  expect(await answered).toMatchObject({ event: 'onDiscoverableDeviceFound' });
  broker.broker.publish({ cmd: 'publish', topic: 'server/lakeside/RX', payload: 'nonsense', qos: 0, retain: false, dup: false }, () => {});
  const failures = () => installation.log.filter(({ what }) => what.endsWith('failed')).map(({ at }) => at);
  while (!failures().includes('gateway')) await new Promise(resolve => setTimeout(resolve, 2));
  expect(failures()).toEqual(['page', 'page', 'bridge', 'gateway']);
  await installation.stop();
});

test('the installation stops even if a connected client never sends anything', async () => {
  const silent = connect(running.broker.door.port, 'localhost');
  silent.on('error', () => {});
  await new Promise(resolve => silent.once('connect', resolve));
  await running.installation.stop();
});

test('the log of the installation is limited in length', async () => {
  const { installation } = running;
  for (let i = 0; i < 50_000; i++) installation.record('test', String(i));
  expect(installation.log.length).toBeLessThanOrEqual(20_000);
  expect(installation.log[installation.log.length - 1].what).toBe('49999');
  await installation.stop();
});
