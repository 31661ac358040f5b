export * as HttpUtil from './operations';
export { ajax, ApiRequest, ApiUrlConfig, type AjaxOptions, type AjaxReply } from '../../cloud/HttpUtil/ajax';
export type { Failure, FailureReason, Outcome, ReplyStatus, ServerReply } from '../../cloud/HttpUtil/outcome';
