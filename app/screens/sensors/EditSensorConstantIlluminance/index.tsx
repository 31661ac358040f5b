import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { UNREAD } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { EffectivePeriodRow } from '../EffectivePeriodRow';
import { ModeSection } from '../modes';
import { NumberSection, TargetSection } from '../PresenceModePage';
import { EditSensorConstantIlluminance } from './EditSensorConstantIlluminance';

const { t } = MessageCatalog;
const luxText = (lux: number) => `${lux} ${t('lux')}`;

function EditSensorConstantIlluminanceView({ screen: page, state: { value } }: ViewProps<EditSensorConstantIlluminance>) {
  const { lux } = useObservable(page.surroundings.measured);
  return (
    <SettingPage page={page} title={t('constant_illumination_mode')}>
      <ModeSection page={page} mode={page.mode} />
      <TargetSection page={page} name="sensor_constant_illumination_txt2" />
      {page.measuresLight && (
        <Section title={t('edit_sensor_new_tips2')}>
          <ListRow title={t('current_illumination')} subtitle={t('edit_sensor_new_tips3')} value={lux === undefined ? UNREAD : luxText(lux)} />
        </Section>
      )}
      <NumberSection page={page} name="target_lux" note="sensor_constant_illumination_txt3" value={value?.targetLux} text={luxText} onPress={() => page.chooseLux()} />
      <Section note={t('edit_sensor_new_tips10')}>
        <EffectivePeriodRow period={value?.period} isAsked={!!value} onChange={period => page.change({ period })} />
      </Section>
    </SettingPage>
  );
}

export default screen(EditSensorConstantIlluminance, EditSensorConstantIlluminanceView);
