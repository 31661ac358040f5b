export * as HttpUtil from './operations';
export { ajax, ApiRequest, ApiUrlConfig, type AjaxOptions, type AjaxReply } from '../../cloud/HttpUtil/ajax';
export type { Failure, FailureReason, Outcome, ReplyStatus } from '../../cloud/HttpUtil/outcome';
export type { ServerReply } from '../../cloud/HttpUtil/callback';
