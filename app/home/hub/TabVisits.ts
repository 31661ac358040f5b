import { getHomeList, getLoginAuthority } from '../../cloud/HttpUtil/home';
import { get } from '../../cloud/HttpUtil/plain';
import { reply } from '../../cloud/replies';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isMember } from '../../core/conditions';
import { ConfigStore, isUnset } from '../../core/ConfigStore';
import { MainTab } from '../../core/mainFrame';
import { MessageCatalog } from '../../core/MessageCatalog';
import { anything, key, list, record, text } from '../../core/shape';
import { sharedInHome } from '../../core/sharedInHome';
import { getAllDevices } from '../../mesh/control/askLists';
import type { HubPage } from './HubPage';

const invitation = record<{ uid: string; status: string; userName: string; createdAt: string | number }>({
  uid: key, status: text, userName: text, createdAt: anything,
});
const members = record<{ homeUsers: { authorities: string[] }[] }>({ homeUsers: list(record({ authorities: list(text) })) });

/** Puts the translated words for year, month and day between the numbers. */
function localTime(moment: string | number): string {
  const date = new Date(moment);
  const day = date.getFullYear() + MessageCatalog.t('year') + (date.getMonth() + 1) + MessageCatalog.t('month') + date.getDate() + MessageCatalog.t('day');
  return `${day}${date.getHours()}:${date.getMinutes()}:${date.getSeconds()}`;
}

/** What is looked up whenever the user comes to the home tab or to "Mine". */
export class TabVisits {
  constructor(private readonly page: HubPage) {}

  listen(): void {
    this.page.on('custom_tab_bar', tab => this.visited(Number(tab)));
    this.page.on('home_manage_join', from => void this.offerTransfer(from === 0));
  }

  private visited(tab: number): void {
    this.page.isInFront = tab === MainTab.HOME;
    if (tab !== MainTab.HOME && tab !== MainTab.MINE) return;
    if (isDemo()) return getAllDevices('Page1');
    this.page.showShortcuts();
    if (!isMember()) return;
    void getHomeList();
    if (!isUnset(ConfigStore.getValue('homeUid'))) void getLoginAuthority();
    void this.readInvitation();
  }

  /** Shared by visits in quick succession, as a late response would show the invitation again after the user has answered it. */
  private readonly readInvitation = sharedInHome(async (): Promise<void> => {
    const invitations = `${AppGlobals.BASE_URL}api/homeUserInvite/v1/`;
    const invited = await get(`${invitations}invited`, reply({ body: list(invitation) }));
    const pending = invited.ok ? invited.reply.body?.find(({ status }) => status === 'invite') : undefined;
    const detail = pending && (await get(`${invitations}detail/${encodeURIComponent(pending.uid)}`, reply({ body: invitation })));
    if (!detail?.ok || !detail.reply.body || !this.page.isMounted || !isMember()) return;
    // Over a slow network, the user may have opened a dialog meanwhile. The next visit shows the invitation.
    if (this.page.state.dialog) return;
    const { uid, userName, createdAt } = detail.reply.body;
    this.page.setState({ inviteUid: uid, inviteTips: `${userName} ${MessageCatalog.t('at')} ${localTime(createdAt)}` });
    this.page.showModal('invitation');
  });

  /** Offers to transfer a home that still belongs to its installer to the resident. */
  private async offerTransfer(isOwnerUnknown: boolean): Promise<void> {
    if (isOwnerUnknown) {
      const home = AppGlobals.UUID;
      const detail = await get(AppGlobals.GET_HOME_DETAILS + home, reply({ body: members }));
      if (!detail.ok || AppGlobals.UUID !== home) return;
      const isOwned = detail.reply.body?.homeUsers.some(({ authorities }) => authorities.includes('owner') && !authorities.includes('server'));
      if (isOwned) return;
    }
    this.page.showModal('transferOffer');
  }
}
