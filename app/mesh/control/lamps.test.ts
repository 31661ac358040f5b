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
  ['a driver whose current has a known share of the power', LIMITED, 150],
  ['a driver whose current has no known share of the power', LIMITED, 120],
  ['a driver that hasn\'t reported its current', LIMITED, 0],
])('every brightness range of %s reads back as it was set', (_, pid, current) => {
  const driver = [pid, current, 300, COMPANY] as const;
  for (let max = 0; max <= 100; max++) {
    const range = { min: Math.trunc(max / 2), max };
    lightnessRangeSet(LAMP, 0, range.min, range.max, ...driver);
    const [told] = bridge.sent().map(([, , , least, most]) => ({ min: Number(least), max: Number(most) }));
    expect(readLightnessRange(told, ...driver)).toEqual(range);
  }
});

test('the upper end of a brightness range is between 1 and 100 %', () => {
  expect([readLightnessRange({ min: 0, max: 600 }, 8, 0, 0, COMPANY), readLightnessRange({ min: 0, max: 65535 }, LIMITED, 150, 300, COMPANY)])
    .toEqual([{ min: 0, max: 1 }, { min: 0, max: 100 }]);
});
