import { Button } from '../../../components/Button';
import { FieldRow } from '../../../components/FieldRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { ConnectionRow } from '../../climate/GatewayPage';
import { idText } from '../busDocument';
import { SystemGateWaySetting } from './SystemGateWaySetting';

function SystemGateWaySettingView({ screen: page, state: { gatewayName, gatewayId, gatewayIp } }: ViewProps<SystemGateWaySetting>) {
  const { t } = MessageCatalog;
  return (
    <Page scrolls title={t('gateway_setting')} foot={<Button title={t('add_home_txt1')} onPress={() => page.finish()} />}>
      <Section>
        <FieldRow name={t('gateway_name')} placeholder={t('bus_system_tips2')} value={gatewayName} onChangeText={text => page.setState({ gatewayName: text })} />
        <FieldRow name={t('gateway_id')} placeholder={t('bus_system_tips3')} value={idText(gatewayId)} onChangeText={text => page.setState({ gatewayId: text })} />
        <FieldRow name={t('gateway_ip')} placeholder={t('bus_system_tips4')} value={idText(gatewayIp)} onChangeText={text => page.setState({ gatewayIp: text })} />
      </Section>
      <Section><ConnectionRow isOnline={false} /></Section>
    </Page>
  );
}

export default screen(SystemGateWaySetting, SystemGateWaySettingView);
