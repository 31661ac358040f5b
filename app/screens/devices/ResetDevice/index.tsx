import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ResetQuestion } from '../../nearby/ResetQuestion';
import { ResetDevice } from './ResetDevice';

function View({ screen: page, state: { typed, btAddr } }: ViewProps<ResetDevice>) {
  const { t } = MessageCatalog;
  return (
    <Page title={t('reset_device')} scrolls foot={<Button title={t('reset1')} onPress={() => page.ask()} />}>
      <Section>
        <ListRow title={t('scan_it')} icon={<Icon name="ZHUTI_ICON_SCAN" size={24} />} onPress={() => page.scan()} />
        <FieldRow name={t('address')} placeholder={t('reset_tips1')} value={typed} onChangeText={text => page.setState({ typed: text })} onSubmit={() => page.ask()} />
      </Section>
      {btAddr && <ResetQuestion btAddr={btAddr} onClose={() => page.close()} onConfirm={() => page.reset()} />}
    </Page>
  );
}

export default screen(ResetDevice, View);
