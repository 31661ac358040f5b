import { events } from '../../core/events';
import { awaited, toastShort } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { HttpUtil } from '../../home/HttpUtil';
import { handOverHome } from '../../home/members/homeMembers';

/** Gives the home to the account of the person who lives in it. True once it is theirs. */
export async function handOver(homeUid: string, name: string, account: string): Promise<boolean> {
  if (!name) return refuse('please_input_user_name');
  if (!account) return refuse('please_input_account');
  if (!(await HttpUtil.hasNetwork())) return false;
  events.emit('loading', LoadingKind.CHANGE_HOME);
  const outcome = await awaited(handOverHome(homeUid, { name, phone: account }));
  events.emit('loading', LoadingKind.NONE);
  if (outcome.ok) toastShort(MessageCatalog.t('toast28'));
  else toastShort(outcome.reason === 'refused' ? MessageCatalog.t('move_family_tips1') : outcome.error);
  return outcome.ok;
}
