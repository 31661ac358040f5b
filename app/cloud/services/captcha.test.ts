import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { ApiRequest } from '../HttpUtil/ajax';
import { requestCode } from './captcha';

jest.mock('../../core/feedback', () => ({ toastShort: jest.fn() }));
const post = jest.spyOn(ApiRequest, 'post');

it.each([
  [undefined, 'Verification code has been sent, please check'],
  ['', 'Verification code has been sent, please check'],
  ['captcha create error', 'Failed to create verification code'],
  ['captcha send error', 'Failed to send verification code'],
  ['captcha not expire', 'The verification code has not expired'],
  ['captcha mobile illegal', 'The verification code mobile number is illegal'],
  ['captcha not found', 'captcha not found'],
])('the error %p of a request for a verification code shows "%s"', async (error, message) => {
  post.mockResolvedValueOnce({ error } as never);
  await requestCode('13800000001');
  expect(toastShort).toHaveBeenLastCalledWith(message);
});

it.each([['en-US', 'EN'], ['fr-FR', 'EN'], ['zh-Hans-US', 'CN'], ['zh-Hant-US', 'CN']])('the verification code is requested in the language of the app: %s', async (locale, lang) => {
  MessageCatalog.locale = locale;
  post.mockResolvedValueOnce({} as never);
  await requestCode('13800000001');
  expect(JSON.stringify(post.mock.lastCall?.[2]?.data)).toBe(`{"lang":"${lang}","appName":"Lumeno","name":"13800000001"}`);
});
