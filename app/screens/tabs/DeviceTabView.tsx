import { useMemo } from 'react';
import { FlatList, SectionList, StyleSheet, View } from 'react-native';
import { ListRow } from '../../components/ListRow';
import { LoadFaultDialog } from '../../components/LoadFaultDialog';
import { look } from '../../components/look';
import { NavBar, NavButton } from '../../components/NavBar';
import { TabView } from '../../components/TabView';
import { Text } from '../../components/Text';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { ViewProps } from '../../core/Screen';
import { AddingDialogs } from '../adding/AddingDialogs';
import { useCanAdd } from '../adding/canAdd';
import { CurtainBar } from '../curtains/CurtainBar';
import { MenuDialogs } from '../lights/tiles/MenuDialogs';
import { SortedTiles, TileList } from '../lights/tiles/TileList';
import { TileView } from '../lights/tiles/TileView';
import { addingMenu } from './addingMenu';
import type { DeviceTab } from './DeviceTab';
import { NoDevices } from './NoDevices';
import { RoomPicker } from './RoomPicker';
import { roomSections } from './roomSections';

type Props = ViewProps<DeviceTab>;

/** The curtains or the sensors of a room, and of the whole home. */
export function DeviceTabView(props: Props) {
  const { screen: page, state } = props;
  const { t } = MessageCatalog;
  // New devices go into the room that is shown.
  const canAdd = useCanAdd() && state.tabIndex === 0;
  return (
    <View style={styles.fill}>
      <NavBar
        title={state.isNoNetwork && !AppGlobals.IS_THEME_IMAGE_LOCAL ? t('page1_txt1') : state.roomName}
        titleIcon="ARROW_ICON_DOWN"
        isTitleFaint={!state.isJoinMesh}
        onTitlePress={() => page.openRooms()}
        right={state.sorted
          ? <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} />
          : canAdd && <NavButton name={t('room_details_txt1')} icon="ADD_ICON" onPress={() => page.adding.open()} />}
      />
      <TabView tabs={[t('room'), t('room0')]} page={state.tabIndex} onPage={index => page.choosePage(index as 0 | 1)} isLocked disable={!!state.sorted}>
        {index => index === state.tabIndex && (state.sorted ? <SortedTiles page={page} tiles={state.sorted} /> : <Devices {...props} canAdd={canAdd} />)}
      </TabView>
      <Dialogs {...props} />
      <AddingDialogs adding={page.adding} menu={addingMenu(page)} rooms={state.rooms} room={page.addingRoom} />
    </View>
  );
}

function Devices({ screen: page, state, canAdd }: Props & { canAdd: boolean }) {
  const { tiles, rows, units, rooms, tabIndex } = state;
  const sections = useMemo(() => (tabIndex === 1 ? roomSections(tiles, rooms) : []), [tabIndex, tiles, rooms]);
  const list = {
    ListEmptyComponent: <NoDevices page={page} canAdd={canAdd} />,
    refreshing: state.refreshing,
    onRefresh: () => page.refresh(),
    contentContainerStyle: styles.list,
  };
  return (
    <View key={state.locale} style={styles.fill}>
      {page.kind === 'curtain' && units.length > 0 && <CurtainBar groupId={page.whole.groupId} units={units} />}
      {tabIndex === 1 ? (
        <SectionList
          {...list}
          sections={sections}
          keyExtractor={({ uid }) => uid}
          renderSectionHeader={({ section }) => <Text role="heading" style={styles.heading}>{section.title}</Text>}
          renderItem={({ item }) => <TileView tile={item} actions={page} />}
          stickySectionHeadersEnabled={false}
          windowSize={7}
        />
      ) : rows.length ? (
        <FlatList
          {...list}
          data={rows}
          keyExtractor={({ roomId }) => String(roomId)}
          renderItem={({ item }) => <ListRow isPanel title={item.name} onPress={() => page.openRoom(item)} style={styles.room} />}
        />
      ) : <TileList key={state.roomId} {...list} page={page} tiles={tiles} />}
    </View>
  );
}

function Dialogs({ screen: page, state }: Props) {
  switch (state.dialog) {
    case 'rooms':
      return <RoomPicker page={page} state={state} />;
    case 'loadFault': {
      const { fault } = page;
      return fault && <LoadFaultDialog roomName={fault.hardRoomName} deviceName={fault.hardName} onClose={() => page.closeDialog()} onConfirm={() => page.followFault()} />;
    }
    default:
      return <MenuDialogs page={page} dialog={state.dialog} />;
  }
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { flexGrow: 1, paddingBottom: look.gap },
  room: { marginTop: 0, marginBottom: look.gap },
  heading: { marginTop: 10, marginBottom: 8, marginHorizontal: look.gap + look.inset, fontSize: look.small, fontWeight: '600', color: look.faint },
});
