import { ActionSheet } from '../../../components/ActionSheet';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FactRow } from '../../../components/FactRow';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { roleNames, shownName } from '../../../home/members/homeMembers';
import { roleChoices } from '../roleChoices';
import { HomeMember } from './HomeMember';

type Props = ViewProps<HomeMember>;

function HomeMemberView(props: Props) {
  const { screen: page, state: { name, authority, isRemoving } } = props;
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('home_member')} scrolls
      foot={page.mayManage && <Button kind="warn" title={t('remove_member')} isBusy={isRemoving} onPress={() => page.ask('remove')} />}
    >
      <Section>
        <FieldRow
          name={t('user_name')} placeholder={t('edit_name')} value={name} editable={page.mayRename}
          onChangeText={text => page.setState({ name: text })} onSubmit={() => void page.save()}
        />
        <FactRow name={t('linked_account')} value={page.params.phone} />
        <ListRow title={t('family_role')} value={t(roleNames[authority])} onPress={page.mayManage ? () => page.ask('role') : undefined} />
      </Section>
      <Question {...props} />
    </Page>
  );
}

function Question({ screen: page, state: { name, authority, question } }: Props) {
  const { t } = MessageCatalog;
  const close = () => page.ask();
  if (question === 'role') {
    return (
      <ActionSheet
        title={t('role_setting')} onClose={close}
        actions={roleChoices(role => page.choose(role)).map(({ role, ...action }) => ({ ...action, isChosen: role === authority }))}
      />
    );
  }
  return question === 'remove' && (
    <Dialog
      message={`${t('remove_member_tips')}"${shownName({ name, phone: page.params.phone })}"`} onClose={close}
      buttons={[{ name: t('modal_txt15'), onPress: close }, { name: t('modal_txt14'), onPress: () => void page.remove(), kind: 'warn' }]}
    />
  );
}

export default screen(HomeMember, HomeMemberView);
