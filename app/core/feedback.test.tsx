import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, Keyboard, StyleSheet, Text, type ViewProps } from 'react-native';
import { Loading, toastLong, toastShort, withProgress } from './feedback';
import { applyLanguage } from './language';
import { Overlay, OverlayHost } from './Overlay';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  act(() => jest.runAllTimers());
  jest.useRealTimers();
});

const app = <OverlayHost><Text>screen</Text></OverlayHost>;

test('one busy overlay at a time, in the current language, until it is hidden', () => {
  render(app);
  act(() => Loading.hidden());
  act(() => Loading.show(2));
  act(() => Loading.show(4));
  expect(screen.getAllByRole('progressbar')).toHaveLength(1);
  expect(screen.getByRole('progressbar', { name: 'Group configuration data synchronization' })).toBeTruthy();
  expect(screen.queryByText('screen')).toBeNull();

  act(() => jest.advanceTimersByTime(600_000));
  act(() => {
    applyLanguage(1);
    Loading.show(0);
  });
  expect(screen.queryByText('Please wait')).toBeNull();
  expect(screen.getByText(/^请/)).toBeTruthy();
  act(() => {
    applyLanguage(2);
    Loading.show(11);
  });
  expect(screen.getByRole('progressbar')).toBeTruthy();
  act(() => Loading.hidden());
  expect(screen.queryByRole('progressbar')).toBeNull();
  expect(screen.getByText('screen')).toBeTruthy();
});

test('a toast replaces the previous one, and disappears after a while or when tapped', () => {
  render(app);
  act(() => toastShort('first'));
  act(() => jest.advanceTimersByTime(1500));
  act(() => toastLong(42));
  expect(screen.queryByText('first')).toBeNull();
  act(() => jest.advanceTimersByTime(3000));
  expect(screen.getByText('42')).toBeTruthy();
  act(() => jest.advanceTimersByTime(1000));
  expect(screen.queryByText('42')).toBeNull();

  act(() => toastShort('tapped'));
  fireEvent.press(screen.getByText('tapped'));
  expect(screen.queryByText('tapped')).toBeNull();
});

test('a slow request shows a progress indicator that covers nothing, until its answer arrives', async () => {
  render(app);
  const answer = (ms: number) => withProgress(new Promise<void>(resolve => setTimeout(resolve, ms)));
  const isShown = async (ms: number) => {
    await act(() => jest.advanceTimersByTimeAsync(ms));
    return !!screen.queryByRole('progressbar', { name: 'Please wait' }) && !!screen.getByText('screen');
  };
  void answer(300);
  expect(await isShown(500)).toBe(false);
  void answer(5000);
  void answer(70_000).then(() => toastShort('refused'));
  expect([await isShown(500), await isShown(69_000), await isShown(500)]).toEqual([true, true, false]);
  expect(screen.getByText('refused')).toBeTruthy();
});

test('an overlay hides everything below it, and disappears with its screen', () => {
  const { rerender } = render(<OverlayHost><Text>screen</Text><Overlay><Text>question</Text></Overlay></OverlayHost>);
  expect(screen.getByText('question')).toBeTruthy();
  expect(screen.queryByText('screen')).toBeNull();
  rerender(<OverlayHost><Text>screen</Text><Overlay><Text>question</Text></Overlay><Overlay><Text>warning</Text></Overlay></OverlayHost>);
  expect(screen.queryByText('question')).toBeNull();
  expect(screen.getByText('warning')).toBeTruthy();
  rerender(app);
  expect(screen.queryByText('question')).toBeNull();
  expect(screen.getByText('screen')).toBeTruthy();
});

test('toasts move above the keyboard, and an overlay closes the keyboard', () => {
  const { rerender } = render(app);
  const bottom = () => {
    for (let view = screen.getByText('Wrong password').parent; view; view = view.parent) {
      const place = StyleSheet.flatten((view.props as ViewProps).style)?.bottom;
      if (place !== undefined) return place;
    }
  };
  act(() => toastShort('Wrong password'));
  const usual = Number(bottom());
  act(() => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height: 300 } }));
  expect(bottom()).toBe(usual + 300);
  act(() => void DeviceEventEmitter.emit('keyboardDidHide', {}));
  expect(bottom()).toBe(usual);

  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  rerender(<OverlayHost><Text>screen</Text><Overlay><Text>choices</Text></Overlay></OverlayHost>);
  expect(dismiss).toHaveBeenCalled();
});
