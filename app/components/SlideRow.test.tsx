import { act, render, screen } from '@testing-library/react-native';
import { SlideRow } from './SlideRow';

test('a value that is refused leaves the thumb where it was', () => {
  const onRelease = jest.fn();
  render(<SlideRow name="Red" value={16} min={0} max={255} onRelease={onRelease} />);
  const slider = () => screen.getByRole('slider').props;
  ['onResponderGrant', 'onResponderMove', 'onResponderRelease'].forEach((step, time) => {
    const touches = [{ identifier: 0, pageX: 150, pageY: 0 }];
    const event = { nativeEvent: { pageX: 150, pageY: 0, touches, changedTouches: touches }, touchHistory: { touchBank: [], numberActiveTouches: 0, mostRecentTimeStamp: time + 1 } };
    act(() => slider()[step](event));
    if (step === 'onResponderMove') expect(slider()['aria-valuenow']).not.toBe(16);
  });
  expect([onRelease.mock.calls.length, slider()['aria-valuenow']]).toEqual([1, 16]);
});

test('a screen reader crosses the range in ten steps, and a short one value by value', () => {
  const onRelease = jest.fn();
  const step = (max: number, actionName: string) => {
    render(<SlideRow name="Level" value={1} min={0} max={max} onRelease={onRelease} />);
    act(() => screen.getByRole('slider').props.onAccessibilityAction({ nativeEvent: { actionName } }));
    screen.unmount();
  };
  step(100, 'increment');
  step(100, 'decrement');
  step(3, 'increment');
  expect(onRelease.mock.calls).toEqual([[11], [0], [2]]);
});
