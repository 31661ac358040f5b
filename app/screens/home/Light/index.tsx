import { FlatList, StyleSheet, View } from 'react-native';
import { Button } from '../../../components/Button';
import { DeviceTile } from '../../../components/DeviceTile';
import { EmptyState } from '../../../components/EmptyState';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { TabView } from '../../../components/TabView';
import { useInsets } from '../../../components/useInsets';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { LampTile } from '../../lights/tiles/TileView';
import { Dialogs } from './Dialogs';
import { Light } from './Light';
import type { Row } from './rows';

function LightView({ screen: page, state }: ViewProps<Light>) {
  const { t } = MessageCatalog;
  const { home, lists, tab, isJoinMesh } = state;
  const rooms = home?.rooms.map(({ name }) => name) ?? [];
  return (
    <Page
      title={home?.name ?? t('page1_txt1')}
      titleIcon="ARROW_ICON_DOWN"
      isTitleFaint={!isJoinMesh}
      onTitlePress={() => page.setState({ dialog: 'homes' })}
      right={home && <NavButton name={t('room_details_txt1')} icon="ADD_ICON" onPress={() => page.accessories.open()} />}
    >
      {rooms.length > 0 && (
        <View key={home?.uuid} style={styles.fill}>
          <TabView tabs={rooms} page={tab} onPage={index => page.openRoom(index)} isLocked>
            {index => <Rows page={page} rows={lists.at(index) ?? []} isRead={state.isRead} />}
          </TabView>
        </View>
      )}
      <Dialogs page={page} state={state} />
    </Page>
  );
}

function Rows({ page, rows, isRead }: { page: Light; rows: Row[]; isRead: boolean }) {
  const { t } = MessageCatalog;
  const { bottom } = useInsets();
  return (
    <FlatList
      data={rows}
      keyExtractor={({ uid }) => uid}
      renderItem={({ item }) => (item.apperanceType === AppGlobals.GATE_WAY ? (
        <DeviceTile
          name={item.name} icon="DSF_ICON_HOMEKIT_ONLINE" isOffline={!item.isLine} hasArrow
          onPress={() => page.openGateway(item)} onLongPress={() => page.openMenu(item)}
        />
      ) : <LampTile tile={item} actions={page} />)}
      ListEmptyComponent={isRead ? (
        <EmptyState><Button title={t('room_details_txt1')} onPress={() => page.accessories.open()} /></EmptyState>
      ) : <WaitingRows />}
      contentContainerStyle={{ flexGrow: 1, paddingBottom: bottom + look.gap }}
    />
  );
}

export default screen(Light, LightView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
