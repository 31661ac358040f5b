import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { readMembers, roleNames, shownName, type HomeMember } from '../../../home/members/homeMembers';
import { handOver } from '../../homes/handOver';
import { HandOverDialog } from '../../homes/HandOverDialog';
import { LoadFailed } from '../../LoadFailed';

interface Params {
  homeUid: string;
  name: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    UserManagement: Params;
  }
}

interface State {
  /** Undefined until loaded, false if loading failed. */
  memberData?: readonly HomeMember[] | false;
  isHandingOver: boolean;
}

/** The members of a service provider's project. If it has none, the project is handed over to its first owner. */
export class UserManagement extends Screen<State, Params> {
  state: State = { isHandingOver: false };

  protected override mounted(): void {
    this.on('update_member', () => void this.load());
    void this.load();
  }

  async load(): Promise<void> {
    const members = await readMembers(this.params.homeUid);
    // An earlier request may fail after a later one has succeeded.
    this.setState({ memberData: members ?? (this.state.memberData || false) });
  }

  open(member: HomeMember): void {
    this.navigation.navigate('HomeMember', { ...member, homeUid: this.params.homeUid });
  }

  async handOver(name: string, account: string): Promise<void> {
    if (await handOver(this.params.homeUid, name, account)) this.navigation.goBack();
  }
}

function UserManagementView({ screen: page, state: { memberData, isHandingOver } }: ViewProps<UserManagement>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('user_management')} scrolls onRefresh={() => page.load()}>
      {memberData === undefined ? <WaitingRows /> : memberData === false ? (
        <LoadFailed onRetry={() => void page.load()} />
      ) : (
        <Section>
          {memberData.length === 0 && <ListRow title={t('remove_family_rights')} onPress={() => page.setState({ isHandingOver: true })} />}
          {memberData.map(member => (
            <ListRow key={member.userUid} title={shownName(member)} value={t(roleNames[member.authority])} onPress={() => page.open(member)} />
          ))}
        </Section>
      )}
      {isHandingOver && <HandOverDialog onClose={() => page.setState({ isHandingOver: false })} onConfirm={(name, account) => void page.handOver(name, account)} />}
    </Page>
  );
}

export default screen(UserManagement, UserManagementView);
