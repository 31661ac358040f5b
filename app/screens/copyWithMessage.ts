import { toastShort } from '../core/feedback';
import { refuse } from '../core/guards';
import { MessageCatalog } from '../core/MessageCatalog';
import { copyText } from '../platform/clipboard';

/** Puts a text on the clipboard, and tells the user whether it is there. */
export async function copyWithMessage(text: string): Promise<void> {
  if (await copyText(text)) toastShort(MessageCatalog.t('copy_successfully'));
  else refuse('toast29');
}
