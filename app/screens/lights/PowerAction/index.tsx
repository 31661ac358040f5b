import { useRoute } from '@react-navigation/native';
import { FieldRow } from '../../../components/FieldRow';
import { Section } from '../../../components/Section';
import { Choices } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { ParamsOf } from '../../../core/routes';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { LoadPower } from './LoadPower';
import { PowerAction } from './PowerAction';

function PowerActionView({ screen: page, state: { value } }: ViewProps<PowerAction>) {
  return (
    <SettingPage page={page} title={MessageCatalog.t('power_on_default_action')}>
      <Choices choices={page.choices} chosen={value?.type} onChoose={type => page.choose(type)} />
    </SettingPage>
  );
}

function LoadPowerView({ screen: page, state: { value } }: ViewProps<LoadPower>) {
  const t = MessageCatalog.t;
  return (
    <SettingPage page={page} title={t('power_txt')}>
      <Section>
        <FieldRow name={t('power_txt')} placeholder={t('power_txt1')} keyboardType="numeric" value={value?.power ?? ''} onChangeText={power => page.change({ power })} />
      </Section>
    </SettingPage>
  );
}

const Action = screen(PowerAction, PowerActionView);
const Power = screen(LoadPower, LoadPowerView);

export default function PowerActionRoute() {
  const { type } = useRoute().params as ParamsOf<'PowerAction'>;
  return type === 'power' ? <Power /> : <Action />;
}
