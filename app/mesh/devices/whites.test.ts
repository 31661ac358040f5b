import { COMPANY, product, useProducts } from './catalogue.fixture';
import { productOfGroup } from './lampProduct';
import { whiteOf } from './whites';

const LIGHT = 1984;
const kelvin = (min: number, max: number, step: number) => ({ light: { colorTemperatureMode: [min, max, step] } });
const [PERCENT, KELVIN, PELLARD, PELLARD_OF_A_RANGE, KORRANT, RUVERIZ, FINE] = [37, 137, 120, 121, 129, 191, 8195];

beforeAll(() => useProducts(
  product(PERCENT, LIGHT, [4]), product(KELVIN, LIGHT, [4], kelvin(2700, 6500, 100)), product(PELLARD, LIGHT, [4, 5], { light: { layout: 'ctlUseXY1' } }),
  product(PELLARD_OF_A_RANGE, LIGHT, [4, 5], { light: { layout: 'ctlUseXY1', colorTemperatureMode: [1800, 8000, 50] } }),
  product(KORRANT, LIGHT, [4]), product(RUVERIZ, LIGHT, [4]), product(FINE, LIGHT, [4], kelvin(1800, 12000, 50)), product(1, LIGHT, [3]),
));

test.each<[what: string, pid: number, raw: number, shown: number, sent?: number]>([
  ['percent', PERCENT, 32750, 50], ['100 percent', PERCENT, 65535, 100],
  ['kelvin within the range', KELVIN, 22419, 4000], ['the first kelvin step above the minimum', KELVIN, 1, 2800, 1724],
  ['quarter kelvins', FINE, 8000, 3000], ['quarter kelvins, rounded to tens', PELLARD, 6820, 2710, 6840], ['not below the minimum of the lamp', PELLARD, 0, 1000],
  ['not above the maximum of the lamp', PELLARD_OF_A_RANGE, 65535, 8000, 28000],
  ['steps of a partner lamp', KORRANT, 37602, 35], ['the first step of a partner lamp', KORRANT, 0, 1], ['a white just above that step', KORRANT, 500, 1, 0], ['steps of the other partner\'s lamp', RUVERIZ, 65535, 61],
])('a white value is converted both ways: %s', (_, pid, raw, shown, sent = raw) => {
  const white = whiteOf(pid, COMPANY);
  expect([white.shown(raw), white.raw(shown)]).toEqual([shown, sent]);
});

test.each<[pid: number, raw: number, shown: number, sent?: number]>([
  [PELLARD, 65436, -50, -100], [PELLARD, 200, 100], [PELLARD, 32767, 200, 400], [KORRANT, 26214, 2], [KORRANT, 65535, 5], [RUVERIZ, 65535, 5], [RUVERIZ, 0, 1],
])('product %i shows the Duv %i as %i', (pid, raw, shown, sent = raw) => {
  const duv = whiteOf(pid, COMPANY).duv!;
  expect([duv.shown(raw), duv.raw(shown)]).toEqual([shown, sent]);
});

test('a group is controlled as its lamps when all are of one class, else as an ordinary lamp', () => {
  const of = (...pids: number[]) => productOfGroup(pids.map(pid => ({ pid, cid: COMPANY }))).pid;
  expect([of(KORRANT, RUVERIZ), of(KORRANT, KELVIN), of(KELVIN, FINE), of(KELVIN, 1, KORRANT)]).toEqual([KORRANT, 0, KELVIN, 1]);
});
