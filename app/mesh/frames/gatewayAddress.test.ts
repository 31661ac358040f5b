import { currentAddresses, fixedAddresses, isFixed, isIpAddress } from './gatewayAddress';

test.each(['192.168.1.20', '0.0.0.0', '255.255.255.255'])('%s is an address', text => expect(isIpAddress(text)).toBe(true));
test.each(['', '192.168.1', '192.168.1.20.1', '192.168.1.300', '192.168..1', 'a.b.c.d', '1.2.3.-4', '1.2.3.4 ', '1e1.2.3.4'])('"%s" is no IP address', text => expect(isIpAddress(text)).toBe(false));

test('the router stands before the subnet mask', () => {
  const given = { ipAddress: '192.168.1.20', router: '192.168.1.1', subnetMask: '255.255.255.0' };
  const bytes = [192, 168, 1, 20, 192, 168, 1, 1, 255, 255, 255, 0];
  expect([fixedAddresses.make(given), fixedAddresses.read(bytes)]).toEqual([bytes, given]);
  // The bridge may report signed bytes.
  expect(currentAddresses.read([...bytes.map(byte => (byte << 24) >> 24), 0x1f, 5, 1])).toEqual({ ...given, port: 7941, networkType: [1] });
  expect(currentAddresses.read(bytes)).toBeUndefined();
  expect([isFixed(given), isFixed(fixedAddresses.read(new Array<number>(14).fill(0))!)]).toEqual([true, false]);
});
