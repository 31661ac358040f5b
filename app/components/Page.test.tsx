import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, KeyboardAvoidingView, Platform, StyleSheet, type ViewProps } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import { Button } from './Button';
import { Page } from './Page';
import { TextField } from './TextField';

test('on Android, a page ends above the keyboard', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  render(
    <Page title="Add member" scrolls foot={<Button title="Next Step" onPress={() => {}} />}>
      <TextField name="Account" value="" onChangeText={() => {}} />
    </Page>,
  );
  const button = screen.getByRole('button', { name: 'Next Step' });
  await act(async () => void fireEvent(button, 'layout', { persist() {}, nativeEvent: { layout: { x: 0, y: 72, width: 390, height: 772 } } }));
  const keyboardTo = (event: string, screenY: number) => act(async () => void DeviceEventEmitter.emit(event, { endCoordinates: { screenY } }));
  const covered = () => {
    const [body] = screen.UNSAFE_getByType(KeyboardAvoidingView).children as ReactTestInstance[];
    return StyleSheet.flatten((body.props as ViewProps).style)?.paddingBottom;
  };
  await keyboardTo('keyboardDidShow', 540);
  expect(covered()).toBe(304);
  await keyboardTo('keyboardDidHide', 844);
  expect(covered()).toBe(0);
});
