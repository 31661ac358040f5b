import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { RadialGradient } from 'react-native-svg';
import { colourAt, ColourWheel, hexOf, placeOf } from './ColourWheel';
import { Dial } from './Dial';
import { angleOf, pointOn, valueAt } from './dialScale';
import { PanelFace } from './PanelFace';
import { StepRow } from './StepRow';
import { TouchArea } from './TouchArea';

test('a position on the colour wheel converts to its colour and back', () => {
  expect(['#ff0000', '#00ffff'].map((_, i) => hexOf(colourAt({ x: i === 0 ? 1 : 0, y: 0.5 })))).toEqual(['#ff0000', '#00ffff']);
  expect(colourAt({ x: 0.5, y: 0.5 }).saturation).toBe(0);
  for (const colour of [{ hue: 0, saturation: 65535 }, { hue: 20000, saturation: 30000 }, { hue: 60000, saturation: 60000 }]) {
    const { hue, saturation } = colourAt(placeOf(colour));
    expect([Math.abs(hue - colour.hue) <= 1, Math.abs(saturation - colour.saturation) <= 1]).toEqual([true, true]);
  }
});

test.each([
  ['a day with midnight at the bottom', { min: 0, max: 144 }, 72, [0, -1]],
  ['temperatures with a gap at the bottom', { min: 16, max: 30, step: 0.5, gap: 60 }, 23, [0, -1]],
])('each value has its position on the dial: %s', (_, scale, middle, top) => {
  const at = pointOn(angleOf(scale, middle));
  expect([Math.round(at.x), Math.round(at.y)].map(Math.abs)).toEqual(top.map(Math.abs));
  for (const value of [scale.min + 1, middle, scale.max - 1]) expect(valueAt(scale, pointOn(angleOf(scale, value)))).toBe(value);
});

test('a finger in the gap of a dial gets the nearer end', () => {
  const scale = { min: 16, max: 30, gap: 60 };
  expect([{ x: -0.1, y: 1 }, { x: 0.1, y: 1 }].map(point => valueAt(scale, point))).toEqual([16, 30]);
});

/** Touches in window coordinates. By now, the area of 100 by 100 has moved to `corner`. */
function touching(corner: { x: number; y: number }) {
  const area = screen.getByRole('slider');
  let mostRecentTimeStamp = 0;
  void act(() => area.props.onLayout({ nativeEvent: { layout: { x: 0, y: 0, width: 100, height: 100 } } }));
  return (step: 'start' | 'move' | 'end', ...places: [x: number, y: number][]) => {
    const touches = places.map(([pageX, pageY], identifier) => ({ identifier, pageX, pageY }));
    const [{ pageX, pageY }] = touches;
    const nativeEvent = { pageX, pageY, locationX: pageX - corner.x, locationY: pageY - corner.y, touches: step === 'end' ? [] : touches, changedTouches: touches };
    const event = { nativeEvent, touchHistory: { touchBank: [], numberActiveTouches: 0, mostRecentTimeStamp: ++mostRecentTimeStamp } };
    const { props } = area;
    if (step === 'start' && !props.onStartShouldSetResponder(event)) return false;
    void act(() => (step === 'start' ? props.onResponderGrant : step === 'move' ? props.onResponderMove : props.onResponderRelease)(event));
    return true;
  };
}

test('a touch is measured from the current position of its area, and only the first finger counts', () => {
  const onMove = jest.fn();
  const onRelease = jest.fn();
  render(<TouchArea name="Colour" value="" covers={({ x, y }) => x > 0.5 && y > 0.5} onMove={onMove} onRelease={onRelease} onStep={jest.fn()}>{null}</TouchArea>);
  const finger = touching({ x: 20, y: 300 });
  expect([finger('start', [40, 320]), finger('start', [100, 380])]).toEqual([false, true]);
  finger('move', [90, 370]);
  finger('move', [90, 370], [30, 310]);
  finger('move', [500, 370], [30, 310]);
  finger('end', [70, 350]);
  expect(onMove.mock.calls.flat()).toEqual([{ x: 0.8, y: 0.8 }, { x: 0.7, y: 0.7 }, { x: 0.7, y: 0.7 }, { x: 1, y: 0.7 }]);
  expect(onRelease.mock.calls).toEqual([[{ x: 0.5, y: 0.5 }]]);
});

test('a touch that is cancelled without coordinates ends at its last position', () => {
  const onRelease = jest.fn();
  render(<TouchArea name="Colour" value="" onMove={jest.fn()} onRelease={onRelease} onStep={jest.fn()}>{null}</TouchArea>);
  const finger = touching({ x: 0, y: 0 });
  finger('start', [40, 20]);
  const touches = [{ identifier: 0, pageX: undefined, pageY: undefined }];
  void act(() => screen.getByRole('slider').props.onResponderTerminate({ nativeEvent: { touches: [], changedTouches: touches }, touchHistory: { touchBank: [], numberActiveTouches: 0, mostRecentTimeStamp: 9 } }));
  expect(onRelease).toHaveBeenCalledWith({ x: 0.4, y: 0.2 });
});

test('a finger that goes on past the end of a dial stays at that end', () => {
  const onMove = jest.fn();
  const onRelease = jest.fn();
  render(<Dial size={100} min={16} max={30} gap={60} handles={[{ name: 'Heating', value: 29, text: '' }]} onMove={onMove} onRelease={onRelease} />);
  const finger = touching({ x: 0, y: 0 });
  // Touches next to the handle are left to the page.
  expect([finger('start', [18, 30]), finger('start', [82, 74])]).toEqual([false, true]);
  finger('move', [60, 95]);
  finger('move', [40, 95]);
  finger('move', [18, 74]);
  finger('end', [18, 74]);
  expect([onMove.mock.calls.at(-1), ...onRelease.mock.calls]).toEqual([[30, 0], [30, 0]]);
});

test('two colour wheels have different gradient ids', () => {
  render(<><ColourWheel name="Colour" onChange={jest.fn()} onRelease={jest.fn()} /><ColourWheel name="Light" onChange={jest.fn()} onRelease={jest.fn()} /></>);
  expect(new Set(screen.UNSAFE_getAllByType(RadialGradient).map(({ props }) => props.id)).size).toBe(2);
});

test('keys move around the colour wheel in whole numbers, as lamps expect', () => {
  const onRelease = jest.fn();
  render(<ColourWheel name="Colour" hue={65000} saturation={65000} onChange={jest.fn()} onRelease={onRelease} />);
  void act(() => screen.UNSAFE_getByType(TouchArea).props.onStep(1, -1));
  expect(onRelease).toHaveBeenCalledWith({ hue: 375, saturation: 64090 });
});

test('a held arrow button repeats, and a tap steps once', () => {
  jest.useFakeTimers();
  const onStep = jest.fn();
  render(<StepRow name="Delay" value="3 s" onStep={onStep} />);
  const arrow = screen.getByRole('button', { name: 'Delay +' });
  fireEvent(arrow, 'pressIn');
  fireEvent(arrow, 'pressOut');
  fireEvent.press(arrow);
  expect(onStep).toHaveBeenCalledTimes(1);
  fireEvent(arrow, 'pressIn');
  jest.advanceTimersByTime(620);
  fireEvent(arrow, 'pressOut');
  fireEvent.press(arrow);
  jest.advanceTimersByTime(1000);
  expect(onStep.mock.calls.slice(1)).toEqual([[1], [1], [1]]);
  jest.useRealTimers();
});

test('a held arrow button stops when its value is no longer known', () => {
  jest.useFakeTimers();
  const onStep = jest.fn();
  const { rerender } = render(<StepRow name="Delay" value="3 s" onStep={onStep} />);
  fireEvent(screen.getByRole('button', { name: 'Delay +' }), 'pressIn');
  rerender(<StepRow name="Delay" onStep={onStep} />);
  jest.advanceTimersByTime(2000);
  expect(onStep).not.toHaveBeenCalled();
  jest.useRealTimers();
});

test('only the keys of a panel can be pressed, and those without a name are labelled by number', () => {
  const onPress = jest.fn();
  render(<PanelFace rows={[[[{ name: '-' }, { button: 8 }], {}], [], [{ button: 11, name: 'All off' }]]} onPress={onPress} />);
  const keys = screen.getAllByRole('button');
  keys.forEach(key => fireEvent.press(key));
  expect([keys.map(key => key.props['aria-label'] ?? key.props.accessibilityLabel), onPress.mock.calls]).toEqual([['8', 'All off'], [[8], [11]]]);
});
