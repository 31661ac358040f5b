import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LoadFailed } from '../../LoadFailed';
import { GatewayField, GatewayPage } from '../GatewayPage';
import { OrvaneGateWaySetting } from './OrvaneGateWaySetting';

function OrvaneGateWaySettingView({ screen: page, state: { name, ip, panels, hasLoadFailed } }: ViewProps<OrvaneGateWaySetting>) {
  const { t } = MessageCatalog;
  const { item } = page.params;
  return (
    <GatewayPage page={page} item={item}>
      <Section>
        <GatewayField name={t('gateway_name')} placeholder={t('modal_txt7')} value={name} onChangeText={name => page.setState({ name })} />
        <ListRow title={t('gateway_setting')} value={ip} onPress={() => page.openAddress()} />
      </Section>
      {panels ? (
        <>
          <Section title={t('air_switch')}>{panels.map(panel => <ListRow key={panel.id} title={panel.name} onPress={() => page.openPanel(panel)} />)}</Section>
          <ListRow isPanel title={t('add_switch')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => page.openPanel()} />
        </>
      ) : hasLoadFailed ? <LoadFailed onRetry={() => void page.loadPanels()} /> : <WaitingRows count={2} />}
    </GatewayPage>
  );
}

export default screen(OrvaneGateWaySetting, OrvaneGateWaySettingView);
