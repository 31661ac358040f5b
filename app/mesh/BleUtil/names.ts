import { toastShort } from '../../core/feedback';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';
import { stringToByte } from './encodings';

/** ASCII punctuation except space, "-", ":", "=" and "\", plus the common full-width marks. */
const forbidden = /[!-,./;<>-@[\]-`{-~\u00b7\u2014\u2018\u201c\u201d\u3001\u3002\u300a\u300b\u3010\u3011\uff01\uff08\uff09\uff0c\uff1b\uff1f\uffe5]/;

const COMBINING_KEYCAP = 0x20e3;

/** Symbols that are rejected only when they are the whole name. */
const symbol = /^[\u2100-\u27ff\u2b05-\u2b07\u2934\u2935\u3297-\u3299\u00a9\u00ae\u303d\u3030\u2b55\u2b1c\u2b1b\u2b50]$/;

export function isEmojiCharacter(text: string): boolean {
  if (text.length === 1) return symbol.test(text);
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    if (unit >= 0xd800 && unit <= 0xdbff) {
      const point = 0x10000 + (unit - 0xd800) * 1024 + (text.charCodeAt(i + 1) - 0xdc00);
      if (point >= 0x1d000 && point <= 0x1f77f) return true;
    } else if (text.charCodeAt(i + 1) === COMBINING_KEYCAP) {
      return true;
    }
  }
  return false;
}

function problemOf(text: string | null | undefined, allowed: string, isTooLong: (text: string) => boolean): MessageKey | undefined {
  if (!text) return 'modal_txt7';
  if (forbidden.test(text.replaceAll(allowed, ''))) return 'toast31';
  if (isEmojiCharacter(text.trim())) return 'toast32';
  return isTooLong(text) ? 'toast20' : undefined;
}

function accept(problem: MessageKey | undefined): boolean {
  if (problem) toastShort(MessageCatalog.t(problem));
  return !problem;
}

/** Whether the name may be stored; if not, a toast says why. */
export function isName(text: string | null | undefined, maxBytes: number): boolean {
  return accept(problemOf(text, '', name => stringToByte(name).length > maxBytes));
}

/** Names of panel buttons may contain "#", and their limit is in characters, not bytes. */
export function isSwBtnName(text: string | null | undefined, maxLength: number): boolean {
  return accept(problemOf(text, '#', name => name.length > maxLength));
}
