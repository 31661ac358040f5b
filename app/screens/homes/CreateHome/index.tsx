import { Button } from '../../../components/Button';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { AccountForm, LabelledField } from '../../account/AccountForm';
import { CreateHome } from './CreateHome';

function CreateHomeView({ screen: page, state: { name, isCreating } }: ViewProps<CreateHome>) {
  const { t } = MessageCatalog;
  return (
    <AccountForm title={t('create_home_btn')}>
      <LabelledField
        label={t('home_name')} value={name} placeholder={t('please_input_home_name')}
        onChangeText={text => page.setState({ name: text })} onSubmit={() => void page.create()}
      />
      <Button title={t('create_home_btn')} isBusy={isCreating} onPress={() => void page.create()} />
    </AccountForm>
  );
}

export default screen(CreateHome, CreateHomeView);
