import { render, waitFor } from '@testing-library/react-native';
import { useCameraPermissions } from 'expo-camera';
import { CodeCamera } from './CodeCamera';

jest.mock('expo-camera', () => ({ CameraView: () => null, useCameraPermissions: jest.fn() }));

test.each([
  ['now', { granted: false, canAskAgain: true }],
  ['for good', { granted: false, canAskAgain: false }],
])('a person who refuses the camera %s is offered the other way', async (_, permission) => {
  const ask = jest.fn(async () => permission);
  jest.mocked(useCameraPermissions).mockReturnValue([permission, ask, ask] as never);
  const onFailure = jest.fn();
  render(<CodeCamera onCode={jest.fn()} onFailure={onFailure} />);
  await waitFor(() => expect(onFailure).toHaveBeenCalledTimes(1));
});
