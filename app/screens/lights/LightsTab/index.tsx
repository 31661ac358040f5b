import { useMemo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { tileLampIcon } from '../../../components/deviceIcons';
import { EmptyState } from '../../../components/EmptyState';
import { HelpButton, helpButtonSpace } from '../../../components/HelpButton';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { look } from '../../../components/look';
import { NavBar, NavButton } from '../../../components/NavBar';
import { SortableList } from '../../../components/SortableList';
import { SORT_ROW_HEIGHT, SortRow } from '../../../components/SortRow';
import { TabView } from '../../../components/TabView';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { useUnits } from '../../../mesh/devices/useUnits';
import { isOnCloud } from '../../../mesh/road/road';
import { AddingDialogs } from '../../adding/AddingDialogs';
import { MigrationDialogs } from '../migration/MigrationDialogs';
import { RoomScene } from '../RoomScene';
import { tileName } from '../tiles/names';
import { standingOf } from '../tiles/standing';
import { tileHeight, TileView } from '../tiles/TileView';
import type { LightTile } from '../tiles/types';
import { addingMenu } from './addingMenu';
import { Dialogs } from './Dialogs';
import { FullControl } from './FullControl';
import { LightsTab, type LightsTabState } from './LightsTab';

interface Props {
  screen: LightsTab;
  state: LightsTabState;
}

function LightsTabView({ screen: page, state }: Props) {
  const t = MessageCatalog.t;
  const isProvider = AppGlobals.PROVIDER.includes(String(AppGlobals.AUTHORITY));
  const isOwnTheme = AppGlobals.IS_THEME_IMAGE_LOCAL;
  // New devices go into the room that is shown. A new home has none yet.
  const canAdd = !isDemo() && !isOnCloud() && (state.roomId > 0 || state.rooms.length < 2);
  const hasHelp = isProvider && isOwnTheme && !isDemo();
  return (
    <View style={styles.fill}>
      <NavBar
        title={state.isNoNetwork && !isOwnTheme ? t('page1_txt1') : state.roomName}
        titleIcon="ARROW_ICON_DOWN"
        isTitleFaint={!state.isJoinMesh}
        onTitlePress={() => page.openRooms()}
        right={state.sorted ? <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} /> : (
          <>
            {isProvider && <NavButton name={t('find_light_mode')} icon="LIGHT_ICON_CZ" onPress={() => page.findLights()} />}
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
        {index => (index === 1 ? <RoomScene option={{ groupId: state.roomId }} /> : state.sorted ? <SortList page={page} tiles={state.sorted} /> : <Lights screen={page} state={state} hasHelp={hasHelp} />)}
      </TabView>
      {hasHelp && state.tabIndex === 0 && !state.sorted && <HelpButton onPress={() => page.setState({ dialog: 'help' })} />}
      <Dialogs page={page} state={state} />
      <MigrationDialogs migration={page.menu.migration} />
      <AddingDialogs adding={page.adding} menu={addingMenu(page)} rooms={state.rooms} room={page.addingRoom} />
    </View>
  );
}

function Lights({ screen: page, state, hasHelp }: Props & { hasHelp: boolean }) {
  const { tiles, rows, units } = state;
  const offsets = useMemo(() => {
    let offset = 0;
    return tiles.map(tile => {
      const place = { length: tileHeight(tile), offset };
      offset += place.length;
      return place;
    });
  }, [tiles]);

  const list = {
    ListEmptyComponent: state.roomId !== -1 || state.isNoNetwork ? <EmptyState text={MessageCatalog.t('toast10')} /> : <WaitingRows />,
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
        <FlatList
          {...list}
          data={tiles}
          keyExtractor={({ uid }) => uid}
          getItemLayout={(_, index) => ({ ...offsets[index], index })}
          renderItem={({ item }) => <TileView tile={item} actions={page} />}
          initialNumToRender={8}
          maxToRenderPerBatch={6}
          windowSize={7}
        />
      )}
    </View>
  );
}

function SortList({ page, tiles }: { page: LightsTab; tiles: LightTile[] }) {
  return (
    <SortableList
      items={tiles}
      keyOf={({ uid }) => uid}
      nameOf={tileName}
      rowHeight={SORT_ROW_HEIGHT}
      onMove={(from, to) => page.sorting.move(from, to)}
      renderRow={(tile, isLifted) => <SortedTile tile={tile} isLifted={isLifted} />}
    />
  );
}

function SortedTile({ tile, isLifted }: { tile: LightTile; isLifted: boolean }) {
  const { onOff } = useUnits(standingOf, tile);
  return <SortRow name={tileName(tile)} icon={<Icon name={tileLampIcon({ ...tile, onOff })} size={27} />} isOffline={!tile.isLine} isLifted={isLifted} />;
}

export default screen(LightsTab, LightsTabView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { flexGrow: 1, paddingBottom: look.gap },
  aboveHelp: { paddingBottom: helpButtonSpace },
  room: { marginTop: 0, marginBottom: look.gap },
});
