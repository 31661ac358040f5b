import { act, render, screen } from '@testing-library/react-native';
import { Dimensions, StyleSheet } from 'react-native';
import { LevelRow } from './LevelLine';
import { SlideRow } from './SlideRow';

test.each(['shows at once what it takes', 'says that it refuses'])('a rejected value moves the thumb back if the parent component %s', owner => {
  const onRelease = jest.fn(() => false);
  render(owner.startsWith('shows') ? <SlideRow name="Red" value={16} min={0} max={255} onRelease={onRelease} /> : <LevelRow name="Red" level={16} onRelease={onRelease} />);
  const slider = () => screen.getByRole('slider').props;
  ['onResponderGrant', 'onResponderMove', 'onResponderRelease'].forEach((step, time) => {
    const touches = [{ identifier: 0, pageX: 150, pageY: 0 }];
    const event = { nativeEvent: { pageX: 150, pageY: 0, touches, changedTouches: touches }, touchHistory: { touchBank: [], numberActiveTouches: 0, mostRecentTimeStamp: time + 1 } };
    void act(() => slider()[step](event));
    if (step === 'onResponderMove') expect(slider()['aria-valuenow']).not.toBe(16);
  });
  expect([onRelease.mock.calls.length, slider()['aria-valuenow']]).toEqual([1, 16]);
});

test('a list scrolls from a touch on a slider, even if the finger first moves slightly sideways', () => {
  render(<SlideRow name="Level" value={16} min={0} max={100} onRelease={jest.fn()} />);
  const { onStartShouldSetResponderCapture: start, onMoveShouldSetResponderCapture: follow, onMoveShouldSetResponder } = screen.getByRole('slider').props;
  const isTaken = (...places: [x: number, y: number][]) => places.some(([currentPageX, currentPageY], i) => {
    const [previousPageX, previousPageY] = places[i - 1] ?? [0, 0];
    const touch = { touchActive: true, currentPageX, currentPageY, currentTimeStamp: i + 1, previousPageX, previousPageY };
    const event = { nativeEvent: { touches: [touch] }, touchHistory: { touchBank: [touch], numberActiveTouches: 1, indexOfSingleActiveTouch: 0, mostRecentTimeStamp: i + 1 } };
    if (i === 0) start(event);
    follow(event);
    return onMoveShouldSetResponder(event);
  });
  expect([isTaken([1, 0], [2, 6], [2, 20]), isTaken([3, 0], [10, 2])]).toEqual([false, true]);
});

test('a screen reader crosses the range in ten steps, and a short one value by value', () => {
  const onRelease = jest.fn();
  const step = (max: number, actionName: string) => {
    render(<SlideRow name="Level" value={1} min={0} max={max} onRelease={onRelease} />);
    void act(() => screen.getByRole('slider').props.onAccessibilityAction({ nativeEvent: { actionName } }));
    screen.unmount();
  };
  step(100, 'increment');
  step(100, 'decrement');
  step(3, 'increment');
  expect(onRelease.mock.calls).toEqual([[11], [0], [2]]);
});

test('sliders fit into a window that has become narrower', () => {
  render(<><SlideRow name="Hue" value={16} min={0} max={100} onRelease={jest.fn()} /><LevelRow name="Level" level={16} onRelease={jest.fn()} /></>);
  void act(() => Dimensions.set({ window: { ...Dimensions.get('window'), width: 400 } }));
  expect(screen.getAllByRole('slider').map(({ props }) => StyleSheet.flatten(props.style).width)).toEqual([270, 270]);
});
