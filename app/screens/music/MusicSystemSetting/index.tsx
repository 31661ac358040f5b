import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { ListRow } from '../../../components/ListRow';
import { theme } from '../../../components/look';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Text } from '../../../components/Text';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { MusicSystemSetting } from './MusicSystemSetting';

function MusicSystemSettingView({ screen: page, state: { name, host, isDeleting } }: ViewProps<MusicSystemSetting>) {
  const { t } = MessageCatalog;
  const { item } = page.params;
  return (
    <Page
      title={t('brisell_for_music_tips1')} onBack={() => page.navigation.goBack()} scrolls
      foot={<Button title={t('add_home_txt1')} onPress={() => void page.done()} />}
    >
      <Section>
        <FieldRow name={t('gateway_name')} placeholder={t('modal_txt7')} value={name} onChangeText={name => page.setState({ name })} />
        <FieldRow name={t('ip_address')} placeholder={t('gateway_tips1')} value={host} onChangeText={host => page.setState({ host })} />
        {item && (item.conn
          ? <ListRow title={t('connect_status')} value={t('line')} />
          : <ListRow title={t('connect_status')} right={<Text style={{ color: theme().text.warn }}>{t('offline')}</Text>} />)}
      </Section>
      {item && <Section><ListRow title={t('delete')} isWarning onPress={() => page.askToDelete()} /></Section>}
      {isDeleting && (
        <Dialog title={item?.name} message={t('modal_txt1')} isWarning onClose={() => page.setState({ isDeleting: false })} onConfirm={() => void page.delete()} />
      )}
    </Page>
  );
}

export default screen(MusicSystemSetting, MusicSystemSettingView);
