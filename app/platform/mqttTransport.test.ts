import { Aedes } from 'aedes';
import type { connect as Connect } from 'mqtt';
import { readFileSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { NativeModules } from 'react-native';
import { isNameOf, transportFor } from './mqttTransport';
import { transportFor as webTransportFor } from './mqttTransport.web';

jest.mock('react-native-tcp-socket', () => ({ __esModule: true, default: jest.requireActual('node:net') }));

test('on a phone, the MQTT library connects to the broker over plain TCP', async () => {
  const broker = await Aedes.createBroker();
  const server = createServer(broker.handle).listen(0);
  const address = `mqtt://127.0.0.1:${(server.address() as AddressInfo).port}`;
  expect(transportFor(address)).toEqual({ url: address });

  NativeModules.TcpSockets = {};
  Object.defineProperty(globalThis, 'navigator', { value: { product: 'ReactNative' }, configurable: true });
  // What phones get is a script, not a module that Node could load.
  const script = readFileSync(join(__dirname, '../../node_modules/mqtt/dist/mqtt.js'), 'utf8');
  const { connect } = new Function(`${script}; return mqtt`)() as { connect: typeof Connect };
  const { url, ...transport } = transportFor(address);
  const client = connect(url, { ...transport, clientId: '', username: '', password: '' });
  client.on('connect', () => client.subscribe('/home/rx', () => client.publish('/home/rx', '181,7')));
  const heard = await new Promise(resolve => client.on('message', (topic, text) => resolve([topic, text.toString()])));
  expect(heard).toEqual(['/home/rx', '181,7']);

  client.end(true);
  server.close();
  broker.close();
});

test('a certificate counts for its own host only', () => {
  const names = ['cloud.lumeno.example', '*.lumeno.example', 'lumeno.example', '*.example', 'cloud.other.example', undefined];
  expect(names.map(name => isNameOf('cloud.lumeno.example', name))).toEqual([true, true, false, false, false, false]);
});

test('a browser connects to the broker over WebSocket', () => {
  expect(webTransportFor('mqtt://192.168.1.9:1883').url).toBe('ws://192.168.1.9:1883/mqtt');
  expect(webTransportFor('mqtts://broker.example:1443').url).toBe('wss://broker.example:1443/mqtt');
  expect(webTransportFor('ws://localhost:8080/mqtt').url).toBe('ws://localhost:8080/mqtt');
});
