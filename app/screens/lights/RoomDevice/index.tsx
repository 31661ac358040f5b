import { StyleSheet, View } from 'react-native';
import { EmptyState } from '../../../components/EmptyState';
import { look } from '../../../components/look';
import { NavButton } from '../../../components/NavBar';
import { Page } from '../../../components/Page';
import { useInsets } from '../../../components/useInsets';
import { WaitingRows } from '../../../components/WaitingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { useCurrentName } from '../../currentName';
import { CurtainBar } from '../../curtains/CurtainBar';
import { FullControl } from '../tiles/FullControl';
import { MenuDialogs } from '../tiles/MenuDialogs';
import { SortedTiles, TileList } from '../tiles/TileList';
import { RoomDevice } from './RoomDevice';

function RoomDeviceView({ screen: page, state }: ViewProps<RoomDevice>) {
  const { t } = MessageCatalog;
  const { bottom } = useInsets();
  const { tiles, units, sorted } = state;
  return (
    <Page
      title={useCurrentName({ controlId: page.roomId }, page.params.name)}
      isTitleFaint={!state.isJoinMesh}
      right={sorted && <NavButton name={t('add_home_txt1')} onPress={() => void page.sorting.save()} />}
    >
      <View style={styles.content}>
        {page.hasFullControl && (page.kind === AppGlobals.LIGHT_TYPE
          ? <FullControl page={page} units={units} />
          : <CurtainBar groupId={page.whole.groupId} units={units} />)}
        {sorted ? <SortedTiles page={page} tiles={sorted} /> : (
          <TileList
            page={page}
            tiles={tiles}
            ListEmptyComponent={state.isRead ? <EmptyState /> : <WaitingRows />}
            contentContainerStyle={{ flexGrow: 1, paddingBottom: bottom + look.gap }}
          />
        )}
      </View>
      <MenuDialogs page={page} dialog={state.dialog} />
    </Page>
  );
}

export default screen(RoomDevice, RoomDeviceView);

const styles = StyleSheet.create({
  content: { flex: 1, paddingTop: look.gap },
});
