import type { UnitTile } from '../../lights/tiles/types';
import { nearestFirst } from './nearest';

test.each<[string, [string, number][], string]>([
  ['by the average, truncated to whole dBm', [['C', -70], ['A', -60], ['B', -60], ['A', -61], ['C', -40]], 'C0 A0 B0 A1 D0'],
  ['lamps without a signal last, but before very weak ones', [['D', -99], ['A', -101]], 'D0 A1 B0 C0 A0'],
  ['in the given order without any signal', [], 'A0 A1 B0 C0 D0'],
])('lamps are sorted by signal strength: %s', (_, heard, order) => {
  const lamps = ['A0', 'A1', 'B0', 'C0', 'D0'].map(uid => ({ uid, controlId: uid[0] }) as UnitTile);
  expect(nearestFirst(lamps, heard.map(([btAddr, rssi]) => ({ btAddr, rssi }))).map(({ uid }) => uid).join(' ')).toBe(order);
});
