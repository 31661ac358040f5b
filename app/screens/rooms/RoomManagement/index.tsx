import { FlatList, StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { EmptyState } from '../../../components/EmptyState';
import { HelpButton, helpButtonSpace } from '../../../components/HelpButton';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { SortableList } from '../../../components/SortableList';
import { SORT_ROW_HEIGHT, SortRow } from '../../../components/SortRow';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { RoomsUnread } from '../RoomsUnread';
import { Dialogs } from './Dialogs';
import { RoomManagement } from './RoomManagement';

function RoomManagementView({ screen: page, state }: ViewProps<RoomManagement>) {
  const { t } = MessageCatalog;
  const { sorted } = state;
  return (
    <Page
      title={t('home_details_txt3')}
      onBack={() => page.navigation.goBack()}
      right={sorted && <NavButton name={t('add_home_txt1')} onPress={() => void page.saveOrder()} />}
      foot={!sorted && <Button title={t('add_room_txt1')} disabled={!state.rooms} onPress={() => void page.askToAdd()} />}
    >
      {sorted ? (
        <View style={styles.sorted}>
          <SortableList
            items={sorted}
            keyOf={({ roomId }) => String(roomId)}
            nameOf={({ name }) => name}
            rowHeight={SORT_ROW_HEIGHT}
            onMove={(from, to) => page.sorting.move(from, to)}
            renderRow={({ name }, isLifted) => <SortRow name={name} isLifted={isLifted} />}
          />
        </View>
      ) : <Rooms page={page} state={state} />}
      {AppGlobals.IS_THEME_IMAGE_LOCAL && isProvider() && !isDemo() && !sorted && <HelpButton onPress={() => page.ask('help')} />}
      <Dialogs page={page} state={state} />
    </Page>
  );
}

function Rooms({ page, state: { rooms, isUnread } }: { page: RoomManagement; state: RoomManagement['state'] }) {
  if (isUnread) return <RoomsUnread onRetry={() => void page.load()} />;
  if (!rooms) return <WaitingRows />;
  return (
    <FlatList
      data={rooms}
      keyExtractor={({ roomId }) => String(roomId)}
      ListEmptyComponent={<EmptyState text={MessageCatalog.t('toast10')} />}
      contentContainerStyle={styles.list}
      renderItem={({ item: room }) => <ListRow isPanel title={room.name} onPress={() => page.openRoom(room)} onLongPress={() => void page.openMenu(room)} />}
    />
  );
}

export default screen(RoomManagement, RoomManagementView);

const styles = StyleSheet.create({
  list: { flexGrow: 1, paddingBottom: helpButtonSpace },
  sorted: { flex: 1, paddingTop: look.gap },
});
