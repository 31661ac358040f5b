import { render } from '@testing-library/react-native';
import { events } from '../core/events';
import { LoadFailed } from './LoadFailed';

test.each([
  ['the phone has reached the home', () => {
    events.emit('mesh_status', 1);
    events.emit('devices_change', 1);
  }],
  ['the cloud answers again', () => events.emit('broker_back', 0)],
])('what could not be loaded is requested again as soon as %s', (_, comeBack) => {
  jest.useFakeTimers();
  const onRetry = jest.fn();
  render(<LoadFailed onRetry={onRetry} />);
  events.emit('devices_change', {});
  expect(onRetry).not.toHaveBeenCalled();
  comeBack();
  jest.advanceTimersByTime(5000);
  expect(onRetry).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
