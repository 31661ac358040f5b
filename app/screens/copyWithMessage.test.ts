import { setStringAsync } from 'expo-clipboard';
import { feedback } from '../core/feedback';
import { copyWithMessage } from './copyWithMessage';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn() }));

test.each([
  ['Copy successfully', () => Promise.resolve(true)],
  ['Operation failed', () => Promise.resolve(false)],
  ['Operation failed', () => Promise.reject(new Error('no permission'))],
])('copying shows "%s"', async (told, answer) => {
  jest.mocked(setStringAsync).mockImplementation(answer);
  await copyWithMessage('4926-0001');
  expect(feedback.get().toast?.text).toBe(told);
});
