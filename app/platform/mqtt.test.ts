import { EventEmitter } from 'node:events';
import { mqtt } from './mqtt';

const mockClient = Object.assign(new EventEmitter(), { connected: true, end: () => {}, sendPing: jest.fn(), stream: { destroy: jest.fn() } });
const mockLibrary = { isThere: false, connected: 0 };
jest.mock('mqtt', () => {
  if (!mockLibrary.isThere) throw new Error('offline');
  return { connect: () => (mockLibrary.connected++, mockClient) };
});

test('loading the MQTT library is retried until the connection is closed', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation();
  const lost = jest.fn();
  const handlers = { connected: () => {}, lost, message: () => {} };
  const connection = mqtt.connect('ws://home/mqtt', '', handlers);
  const closed = mqtt.connect('ws://home/mqtt', '', handlers);
  await jest.advanceTimersByTimeAsync(mqtt.patienceMs);
  expect(lost).toHaveBeenCalledTimes(2);
  closed.close();

  mockLibrary.isThere = true;
  await jest.advanceTimersByTimeAsync(mqtt.reconnectMs + mqtt.patienceMs);
  expect([mockLibrary.connected, connection.isConnected, lost.mock.calls.length]).toEqual([1, true, 2]);
  connection.close();
  jest.useRealTimers();
});

test('a slow MQTT connection is kept, and one without answers is dropped, sooner after the app was away', async () => {
  jest.useFakeTimers();
  mockLibrary.isThere = true;
  const connection = mqtt.connect('ws://home/mqtt', '', { connected: () => {}, lost: () => {}, message: () => {} });
  await jest.advanceTimersByTimeAsync(mqtt.patienceMs);
  mockClient.emit('connect');
  const { destroy } = mockClient.stream;
  mockClient.sendPing.mockImplementation(() => setTimeout(() => mockClient.emit('packetreceive'), 12_000));
  await jest.advanceTimersByTimeAsync(120_000);
  expect(destroy).not.toHaveBeenCalled();

  mockClient.sendPing.mockReset();
  await jest.advanceTimersByTimeAsync(40_000);
  expect(destroy).toHaveBeenCalled();
  destroy.mockClear();
  connection.checkConnection();
  await jest.advanceTimersByTimeAsync(mqtt.checkMs);
  expect(destroy).toHaveBeenCalledTimes(1);
  connection.close();
  jest.useRealTimers();
});
