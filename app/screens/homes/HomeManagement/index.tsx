import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { LongSection } from '../../../components/LongSection';
import { Page } from '../../../components/Page';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { SwitchDialogs } from '../switching/SwitchDialogs';
import { HomeManagement } from './HomeManagement';

function HomeManagementView({ screen: page, state: { data, isRefreshing, mayCreate } }: ViewProps<HomeManagement>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('home_management')}
      foot={mayCreate && <Button title={t('create_home_btn')} onPress={() => page.createHome()} />}
    >
      {data ? (
        <LongSection
          items={data} keyOf={({ uuid }) => uuid} nameOf={({ name }) => name} empty={<EmptyState />}
          refreshing={isRefreshing} onRefresh={() => page.refresh()}
          renderRow={row => <ListRow title={row.name} icon={<Icon name="IE_ICON_HOME_TOP" size={22} />} onPress={() => page.choose(row)} />}
        />
      ) : <WaitingRows />}
      <SwitchDialogs homeSwitch={page.homeSwitch} />
    </Page>
  );
}

export default screen(HomeManagement, HomeManagementView);
