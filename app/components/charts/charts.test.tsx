import { act, render, screen } from '@testing-library/react-native';
import { CIE1931_BOUNDS } from '../CIE1931/CIE1931Util';
import { TouchArea, type TouchAreaProps } from '../TouchArea';
import { BlackBodyChart } from './BlackBodyChart';
import { chromaticityAt, CIE1931Chart } from './CIE1931Chart';

/** A finger on the chart, relative to its width and height. */
const finger = (step: 'onMove' | 'onRelease', x: number, y = 0.5) => act(() => (screen.UNSAFE_getByType(TouchArea).props as TouchAreaProps)[step]({ x, y }));
const value = () => (screen.UNSAFE_getByType(TouchArea).props as TouchAreaProps).value;

test.each([
  ['above the visible colours', { x: 100, y: 0 }, 0],
  ['below the visible colours', { x: 150, y: 269 }, 1],
])('a finger %s gets the colour straight under or over it', (_, place, bound) => {
  const { x, y } = chromaticityAt(place);
  expect(y).toBe(CIE1931_BOUNDS(x.toFixed(4))![bound]);
});

test('a colour that no lamp can show is moved into the triangle of those that lamps can', () => {
  render(<CIE1931Chart name="xyY" onMove={jest.fn()} onRelease={jest.fn()} />);
  // x 0.02, y 0.40
  finger('onMove', 0.091, 0.545);
  expect(value()).toBe('x 0.12, y 0.70');
});

test('a drag shows the white in steps of 10 K, and sends each step of 50 K once', () => {
  const [onMove, onRelease] = [jest.fn(), jest.fn()];
  render(<BlackBodyChart name="CCT" kelvin={3000} min={1800} max={6400} onMove={onMove} onRelease={onRelease} />);
  const seen = [0.478, 0.479, 0.48, 0.481].map(x => {
    finger('onMove', x);
    return value();
  });
  finger('onRelease', 0.481);
  expect([seen, onMove.mock.calls.flat(), onRelease.mock.calls.flat()]).toEqual([['2740 K', '2730 K', '2730 K', '2720 K'], [2750, 2700], [2700]]);
  finger('onRelease', 0);
  finger('onRelease', 1);
  expect(onRelease.mock.calls.slice(1)).toEqual([[6400], [1800]]);
});
