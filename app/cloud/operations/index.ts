export type { Method, Operation, PathName } from './operation';
export { homeApi } from './homeApi';
export { homeApiV5 } from './homeApiV5';
export type * from './requests';
