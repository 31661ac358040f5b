import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { TimeWheels } from '../../../components/TimeWheels';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { dayNames } from '../repeat';
import { AddTimer } from './AddTimer';

function AddTimerView({ screen: page, state: { days, hour, minute, isLeaving } }: ViewProps<AddTimer>) {
  const { t } = MessageCatalog;
  const names = days ? dayNames(days) : [];
  return (
    <Page
      title={t('timer_setting')} onBack={() => page.setState({ isLeaving: true })} scrolls
      foot={<Button title={t('next_step')} onPress={() => page.next()} />}
    >
      <Section>
        <ListRow title={t('repeat_execution')} subtitle={names.length > 1 && names.join(' ')} value={names.length === 1 ? names[0] : undefined} onPress={() => page.openDays()} />
      </Section>
      <Section title={t('setting_execution_time')}>
        <TimeWheels hour={hour} minute={minute} onChange={turned => page.setState(turned)} />
      </Section>
      {isLeaving && <Dialog title={t('timer_tips1')} message={t('timer_tips2')} onClose={() => page.setState({ isLeaving: false })} onConfirm={() => page.leave()} />}
    </Page>
  );
}

export default screen(AddTimer, AddTimerView);
