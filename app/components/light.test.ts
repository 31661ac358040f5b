import { AppGlobals } from '../core/AppGlobals';
import { colourOf } from '../mesh/devices/colourOf';
import { loadProducts } from '../mesh/devices/PidCidCache';
import { shades } from './light';

beforeAll(() => loadProducts(AppGlobals.APPERANCE));

const lamp = { apperanceType: 'light' as const, isHsl: false, isCtl: false, hue: 0, saturation: 0, temperature: 0, pid: 37, cid: 32771 };
const colourful = { ...lamp, isHsl: true, isCtl: true, pid: 45, saturation: 65535 };

test.each([
  ['a dimmer, which has none', lamp, undefined],
  ['warm white', { ...lamp, isCtl: true }, '#ffb86b'],
  ['cool white', { ...lamp, isCtl: true, temperature: 65535 }, '#d5e5ff'],
  ['a hue', { ...colourful, hue: 43690 }, '#4040ff'],
  ['red in a scene', { ...colourful, temperature: -1 }, '#ff4040'],
  ['white in a scene', { ...colourful, hue: -1 }, '#ffb86b'],
  ['white after a hue', { ...colourful, hue: 43690, functionId: AppGlobals.QX_PROFILE_FUNCTION_ID_CTL }, '#ffb86b'],
])('the displayed colour is right for %s', (_, unit, colour) => {
  expect(colourOf(unit)).toBe(colour);
});

const luminance = (parts: number[]) => parts.map(part => part / 255).map(part => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4)).reduce((sum, part, i) => sum + part * [0.2126, 0.7152, 0.0722][i], 0);

test('dark text is readable on every light colour', () => {
  const colours = ['#ffffff', ...Array.from({ length: 36 }, (_, i) => colourOf({ ...colourful, hue: 1 + i * 1820 })!)];
  // The last colour is the border.
  const grounds = colours.flatMap(colour => [1, 100].flatMap(level => shades({ isLit: true, level, colours: [colour] }).slice(0, -1)));
  const contrasts = grounds.map(ground => (0.05 + luminance(ground.match(/\d+/g)!.map(Number))) / (0.05 + luminance([16, 20, 24])));
  expect(Math.min(...contrasts)).toBeGreaterThan(4.5);
});
