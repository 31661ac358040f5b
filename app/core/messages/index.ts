export { EnglishMessages, type MessageKey } from './en';
export { SimplifiedChineseMessages } from './zhHans';
export { TraditionalChineseMessages } from './zhHant';
