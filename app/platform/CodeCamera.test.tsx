import { render, waitFor } from '@testing-library/react-native';
import { useCameraPermissions } from 'expo-camera';
import { CodeCamera } from './CodeCamera';

jest.mock('expo-camera', () => ({ CameraView: () => null, useCameraPermissions: jest.fn() }));

test.each([
  ['for now', { granted: false, canAskAgain: true }],
  ['for good', { granted: false, canAskAgain: false }],
])('refusing the camera %s is reported as a failure', async (_, permission) => {
  const ask = jest.fn(async () => permission);
  jest.mocked(useCameraPermissions).mockReturnValue([permission, ask, ask] as never);
  const onFailure = jest.fn();
  render(<CodeCamera onCode={jest.fn()} onFailure={onFailure} />);
  await waitFor(() => expect(onFailure).toHaveBeenCalledTimes(1));
});
