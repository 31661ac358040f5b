import { useState } from 'react';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Section } from '../../../components/Section';
import { TimeWheels } from '../../../components/TimeWheels';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SettingPage } from '../../SettingPage';
import { dayNames } from '../../timers/repeat';
import { EditSocketTimer } from './EditSocketTimer';

function EditSocketTimerView({ screen: page, state: { value } }: ViewProps<EditSocketTimer>) {
  const { t } = MessageCatalog;
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);
  if (!value) return null;
  const { days, hour, minute, isOn } = value;
  const remove = () => {
    close();
    void page.remove();
  };
  return (
    <SettingPage page={page} title={t('timer_association')} action="add_home_txt1">
      <Section>
        <ListRow title={t('repeat_execution')} value={days && dayNames(days).join(' ')} onPress={() => page.openDays()} />
      </Section>
      <Section title={t('setting_execution_time')}>
        <TimeWheels hour={hour} minute={minute} onChange={turned => page.change(turned)} />
      </Section>
      <Section title={t('timer_association_motion')}>
        {[true, false].map(way => <ListRow key={String(way)} title={t(way ? 'on' : 'off')} checked={way === isOn} isSingle onPress={() => page.change({ isOn: way })} />)}
      </Section>
      {!page.isNew && <Section><ListRow title={t('delete_timer')} isWarning onPress={() => setIsAsking(true)} /></Section>}
      {isAsking && <Dialog message={t('modal_txt1')} isWarning onClose={close} onConfirm={remove} />}
    </SettingPage>
  );
}

export default screen(EditSocketTimer, EditSocketTimerView);
