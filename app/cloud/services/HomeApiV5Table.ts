import { ApiUrlConfig } from '../HttpUtil/ajax';
import { homeApiV5 } from '../operations/homeApiV5';
import { callable } from './table';

/** Requests about homes. The services in this folder wrap the most common ones; use the others directly: `HomeApiV5Table.homeGet({ homeUid })`. */
export const HomeApiV5Table = callable(homeApiV5, () => ApiUrlConfig.BASE_URL_NEW_V5);
