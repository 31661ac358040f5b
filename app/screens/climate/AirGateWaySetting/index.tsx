import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { AddressRows, ConnectionRow, GatewayField, GatewayPage } from '../GatewayPage';
import { AirGateWaySetting } from './AirGateWaySetting';

function AirGateWaySettingView({ screen: page, state: { name, ip, port, isOnline } }: ViewProps<AirGateWaySetting>) {
  const { t } = MessageCatalog;
  const { item } = page.params;
  return (
    <GatewayPage page={page} item={item}>
      <Section>
        <GatewayField name={t('gateway_name')} placeholder={t('modal_txt7')} value={name} editable={!page.isNameFixed} onChangeText={name => page.setState({ name })} />
        <AddressRows ip={ip} port={port} onChange={change => page.setState(change)} />
        {item && <ConnectionRow isOnline={isOnline} />}
      </Section>
    </GatewayPage>
  );
}

export default screen(AirGateWaySetting, AirGateWaySettingView);
