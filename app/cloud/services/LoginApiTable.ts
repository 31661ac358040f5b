import { ApiUrlConfig } from '../HttpUtil/ajax';
import { loginApi } from '../operations/loginApi';
import { callable } from './table';

export const LoginApiTable = callable(loginApi, () => ApiUrlConfig.BASE_URL_NEW);
