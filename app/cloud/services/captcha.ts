import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { languageNumber, MessageCatalog } from '../../core/MessageCatalog';
import { ApiUrlConfig } from '../HttpUtil/ajax';
import { captchaCreate } from '../operations/loginApi';
import { ServerErrors } from './ServerErrors';
import { sender } from './table';

export const createCaptcha = sender(captchaCreate, () => ApiUrlConfig.BASE_URL_NEW_V5);

const messages = {
  [ServerErrors.CAPTCHA_CREATE_ERROR]: 'error_tips11',
  [ServerErrors.CAPTCHA_SEND_ERROR]: 'error_tips14',
  [ServerErrors.CAPTCHA_NOT_EXPIRE]: 'error_tips15',
  [ServerErrors.CAPTCHA_MOBILE_ILLEGAL]: 'error_tips16',
} as const;

/** The language in which the server writes its messages: the one that the app shows, whatever the phone's own. */
export const serverLanguage = (): 'EN' | 'CN' => (languageNumber() === 2 ? 'EN' : 'CN');

/** Has a code sent to a phone number or an e-mail address, and shows the user the result. */
export async function requestCode(account: string): Promise<void> {
  const { error } = await createCaptcha({ lang: serverLanguage(), appName: AppGlobals.APP_NAME, name: account });
  const known = messages[error as keyof typeof messages];
  toastShort(error && !known ? error : MessageCatalog.t(known ?? 'get_code_tips1'));
}
