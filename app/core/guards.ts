import { AppGlobals } from './AppGlobals';
import { toastShort } from './feedback';
import { MessageCatalog, type MessageKey } from './MessageCatalog';

/** Shows the text as a toast and returns false. */
export function refuse(key: MessageKey): false {
  toastShort(MessageCatalog.t(key));
  return false;
}

export const requireMesh = (): boolean => AppGlobals.JOIN_MESH === 1 || refuse('toast4');
