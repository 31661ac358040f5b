import { AppGlobals } from '../../core/AppGlobals';
import { loadProducts } from '../devices/PidCidCache';
import { bridge, joinMesh, LAMP, unit } from './fakeMesh';
import { lightnessRangeSet, readLightnessRange } from './lamps';

const COMPANY = 32771;
const LIMITED = 69;

beforeAll(() => loadProducts(AppGlobals.APPERANCE));
beforeEach(() => joinMesh([unit({})]));

test.each([
  ['a lamp without a driver', 8, 0],
  ['a driver at its full current', LIMITED, 300],
  ['one whose current has a known share of its power', LIMITED, 150],
  ['one whose current has none', LIMITED, 120],
  ['one that has not told its current', LIMITED, 0],
])('%s tells every range as it was set', (_, pid, current) => {
  const driver = [pid, current, 300, COMPANY] as const;
  for (let max = 0; max <= 100; max++) {
    const range = { min: Math.trunc(max / 2), max };
    lightnessRangeSet(LAMP, 0, range.min, range.max, ...driver);
    const [told] = bridge.sent().map(([, , , least, most]) => ({ min: Number(least), max: Number(most) }));
    expect(readLightnessRange(told, ...driver)).toEqual(range);
  }
});

test('what is on shows at least 1 %, and no range goes beyond the whole', () => {
  expect([readLightnessRange({ min: 0, max: 600 }, 8, 0, 0, COMPANY), readLightnessRange({ min: 0, max: 65535 }, LIMITED, 150, 300, COMPANY)])
    .toEqual([{ min: 0, max: 1 }, { min: 0, max: 100 }]);
});
