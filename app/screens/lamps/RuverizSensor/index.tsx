import { CheckBox } from '../../../components/CheckBox';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { ToggleRow, UNREAD, ValueRow } from '../../../components/SettingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import type { PartSteps } from '../../../home/sensors/deskSensing';
import { EffectivePeriodRow } from '../../sensors/EffectivePeriodRow';
import { seconds } from '../../sensors/PresenceModePage';
import { SettingPage } from '../../SettingPage';
import { RuverizSensor } from './RuverizSensor';

const { t } = MessageCatalog;

const lightText = ({ level, temperature }: PartSteps) => `${t('level')}${level}% ${t('temperature')}${temperature}%`;

function RuverizSensorView({ screen: page, state: { value = {} } }: ViewProps<RuverizSensor>) {
  const { hasLight, lux, motion, period } = value;
  const parts = motion?.parts.map((part, unit) => ({ part, unit, name: page.partName(unit) })) ?? [];
  const working = parts.filter(({ part }) => part.isTicked);
  return (
    <SettingPage page={page} title={page.params.name} action="save_config">
      <Section>
        <ToggleRow name={t('light_sensing')} isOn={hasLight} onChange={isOn => page.change({ hasLight: isOn })} />
      </Section>
      <Section title={t('edit_sensor_new_tips2')}>
        <ListRow title={t('current_illumination')} subtitle={t('edit_sensor_new_tips3')} value={lux === undefined ? UNREAD : `${lux} ${t('lux')}`} />
      </Section>
      <Section>
        <ToggleRow name={t('movement_sensing')} isOn={motion?.isOn} onChange={isOn => page.changeMotion({ isOn })} />
      </Section>
      {parts.length > 0 && (
        <Section title={t('associated_lighting_fixtures')}>
          {parts.map(({ part, unit, name }) => (
            <ListRow
              key={unit} title={name} subtitle={lightText(part)} onPress={() => page.openLight(unit, part)}
              right={<CheckBox name={t(unit ? 'down_light' : 'up_light')} checked={part.isTicked} onPress={() => page.changePart(unit, { isTicked: !part.isTicked })} />}
            />
          ))}
        </Section>
      )}
      {working.length > 0 && (
        <>
          <Section title={t('unmanned_time')}>
            {working.map(({ part, unit, name }) => <ValueRow key={unit} name={name} value={seconds(part.time)} onPress={() => page.openTime(unit, part)} />)}
          </Section>
          <Section title={t('unmanned_action')}>
            {working.map(({ part, unit, name }) => <ValueRow key={unit} name={name} value={`${part.finalLevel}%`} onPress={() => page.openFinalLevel(unit, part)} />)}
          </Section>
        </>
      )}
      <Section note={t('edit_sensor_new_tips15')}>
        <ValueRow name={t('trigger_interval')} value={motion && seconds(motion.interval)} onPress={() => motion && page.openInterval(motion)} />
      </Section>
      <Section note={t('edit_sensor_new_tips10')}>
        <EffectivePeriodRow period={period} onChange={chosen => page.change({ period: chosen })} />
      </Section>
    </SettingPage>
  );
}

export default screen(RuverizSensor, RuverizSensorView);
