import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { Toggle } from '../../../components/Toggle';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { dayNames, timeText } from '../../timers/repeat';
import { SocketTimer } from './SocketTimer';

function SocketTimerView({ screen: page }: ViewProps<SocketTimer>) {
  const { t } = MessageCatalog;
  const { own: timers } = page;
  return (
    <Page
      title={t('timer')} scrolls
      foot={<Button title={t('add_auto_scene')} disabled={!timers} onPress={() => page.add()} />}
    >
      {!timers && <WaitingRows />}
      {timers?.length === 0 && <EmptyState />}
      <Section>
        {timers?.map(timer => {
          const when = `${dayNames(timer.days).join(' ')}: ${timeText(timer.hour, timer.minute)}`;
          return (
            <ListRow
              key={timer.id} title={when} value={t(timer.isOn ? 'on' : 'off')} onPress={() => page.open(timer)}
              right={<Toggle name={when} isOn={timer.isEnabled} disabled={page.isTurning(timer)} onChange={() => void page.turn(timer)} />}
            />
          );
        })}
      </Section>
    </Page>
  );
}

export default screen(SocketTimer, SocketTimerView);
