import { Button } from '../../../components/Button';
import { Dialog } from '../../../components/Dialog';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { TextField } from '../../../components/TextField';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { NetManagement } from './NetManagement';

/** Longest password of a mesh. */
const PASSWORD_LENGTH = 4;

/** Includes the home, as the first network of every home has the same name. */
const subtitleOf = ({ home }: { home: string }) => [MessageCatalog.t('home_manage_txt2'), home].filter(Boolean).join(' · ');

function NetManagementView({ screen: page, state: { networks, connected, isRefreshing, asked, password } }: ViewProps<NetManagement>) {
  const { t } = MessageCatalog;
  const join = () => asked && void page.join(asked, password);
  return (
    <Page title={t('page1_txt6')}>
      <LongSection
        items={networks ?? []}
        keyOf={({ meshId }) => meshId}
        refreshing={isRefreshing}
        onRefresh={() => page.refresh()}
        head={connected && (
          <ListRow
            isPanel title={connected.name} subtitle={t('home_manage_txt1')} icon={<Icon name="SET_ICON_SIGNAL" size={22} />}
            onPress={() => page.navigation.navigate('NetDetails', connected)}
          />
        )}
        empty={networks ? <EmptyState><Button title={t('system_not_found_tips2')} isBusy={isRefreshing} onPress={() => page.refresh()} /></EmptyState> : <WaitingRows />}
        renderRow={network => (
          <ListRow
            title={network.name} subtitle={network.saved && subtitleOf(network.saved)}
            icon={<Icon name="SET_ICON_SIGNAL" size={22} />} onPress={() => page.choose(network)}
          />
        )}
      />
      {asked && (
        <Dialog title={asked.name} onClose={() => page.setState({ asked: undefined })} onConfirm={join}>
          <TextField
            name={t('add_home_txt4')} value={password} placeholder={t('add_home_txt5')} secret maxLength={PASSWORD_LENGTH} autoComplete="off" autoFocus
            onChangeText={text => page.setState({ password: text })} onSubmit={join}
          />
        </Dialog>
      )}
    </Page>
  );
}

export default screen(NetManagement, NetManagementView);
