import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { TextField } from '../../../components/TextField';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { FoundDevices } from '../../adding/FoundDevices';
import { AreaDetails } from './AreaDetails';

function AreaDetailsView({ screen: page, state: { name, gateway, deviceCount, typedName } }: ViewProps<AreaDetails>) {
  const { t } = MessageCatalog;
  const { adding } = page;
  const { step } = useObservable(adding.state);
  const rename = () => void page.rename();
  return (
    <Page
      title={name} scrolls
      foot={page.canJoin && <Button title={t('switch_area')} onPress={() => page.join()} />}
    >
      <Section>
        <ListRow title={t('area_name')} value={name} onPress={() => page.startRenaming()} />
        <ListRow title={t('bl_net_management')} onPress={() => page.openNetwork()} />
        <ListRow title={t('device_list')} value={String(deviceCount ?? '–')} onPress={page.hasDevices ? () => page.openDevices() : undefined} />
      </Section>
      <Section>
        {gateway ? (
          <ListRow
            title={t('gate_way_bridge')} value={t(gateway.isLine ? 'line' : 'offline')} onPress={() => page.openGateway(gateway)}
            icon={<Icon name={gateway.isLine ? 'DSF_ICON_HOMEKIT_ONLINE' : 'DSF_ICON_HOMEKIT_OFFLINE'} size={24} />}
          />
        ) : <ListRow title={t('gate_way_bridge')} subtitle={t('add_gateway')} icon={<Icon name="DSF_ICON_ADD" size={24} />} onPress={() => void page.addGateway()} />}
      </Section>
      {step === 'found' && <FoundDevices scan={adding.scan} onClose={() => page.closeAdding()} onConfirm={() => adding.confirm()} />}
      {typedName !== undefined && (
        <Dialog title={t('modal_txt7')} onClose={() => page.ask(undefined)} onConfirm={rename}>
          <TextField name={t('modal_txt7')} placeholder={t('modal_txt7')} value={typedName} onChangeText={text => page.ask(text)} onSubmit={rename} autoFocus />
        </Dialog>
      )}
    </Page>
  );
}

export default screen(AreaDetails, AreaDetailsView);
