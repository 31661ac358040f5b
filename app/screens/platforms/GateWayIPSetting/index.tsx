import { Dialog } from '../../../components/Dialog';
import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { GateWayIPSetting } from './GateWayIPSetting';

const fields = [
  { field: 'ipAddress', name: 'ip_address', placeholder: 'gateway_tips1' },
  { field: 'subnetMask', name: 'subnet_mask', placeholder: 'gateway_tips2' },
  { field: 'router', name: 'router', placeholder: 'gateway_tips3' },
] as const;

function GateWayIPSettingView({ screen: page, state: { value } }: ViewProps<GateWayIPSetting>) {
  const { t } = MessageCatalog;
  const isRestartWanted = useObservable(page.isRestartWanted);
  return (
    <SettingPage page={page} title={t('ip_setting')}>
      <Choices choices={[{ value: 0, name: t('auto') }, { value: 1, name: t('manual') }]} chosen={value.ipType} onChoose={ipType => page.change({ ipType })} />
      {value.ipType === 1 && (
        <Section>
          {fields.map(({ field, name, placeholder }) => (
            <FieldRow key={field} name={t(name)} placeholder={t(placeholder)} value={value[field] ?? ''} onChangeText={text => page.change({ [field]: text.trim() })} />
          ))}
        </Section>
      )}
      {isRestartWanted && (
        <Dialog message={t('gateway_tips')} onClose={() => page.isRestartWanted.set(false)} buttons={[{ name: t('close'), kind: 'main', onPress: () => page.saved() }]} />
      )}
    </SettingPage>
  );
}

export default screen(GateWayIPSetting, GateWayIPSettingView);
