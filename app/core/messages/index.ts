import { EnglishMessages } from './en';

export { EnglishMessages };
export type MessageKey = keyof typeof EnglishMessages;
