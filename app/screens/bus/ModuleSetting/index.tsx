import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BUS_MODULE_RELAY } from '../../../mesh/frames/busGateways';
import { ModuleSetting } from './ModuleSetting';

const relay = { title: 'on_off_setting', name: 'on_off_name', id: 'on_off_id' } as const satisfies Record<string, MessageKey>;
const dimming = { title: 'level_setting', name: 'level_name', id: 'level_id' } as const satisfies Record<string, MessageKey>;

function ModuleSettingView({ screen: page, state: { name, moduleId, channels, isDeleting } }: ViewProps<ModuleSetting>) {
  const { t } = MessageCatalog;
  const words = page.params.moduleType === BUS_MODULE_RELAY ? relay : dimming;
  return (
    <Page scrolls title={t(words.title)} foot={<Button title={t('add_home_txt1')} onPress={() => page.finish()} />}>
      <Section>
        <FieldRow name={t(words.name)} placeholder={t('modal_txt7')} value={name} onChangeText={text => page.setState({ name: text })} />
        <FieldRow name={t(words.id)} placeholder={t('bus_system_tips5')} value={moduleId} onChangeText={text => page.setState({ moduleId: text })} />
      </Section>
      <Section>
        {channels.map((channel, index) => (
          <ListRow
            key={index}
            title={channel.name}
            icon={<Icon name={channel.isLevel ? 'LAMP_ICON_BRIGHT_NOR' : 'LAMP_ICON_ON_NOR'} size={22} />}
            isOn={channel.isLoad} onPress={() => page.toggle(channel)}
          />
        ))}
      </Section>
      <Section><ListRow isWarning title={t('delete')} onPress={() => page.setState({ isDeleting: true })} /></Section>
      {isDeleting && <Dialog title={name} message={t('modal_txt1')} isWarning onClose={() => page.setState({ isDeleting: false })} onConfirm={() => page.delete()} />}
    </Page>
  );
}

export default screen(ModuleSetting, ModuleSettingView);
