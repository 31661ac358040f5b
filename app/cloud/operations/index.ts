export { fillPath } from './operation';
export type { Method, Operation, PathName, PathValues } from './operation';
export { homeApi } from './homeApi';
export { homeApiV5 } from './homeApiV5';
export { captchaCreate, loginApi } from './loginApi';
export type { SessionUser } from './loginApi';
export type * from './requests';
