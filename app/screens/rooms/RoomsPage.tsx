import { FlatList, StyleSheet, View } from 'react-native';
import { Button } from '../../components/Button';
import { EmptyState } from '../../components/EmptyState';
import { HelpButton, helpButtonSpace } from '../../components/HelpButton';
import { ListRow } from '../../components/ListRow';
import { look } from '../../components/look';
import { NavButton } from '../../components/NavBar';
import { Page } from '../../components/Page';
import { SortableList } from '../../components/SortableList';
import { SortRow } from '../../components/SortRow';
import { WaitingRows } from '../../components/WaitingRows';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { ViewProps } from '../../core/Screen';
import { RoomDialogs } from './RoomDialogs';
import type { RoomList } from './RoomList';
import { LoadFailed } from '../LoadFailed';

export function RoomsPage({ screen: page, state }: ViewProps<RoomList>) {
  const { t } = MessageCatalog;
  const { sorted } = state;
  return (
    <Page
      title={t('home_details_txt3')}
      right={sorted && <NavButton name={t('add_home_txt1')} onPress={() => void page.saveOrder()} />}
      foot={!sorted && <Button title={t('add_room_txt1')} disabled={!page.canAdd} onPress={() => void page.askToAdd()} />}
    >
      {sorted ? (
        <View style={styles.sorted}>
          <SortableList
            items={sorted}
            keyOf={({ roomId }) => String(roomId)}
            nameOf={({ name }) => name}
            onMove={(from, to) => page.sorting.move(from, to)}
            renderRow={({ name }, isLifted) => <SortRow name={name} isLifted={isLifted} />}
          />
        </View>
      ) : <Rooms page={page} state={state} />}
      {page.hasHelp && !sorted && <HelpButton onPress={() => page.ask('help')} />}
      <RoomDialogs page={page} state={state} />
    </Page>
  );
}

function Rooms({ page, state: { rooms, hasLoadFailed } }: { page: RoomList; state: RoomList['state'] }) {
  if (hasLoadFailed) return <LoadFailed onRetry={() => void page.load()} />;
  if (!rooms) return <WaitingRows />;
  return (
    <FlatList
      data={rooms}
      keyExtractor={({ roomId }) => String(roomId)}
      ListEmptyComponent={<EmptyState />}
      contentContainerStyle={styles.list}
      renderItem={({ item: room }) => <ListRow isPanel title={room.name} onPress={page.openRoom && (() => page.openRoom?.(room))} onLongPress={() => void page.openMenu(room)} />}
    />
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1, paddingBottom: helpButtonSpace },
  sorted: { flex: 1, paddingTop: look.gap },
});
