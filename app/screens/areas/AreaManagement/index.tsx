import { StyleSheet, View } from 'react-native';
import { EmptyState } from '../../../components/EmptyState';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { LongSection } from '../../../components/LongSection';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { SortableList } from '../../../components/SortableList';
import { SortRow } from '../../../components/SortRow';
import { WaitingRows } from '../../../components/WaitingRows';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { RemovalQuestions } from '../../homes/RemovalQuestions';
import { LoadFailed } from '../../LoadFailed';
import { AreaManagement } from './AreaManagement';

function AreaManagementView({ screen: page, state: { areas, isRead, sorted, leaving } }: ViewProps<AreaManagement>) {
  const { t } = MessageCatalog;
  return (
    <Page
      title={t('area_management')}
      right={sorted
        ? <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} />
        : <NavButton name={t('sort')} icon="ICON_MOVE" disabled={areas.length < 2} onPress={() => page.startSorting()} />}
    >
      {sorted ? (
        <View style={styles.sorted}>
          <SortableList
            items={sorted} keyOf={({ uid }) => uid} nameOf={({ name }) => name}
            onMove={(from, to) => page.sorting.move(from, to)}
            renderRow={({ name }, isLifted) => <SortRow name={name} isLifted={isLifted} />}
          />
        </View>
      ) : (
        <LongSection
          items={areas} keyOf={({ uid }) => uid} nameOf={({ name }) => name}
          empty={isRead ? <EmptyState /> : isRead === false ? <LoadFailed onRetry={() => void page.load()} /> : <WaitingRows />}
          renderRow={area => <ListRow title={area.name} onPress={() => page.openArea(area)} onLongPress={() => void page.askToDelete(area)} />}
        />
      )}
      {leaving && (
        <RemovalQuestions
          first={{ title: leaving.name, message: t('delete_area_tips2') }} again={{ title: leaving.name, message: t('delete_area_tips3') }}
          onClose={() => page.setState({ leaving: undefined })} onConfirm={() => void page.delete()}
        />
      )}
    </Page>
  );
}

export default screen(AreaManagement, AreaManagementView);

const styles = StyleSheet.create({ sorted: { flex: 1, paddingTop: look.gap } });
