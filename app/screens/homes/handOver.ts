import { events } from '../../core/events';
import { toastShort, withProgress } from '../../core/feedback';
import { refuse } from '../../core/guards';
import { LoadingKind } from '../../core/LoadingKind';
import { MessageCatalog } from '../../core/MessageCatalog';
import { HttpUtil } from '../../home/HttpUtil';
import { handOverHome, readMembers, shownName } from '../../home/members/homeMembers';

let isUnderWay = false;

/** Transfers the home to the account of the person who lives in it. Resolves with true if that has worked. */
export async function handOver(homeUid: string, name: string, account: string): Promise<boolean> {
  if (isUnderWay) return false;
  if (!name) return refuse('please_input_user_name');
  if (!account) return refuse('please_input_account');
  isUnderWay = true;
  try {
    if (!(await HttpUtil.hasNetwork())) return false;
    events.emit('loading', LoadingKind.CHANGE_HOME);
    const isTheirs = await withProgress(giveTo(homeUid, name, account));
    events.emit('loading', LoadingKind.NONE);
    return isTheirs;
  } finally {
    isUnderWay = false;
  }
}

async function giveTo(homeUid: string, name: string, account: string): Promise<boolean> {
  const { t } = MessageCatalog;
  const members = await readMembers(homeUid);
  if (!members) return refuse('check_net');
  // Handed over from another phone since this page was opened.
  const owner = members.find(({ authority }) => authority === 'owner');
  if (owner) {
    toastShort(t('current_home_owner') + shownName(owner));
    events.emit('update_member', 0);
    return false;
  }
  const outcome = await handOverHome(homeUid, { name, phone: account });
  if (outcome.ok) toastShort(t('toast28'));
  else toastShort(outcome.reason === 'refused' ? t('move_family_tips1') : outcome.error);
  return outcome.ok;
}
