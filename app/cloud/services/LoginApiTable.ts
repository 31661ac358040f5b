import { ApiUrlConfig } from '../HttpUtil/ajax';
import { loginApi } from '../operations';
import { callable } from './table';

export const LoginApiTable = callable(loginApi, () => ApiUrlConfig.BASE_URL_NEW);
