import { toastShort, withProgress } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { inviteMember, type HomeMember } from '../../../home/members/homeMembers';

interface AddMemberParams {
  homeUid: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    AddMember: AddMemberParams;
  }
}

interface State extends Omit<HomeMember, 'userUid'> {
  isSending: boolean;
}

/** Invites an account into a home. */
export class AddMember extends Screen<State, AddMemberParams> {
  state: State = { name: '', phone: '', authority: 'manage', isSending: false };

  async nextStep(): Promise<void> {
    const { name, phone, authority, isSending } = this.state;
    if (isSending) return;
    this.setState({ isSending: true });
    const outcome = await withProgress(inviteMember(this.params.homeUid, { name: name.trim(), phone: phone.trim(), authority }));
    this.setState({ isSending: false });
    if (!outcome.ok) return toastShort(outcome.error);
    toastShort(MessageCatalog.t('toast28'));
    this.navigation.goBack();
  }
}
