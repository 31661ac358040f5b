import { createQueue } from '../../../core/createQueue';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen } from '../../../core/Screen';
import { HttpUtil } from '../../../home/HttpUtil';
import { changeMember, mayManage, mayRename, removeMember, type HomeMember as Member, type HomeRole } from '../../../home/members/homeMembers';

interface HomeMemberParams extends Member {
  homeUid: string;
  /** The user's own role in that home. Without one they only read. */
  userAuthority?: HomeRole;
}

declare module '../../../core/routes' {
  interface RouteParams {
    HomeMember: HomeMemberParams;
  }
}

interface State extends Pick<Member, 'name' | 'authority'> {
  question?: 'role' | 'remove';
  isRemoving: boolean;
}

export class HomeMember extends Screen<State, HomeMemberParams> {
  state: State = { name: this.params.name, authority: this.params.authority, isRemoving: false };
  /** As stored on the server. */
  private saved: Pick<Member, 'name' | 'authority'> = this.state;
  private readonly enqueue = createQueue();

  get mayRename(): boolean {
    return mayRename(this.params.userAuthority, this.state.authority);
  }

  get mayManage(): boolean {
    return mayManage(this.params.userAuthority, this.state.authority);
  }

  ask(question?: State['question']): void {
    this.setState({ question });
  }

  choose(authority: HomeRole): void {
    if (!this.mayManage) return;
    this.setState({ authority });
    void this.save();
  }

  /** Saves name and role together, so a change of the role also saves a name that was typed. */
  async save(): Promise<void> {
    if (this.mayRename) await withProgress(this.enqueue(() => this.sendChange()));
  }

  private async sendChange(): Promise<void> {
    const { name, authority } = this.state;
    const outcome = await changeMember(this.params.homeUid, this.params.userUid, {
      name: name === this.saved.name ? undefined : name,
      authority: authority === this.saved.authority ? undefined : authority,
    });
    if (!outcome) {
      events.emit('update_member', 0);
      return this.closeAsDeleted();
    }
    if (!outcome.ok) {
      if (this.state.authority === authority) this.setState({ authority: this.saved.authority });
      return toastShort(outcome.error);
    }
    this.saved = { name, authority };
    events.emit('update_member', 0);
    toastShort(MessageCatalog.t('toast28'));
  }

  async remove(): Promise<void> {
    this.ask();
    if (this.state.isRemoving || !this.mayManage || !(await HttpUtil.hasNetwork())) return;
    this.setState({ isRemoving: true });
    const outcome = await withProgress(this.enqueue(() => removeMember(this.params.homeUid, this.params.userUid)));
    this.setState({ isRemoving: false });
    if (!outcome.ok) return toastShort(outcome.error);
    void HttpUtil.getHomeList();
    events.emit('update_member', 0);
    this.navigation.goBack();
  }
}
