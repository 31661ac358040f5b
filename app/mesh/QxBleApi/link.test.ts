import { settings } from '../../core/settings';
import { linkedBridge } from './link';

class FakeSocket {
  static opened: FakeSocket[] = [];
  sent: string[] = [];
  onopen = () => {};
  onclose = () => {};
  onmessage: (message: { data: string }) => void = () => {};

  constructor() {
    FakeSocket.opened.push(this);
  }

  send(text: string) {
    this.sent.push(text);
  }
}

const heard: unknown[][] = [];
const sentNames = (socket: FakeSocket) => socket.sent.map(text => (JSON.parse(text) as { call: string }).call);

beforeEach(() => {
  jest.useFakeTimers();
  Object.defineProperty(globalThis, 'WebSocket', { configurable: true, value: FakeSocket });
});

test.each([
  ['ios', 0, false],
  ['android', -1, true],
] as const)('the simulated %s phone returns %p for HomeKit and %p for NFC', (platform, homekit, nfc) => {
  Object.assign(settings, { platform, hasHomekit: true, hasNfc: true });
  const bridge = linkedBridge('ws://home/bridge')(() => {});
  expect([bridge.call('homekitAuth', []), bridge.call('startSTNFC', [])]).toEqual([homekit, nfc]);
  FakeSocket.opened = [];
});

test('bridge calls wait until the link opens, fail once it is lost, and a new link is reported', () => {
  const bridge = linkedBridge('ws://home/bridge')((event, payload) => heard.push([event, payload]));
  const [first] = FakeSocket.opened;
  bridge.call('qxBleInit', []);
  first.onopen();
  bridge.call('allDevices', []);
  expect(sentNames(first)).toEqual(['qxBleInit', 'allDevices']);

  first.onmessage({ data: JSON.stringify({ event: 'allDevices', payload: [{ btAddrStr: 'AA:00', vAddr: [1, 2, 3, 4] }] }) });
  expect(bridge.call('getVirtualAddr', ['AA:00'])).toEqual([1, 2, 3, 4]);
  expect(bridge.call('sendPacket', [[1], 0, false, '', ''])).toBe(0);

  first.onclose();
  expect(bridge.call('sendPacket', [[1], 0, false, '', ''])).not.toBe(0);
  jest.advanceTimersByTime(1000);
  const [, second] = FakeSocket.opened;
  second.onopen();
  expect(second.sent).toEqual([]);
  expect(heard.slice(1)).toEqual([['onMeshStatus', 0], ['onServiceConnected', undefined]]);
});
