import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { roleNames, shownName } from '../../../home/members/homeMembers';
import { maskedAccount } from '../../account/maskedAccount';
import { SwitchDialogs } from '../switching/SwitchDialogs';
import { HomeDialogs } from './HomeDialogs';
import { HomeDetails } from './HomeDetails';

type Props = ViewProps<HomeDetails>;

function HomeDetailsView(props: Props) {
  const { screen: page, state } = props;
  const { t } = MessageCatalog;
  return (
    <Page title={state.name} scrolls onRefresh={() => page.load()} foot={<MainAction {...props} />}>
      <Section>
        <FieldRow
          name={t('home_name')} placeholder={t('edit_name')} value={state.name} editable={page.isCurrent}
          onChangeText={name => page.type(name)} onSubmit={() => void page.rename()}
        />
        <ListRow title={t('area_management')} onPress={() => page.openAreas()} />
      </Section>
      {state.members === undefined ? <WaitingRows /> : state.members === false ? (
        <Section><ListRow title={t('check_net')} value={t('system_not_found_tips2')} onPress={() => void page.load()} /></Section>
      ) : page.isProviderView ? <Owner {...props} /> : <Members {...props} />}
      <HomeDialogs {...props} />
      <SwitchDialogs homeSwitch={page.homeSwitch} />
    </Page>
  );
}

/** Actions that can't be undone are shown separately, at the bottom. */
function MainAction({ screen: page, state }: Props) {
  const { t } = MessageCatalog;
  if (!page.isProviderView) return <Button kind="warn" title={t('leave_family')} onPress={() => page.ask('leave')} />;
  if (!page.isCurrent) return <Button title={t('connect_home')} onPress={() => page.connect()} />;
  return <Button kind="warn" title={t('remove_net')} disabled={!state.members} onPress={() => page.ask(page.hasOwner ? 'removeOwned' : 'remove')} />;
}

function Owner({ screen: page }: Props) {
  const { t } = MessageCatalog;
  const { owner } = page;
  return (
    <Section>
      {owner ? <ListRow title={t('home_owner')} value={maskedAccount(owner.phone)} /> : <ListRow title={t('remove_family_rights')} onPress={() => page.ask('handOver')} />}
    </Section>
  );
}

function Members({ screen: page, state: { members, authority } }: Props) {
  const { t } = MessageCatalog;
  const shown = members || [];
  const mayMove = authority === AppGlobals.OWNER && shown.some(member => member.authority !== 'owner');
  return (
    <>
      <Section title={t('home_member')}>
        {shown.map(member => (
          <ListRow key={member.userUid} title={shownName(member)} value={t(roleNames[member.authority])} onPress={() => page.openMember(member)} />
        ))}
        <ListRow title={t('add_member')} onPress={() => page.addMember()} />
      </Section>
      <Section>
        {mayMove && <ListRow title={t('remove_family_rights')} onPress={() => page.ask('receivers')} />}
        <ListRow title={t('service_info')} onPress={() => page.navigation.navigate('ServiceInfo', { homeUid: page.params.uuid })} />
        <ListRow title={t('share_home')} onPress={() => void page.share()} />
      </Section>
    </>
  );
}

export default screen(HomeDetails, HomeDetailsView);
