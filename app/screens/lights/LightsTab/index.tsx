import { FlatList, StyleSheet, View } from 'react-native';
import { EmptyState } from '../../../components/EmptyState';
import { HelpButton, helpButtonSpace } from '../../../components/HelpButton';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavBar, NavButton } from '../../../components/NavBar';
import { TabView } from '../../../components/TabView';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { AddingDialogs } from '../../adding/AddingDialogs';
import { useCanAdd } from '../../adding/canAdd';
import { addingMenu } from '../../tabs/addingMenu';
import { NoDevices } from '../../tabs/NoDevices';
import type { RoomTabState } from '../../tabs/RoomTab';
import { RoomScene } from '../RoomScene';
import { FullControl } from '../tiles/FullControl';
import { SortedTiles, TileList } from '../tiles/TileList';
import { Dialogs } from './Dialogs';
import { LightsTab } from './LightsTab';

interface Props {
  screen: LightsTab;
  state: RoomTabState;
}

function LightsTabView({ screen: page, state }: Props) {
  const t = MessageCatalog.t;
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  // New devices go into the room that is shown. A new home has none yet.
  const canAdd = useCanAdd() && (state.roomId > 0 || state.rooms.length < 2);
  const hasHelp = isProvider() && isOwnTheme && !isDemo();
  return (
    <View style={styles.fill}>
      <NavBar
        title={state.isNoNetwork && !isOwnTheme ? t('page1_txt1') : state.roomName}
        titleIcon="ARROW_ICON_DOWN"
        isTitleFaint={!state.isJoinMesh}
        onTitlePress={() => page.openRooms()}
        right={state.sorted ? <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} /> : (
          <>
            {isProvider() && <NavButton name={t('find_light_mode')} icon="LIGHT_ICON_CZ" onPress={() => page.findLights()} />}
            {canAdd && <NavButton name={t('room_details_txt1')} icon="ADD_ICON" onPress={() => page.adding.open()} />}
          </>
        )}
      />
      <TabView
        tabs={[t('bottom2'), t('sensor_scene')]}
        page={state.tabIndex}
        onPage={index => page.choosePage(index as 0 | 1)}
        isLocked
        disable={!!state.sorted}
      >
        {index => (index === 1 ? <Scenes screen={page} state={state} /> : state.sorted ? <SortedTiles page={page} tiles={state.sorted} /> : <Lights screen={page} state={state} canAdd={canAdd} hasHelp={hasHelp} />)}
      </TabView>
      {hasHelp && state.tabIndex === 0 && !state.sorted && <HelpButton onPress={() => page.setState({ dialog: 'help' })} />}
      <Dialogs page={page} state={state} />
      <AddingDialogs adding={page.adding} menu={addingMenu(page)} rooms={state.rooms} room={page.addingRoom} />
    </View>
  );
}

const Scenes = ({ screen: { navigation }, state: { isNoNetwork, roomId } }: Props) =>
  (isNoNetwork ? <EmptyState /> : <RoomScene option={{ groupId: roomId }} navigation={navigation} />);

function Lights({ screen: page, state, canAdd, hasHelp }: Props & { canAdd: boolean; hasHelp: boolean }) {
  const { tiles, rows, units } = state;
  const list = {
    ListEmptyComponent: <NoDevices page={page} canAdd={canAdd} />,
    refreshing: state.refreshing,
    onRefresh: () => page.refresh(),
    contentContainerStyle: [styles.list, hasHelp && styles.aboveHelp],
  };
  return (
    <View key={state.locale} style={styles.fill}>
      {tiles.length + rows.length > 0 && <FullControl page={page} units={units} />}
      {state.roomId === 0 ? (
        <FlatList
          {...list}
          data={rows}
          keyExtractor={({ roomId }) => String(roomId)}
          renderItem={({ item }) => <ListRow isPanel title={item.name} onPress={() => page.openRoom(item)} style={styles.room} />}
        />
      ) : (
        // Each room's list starts at its top.
        <TileList key={state.roomId} {...list} page={page} tiles={tiles} />
      )}
    </View>
  );
}

export default screen(LightsTab, LightsTabView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { flexGrow: 1, paddingBottom: look.gap },
  aboveHelp: { paddingBottom: helpButtonSpace },
  room: { marginTop: 0, marginBottom: look.gap },
});
