import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { AddingDialogs } from '../../adding/AddingDialogs';
import { useCanAdd } from '../../adding/canAdd';
import { Modules485 } from './Modules485';

function Modules485View({ screen: page, state: { modules } }: ViewProps<Modules485>) {
  const { t } = MessageCatalog;
  const canAdd = useCanAdd();
  return (
    <Page
      title={t('ble_485')} scrolls
      right={canAdd && <NavButton name={t('add_module')} icon="ADD_ICON" onPress={() => page.add()} />}
    >
      {!modules ? <WaitingRows /> : !modules.length ? <EmptyState /> : (
        <Section>
          {modules.map(module => <ListRow key={module.uid} title={module.name} isOffline={!module.isLine} onPress={() => page.open(module)} />)}
        </Section>
      )}
      <AddingDialogs adding={page.adding} rooms={[]} room={page.addingRoom} />
    </Page>
  );
}

export default screen(Modules485, Modules485View);
