import { fireEvent, render, screen } from '@testing-library/react-native';
import type { Navigator } from '../../core/Screen';
import { Consent } from './AccountForm';

test('the user agrees with a tap on the words, and a link in them only opens its page', () => {
  const [onPress, navigate] = [jest.fn(), jest.fn()];
  render(<Consent checked={false} onPress={onPress} navigation={{ navigate } as unknown as Navigator} />);
  fireEvent.press(screen.getByText(/^I have read and agree/));
  expect([onPress, navigate].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  fireEvent.press(screen.getByRole('link', { name: /Privacy Policy/ }));
  expect([onPress, navigate].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});
