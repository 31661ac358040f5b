import { gatewayBaudRate, gatewayBroker, gatewayConnection, gatewayHome, gatewayModule, gatewayWifi } from './gateways';

const text = (value: string) => [Buffer.byteLength(value), ...Buffer.from(value)];

test.each<[string, number[], number[]]>([
  ['Wi-Fi, whose name is counted in bytes', gatewayWifi.set({ ssid: 'Café', password: 'secret' }), [0, 5, 67, 97, 102, 0xc3, 0xa9, ...text('secret')]],
  ['its broker', gatewayBroker.set({ host: 'broker', port: '1444' }), [6, ...text('broker'), ...text('1444')]],
  ['no broker', gatewayBroker.set({ host: '', port: '' }), [6, 0, 0]],
  ['no home', gatewayHome.set({ homeUid: '' }), [10, 0]],
  ['its serial port', gatewayBaudRate.set({ baudRate: 916_000 }), [79, 0x20, 0xfa, 0x0d, 0]],
])('a gateway is told %s', (_, made, expected) => expect(made).toEqual(expected));

test('a gateway tells a value, or whether it has taken one', () => {
  const told = [9, ...text('broker'), ...text('1444')];
  expect(gatewayBroker.read(told)?.value).toEqual({ host: 'broker', port: '1444' });
  expect(gatewayBroker.read(told.slice(0, -1))).toBeUndefined();
  expect(gatewayModule.read([15, 0xba, 0xf1, 1, 5])?.value).toEqual({ appId: 61882, versionMajor: 1, versionMinor: 5 });
  expect([[25, 0], [25, 1], [21, 1], [25]].map(gatewayConnection.verdict)).toEqual([true, false, undefined, undefined]);
});
