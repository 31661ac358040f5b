import { ApiUrlConfig } from '../HttpUtil/ajax';
import { homeApi } from '../operations/homeApi';
import { callable } from './table';

/** `meshIdCreate` reserves the id of a new mesh; the app never makes one itself. */
export const HomeApiTable = callable(homeApi, () => ApiUrlConfig.BASE_URL_NEW);
