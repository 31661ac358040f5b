import { gatewayBaudRate, gatewayBroker, gatewayConnection, gatewayHome, gatewayModule, gatewayWifi } from './gateways';

const text = (value: string) => [Buffer.byteLength(value), ...Buffer.from(value)];

test.each<[string, number[], number[]]>([
  ['the Wi-Fi name with its length in bytes', gatewayWifi.set({ ssid: 'Café', password: 'secret' }), [0, 5, 67, 97, 102, 0xc3, 0xa9, ...text('secret')]],
  ['the broker', gatewayBroker.set({ host: 'broker', port: '1444' }), [6, ...text('broker'), ...text('1444')]],
  ['no broker', gatewayBroker.set({ host: '', port: '' }), [6, 0, 0]],
  ['no home', gatewayHome.set({ homeUid: '' }), [10, 0]],
  ['the baud rate', gatewayBaudRate.set({ baudRate: 916_000 }), [79, 0x20, 0xfa, 0x0d, 0]],
])('the frame for a gateway contains %s', (_, made, expected) => expect(made).toEqual(expected));

test('a gateway answers with a value, or with whether it accepted one', () => {
  const told = [9, ...text('broker'), ...text('1444')];
  expect(gatewayBroker.read(told)?.value).toEqual({ host: 'broker', port: '1444' });
  expect(gatewayBroker.read(told.slice(0, -1))).toBeUndefined();
  expect(gatewayModule.read([15, 0xba, 0xf1, 1, 5])?.value).toEqual({ appId: 61882, versionMajor: 1, versionMinor: 5 });
  expect([[25, 0], [25, 1], [21, 1], [25]].map(gatewayConnection.verdict)).toEqual([true, false, undefined, undefined]);
});
