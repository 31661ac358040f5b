import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { TimeWheels } from '../../../components/TimeWheels';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { DeleteTimer } from '../../timers/DeleteTimer';
import { dayNames } from '../../timers/repeat';
import { EditSocketTimer } from './EditSocketTimer';

function EditSocketTimerView({ screen: page, state: { value } }: ViewProps<EditSocketTimer>) {
  const { t } = MessageCatalog;
  if (!value) return null;
  const { days, hour, minute, isOn } = value;
  return (
    <SettingPage page={page} title={t('timer_association')}>
      <Section>
        <ListRow title={t('repeat_execution')} value={days && dayNames(days).join(' ')} onPress={() => page.openDays()} />
      </Section>
      <Section title={t('setting_execution_time')}>
        <TimeWheels hour={hour} minute={minute} onChange={turned => page.change(turned)} />
      </Section>
      <Section title={t('timer_association_motion')}>
        {[true, false].map(way => <ListRow key={String(way)} title={t(way ? 'on' : 'off')} checked={way === isOn} isSingle onPress={() => page.change({ isOn: way })} />)}
      </Section>
      <DeleteTimer page={page} />
    </SettingPage>
  );
}

export default screen(EditSocketTimer, EditSocketTimerView);
