import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { TextField } from '../../../components/TextField';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { BusSystem } from './BusSystem';

function BusSystemView({ screen: page, state: { names, isAdding, name } }: ViewProps<BusSystem>) {
  const { t } = MessageCatalog;
  return (
    <Page
      scrolls
      title={t('bus_system')}
      foot={<Button title={t('add_bus_system')} onPress={() => page.setState({ isAdding: true })} />}
    >
      {names.length === 0 && <EmptyState />}
      {names.map(system => <ListRow key={system} isPanel title={system} onPress={() => page.navigation.navigate('SystemSetting', { name: system })} />)}
      {isAdding && (
        <Dialog title={t('modal_txt7')} onClose={() => page.setState({ isAdding: false })} onConfirm={() => page.add()}>
          <TextField name={t('modal_txt7')} placeholder={t('modal_txt7')} value={name} onChangeText={text => page.setState({ name: text })} onSubmit={() => page.add()} autoFocus />
        </Dialog>
      )}
    </Page>
  );
}

export default screen(BusSystem, BusSystemView);
