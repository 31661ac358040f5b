import { mqtt } from './mqtt';

const mockLibrary = { isThere: false, connected: 0 };
jest.mock('mqtt', () => {
  if (!mockLibrary.isThere) throw new Error('offline');
  const client = { on: () => {}, end: () => {}, connected: true };
  return { connect: () => (mockLibrary.connected++, client) };
});

test('a browser that cannot fetch the library tries again until the connection is closed', async () => {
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
