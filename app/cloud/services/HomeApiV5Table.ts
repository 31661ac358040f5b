import { ApiUrlConfig } from '../HttpUtil/ajax';
import { homeApiV5 } from '../operations/homeApiV5';
import { callable } from './table';

/** The home resources, for callers that no service below serves: `HomeApiV5Table.homeGet({ homeUid })`. */
export const HomeApiV5Table = callable(homeApiV5, () => ApiUrlConfig.BASE_URL_NEW_V5);
