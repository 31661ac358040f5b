export * as HttpUtil from './operations';
export { ajax, ApiRequest, ApiUrlConfig, type AjaxOptions, type AjaxReply } from './ajax';
export type { Failure, FailureReason, Outcome, ReplyStatus } from './outcome';
export type { ServerReply } from './callback';
