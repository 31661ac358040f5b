import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LoadFailed } from '../../LoadFailed';
import { GatewayField, GatewayPage } from '../GatewayPage';
import { OrvaneSetting } from './OrvaneSetting';

function OrvaneSettingView({ screen: page, state: { name, deviceId, units, hasLoadFailed } }: ViewProps<OrvaneSetting>) {
  const { t } = MessageCatalog;
  const { item } = page.params;
  return (
    <GatewayPage page={page} item={item} title={t('orvane')}>
      <Section>
        <GatewayField name={t('name').trim()} placeholder={t('modal_txt7')} value={name} onChangeText={name => page.setState({ name })} />
        <GatewayField name={t('device_id')} placeholder={t('bus_system_tips5')} value={deviceId} keyboardType="number-pad" onChangeText={deviceId => page.setState({ deviceId })} />
      </Section>
      {units ? (
        <>
          <Section>{units.map(unit => <ListRow key={unit.id} title={unit.name} />)}</Section>
          <ListRow isPanel title={t('add_trigger_action')} icon={<Icon name="CG_ADD_ICON" size={22} />} onPress={() => page.chooseUnits()} />
        </>
      ) : hasLoadFailed ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows count={2} />}
    </GatewayPage>
  );
}

export default screen(OrvaneSetting, OrvaneSettingView);
