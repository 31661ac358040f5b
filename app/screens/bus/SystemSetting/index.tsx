import { ActionSheet } from '../../../components/ActionSheet';
import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BUS_MODULE_DIMMING, BUS_MODULE_RELAY } from '../../../mesh/frames/busGateways';
import { SystemSetting } from './SystemSetting';

function SystemSettingView({ screen: page, state: { system, dialog } }: ViewProps<SystemSetting>) {
  const { t } = MessageCatalog;
  const { name } = page.params;
  const close = () => page.closeDialog();
  return (
    <Page scrolls title={name} foot={<Button title={t('add_module')} onPress={() => page.askForKind()} />}>
      <Section><ListRow title={t('gateway')} value={system?.gatewayName} onPress={() => page.openGateway()} /></Section>
      <Section>{system?.modules.map((module, index) => <ListRow key={index} title={module.name} onPress={() => page.openModule(module)} />)}</Section>
      <Section><ListRow isWarning title={t('delete')} onPress={() => page.setState({ dialog: 'delete' })} /></Section>
      {dialog === 'kind' && (
        <ActionSheet
          title={t('add_module')}
          onClose={close}
          actions={[
            { name: t('on_off_module'), onPress: () => page.addModule(BUS_MODULE_RELAY) },
            { name: t('level_module'), onPress: () => page.addModule(BUS_MODULE_DIMMING) },
          ]}
        />
      )}
      {dialog === 'delete' && <Dialog title={name} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => page.delete()} />}
    </Page>
  );
}

export default screen(SystemSetting, SystemSettingView);
