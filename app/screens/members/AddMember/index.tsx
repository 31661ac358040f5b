import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { roleChoices } from '../roleChoices';
import { AddMember } from './AddMember';

function AddMemberView({ screen: page, state: { name, phone, authority, isSending } }: ViewProps<AddMember>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('add_member')} scrolls
      foot={<Button title={t('next_step')} isBusy={isSending} onPress={() => void page.nextStep()} />}
    >
      <Section>
        <FieldRow name={t('user_name')} placeholder={t('please_input_user_name')} value={name} onChangeText={text => page.setState({ name: text })} />
        <FieldRow
          name={t('account')} placeholder={t('please_input_account')} value={phone} autoComplete="off" keyboardType="email-address"
          onChangeText={text => page.setState({ phone: text })}
        />
      </Section>
      <Section title={t('role_setting')}>
        {roleChoices(chosen => page.setState({ authority: chosen })).map(({ role, name: title, ...choice }) => (
          <ListRow key={role} {...choice} title={title} checked={role === authority} isSingle />
        ))}
      </Section>
    </Page>
  );
}

export default screen(AddMember, AddMemberView);
