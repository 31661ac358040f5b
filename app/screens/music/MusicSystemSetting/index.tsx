import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ConnectionRow, GatewayField, GatewayPage } from '../../climate/GatewayPage';
import { MusicSystemSetting } from './MusicSystemSetting';

function MusicSystemSettingView({ screen: page, state: { name, host } }: ViewProps<MusicSystemSetting>) {
  const { t } = MessageCatalog;
  const { item } = page.params;
  return (
    <GatewayPage page={page} item={item} title={t('brisell_for_music_tips1')}>
      <Section>
        <GatewayField name={t('gateway_name')} placeholder={t('modal_txt7')} value={name} onChangeText={name => page.setState({ name })} />
        <GatewayField name={t('ip_address')} placeholder={t('gateway_tips1')} value={host} onChangeText={host => page.setState({ host })} />
        {item && <ConnectionRow isOnline={item.conn === true} />}
      </Section>
    </GatewayPage>
  );
}

export default screen(MusicSystemSetting, MusicSystemSettingView);
