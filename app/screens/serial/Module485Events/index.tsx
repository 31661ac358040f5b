import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LoadFailed } from '../../LoadFailed';
import { LearnDialog } from '../LearnDialog';
import { Module485Events } from './Module485Events';

const { t } = MessageCatalog;

function Module485EventsView({ screen: page, state: { events, fault } }: ViewProps<Module485Events>) {
  return (
    <Page
      title={t('event_configuration')} scrolls
      right={page.canAdd && <NavButton name={t('add_trigger_action')} icon="ADD_ICON" onPress={() => page.add()} />}
    >
      {!events ? (fault === undefined ? <WaitingRows /> : <LoadFailed reason={fault || t('toast29')} onRetry={() => void page.load()} />)
        : !events.length ? <EmptyState text={`${t('ble_485_tips1')}\n${t('ble_485_tips2')}`} />
          : (
            <Section note={t('ble_485_tips2')}>
              {events.map(event => <ListRow key={event.button} title={`${t('serial_number')}${event.button + 1}`} value={event.name} onPress={() => page.open(event)} />)}
            </Section>
          )}
      <LearnDialog learning={page.learning} title={page.newName} onConfirm={() => void page.confirm()} />
    </Page>
  );
}

export default screen(Module485Events, Module485EventsView);
