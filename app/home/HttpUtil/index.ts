export * as HttpUtil from './operations';
export { ajax, ApiRequest, ApiUrlConfig } from '../../cloud/HttpUtil/ajax';
export type { Outcome } from '../../cloud/HttpUtil/outcome';
