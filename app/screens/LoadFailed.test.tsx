import { render } from '@testing-library/react-native';
import { events } from '../core/events';
import { LoadFailed } from './LoadFailed';

test('what could not be loaded is requested again as soon as the phone has reached the home', async () => {
  jest.useFakeTimers();
  const onRetry = jest.fn();
  await render(<LoadFailed onRetry={onRetry} />);
  events.emit('devices_change', {});
  expect(onRetry).not.toHaveBeenCalled();
  events.emit('mesh_status', 1);
  events.emit('devices_change', 1);
  jest.advanceTimersByTime(5000);
  expect(onRetry).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
