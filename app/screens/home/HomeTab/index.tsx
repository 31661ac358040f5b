import { FlatList, StyleSheet, View } from 'react-native';
import { HelpButton, helpButtonSpace } from '../../../components/HelpButton';
import { Icon } from '../../../components/Icon';
import { look } from '../../../components/look';
import { NavBar } from '../../../components/NavBar';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isProvider } from '../../../core/conditions';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen } from '../../../core/Screen';
import { Dialogs } from './Dialogs';
import { HomeTab, type HomeTabState } from './HomeTab';
import { QuickTile } from './QuickTile';
import { SceneGrid } from './SceneGrid';
import { WaitingTiles } from './WaitingTiles';

interface Props {
  screen: HomeTab;
  state: HomeTabState;
}

function HomeTabView({ screen: page, state }: Props) {
  // A downloaded theme shows neither the transport to the mesh nor the help.
  const isLocal = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const hasHelp = isLocal && isProvider() && !isDemo();
  return (
    <View style={styles.fill}>
      <NavBar
        title={page.hasNoHome && state.awaitsScenes ? MessageCatalog.t('modal_txt11') : state.useName}
        titleIcon="ARROW_ICON_DOWN"
        isTitleFaint={!state.isJoinMesh}
        onTitlePress={() => page.homes.open()}
        left={<View style={styles.logo}><Icon name="HOME_ICON_LOGO" size={24} /></View>}
        right={isLocal && <TransportIcon isBluetooth={state.isConnectByBt} />}
      />
      <FlatList
        data={isAwaited(state.quickData, state.awaitsShortcuts) ? [] : state.quickData}
        ListEmptyComponent={<WaitingTiles count={6} across={2} height={76} />}
        numColumns={2}
        keyExtractor={(_tile, index) => String(index)}
        ListHeaderComponent={<Head screen={page} state={state} />}
        renderItem={({ item }) => <View style={styles.cell}><QuickTile tile={item} page={page} locale={state.locale} /></View>}
        refreshing={state.isRefreshing}
        onRefresh={() => void page.refresh()}
        columnWrapperStyle={styles.line}
        contentContainerStyle={hasHelp ? styles.aboveHelp : styles.content}
      />
      {hasHelp && <HelpButton onPress={() => page.showModal('help')} />}
      <Dialogs page={page} state={state} />
    </View>
  );
}

/** The list always ends with the tile that adds one more. */
const isAwaited = (tiles: readonly unknown[], isOnItsWay: boolean): boolean => isOnItsWay && tiles.length <= 1;

/** Shows whether the app reaches the lamps over Bluetooth or over the network. */
function TransportIcon({ isBluetooth }: { isBluetooth: boolean }) {
  return (
    <View accessible role="img" aria-label={MessageCatalog.t(isBluetooth ? 'connection_selection_tips3' : 'net_work')} style={styles.transport}>
      <Icon name={isBluetooth ? 'NAV_BT_ON' : 'NAV_BT_OFF'} size={18} />
      <Icon name={isBluetooth ? 'NAV_WIFI_OFF' : 'NAV_WIFI_ON'} size={18} />
    </View>
  );
}

function Head({ screen: page, state }: Props) {
  const t = MessageCatalog.t;
  return (
    <>
      <Touchable role="button" name={t('page1_txt2')} onPress={() => page.tiles.openScenes()} style={styles.heading}>
        <Text style={styles.headingText}>{t('page1_txt2')}</Text>
        <Icon name="ARROW_ICON_RIGHT" size={14} />
      </Touchable>
      {isAwaited(state.sceneData, state.awaitsScenes) ? <WaitingTiles count={4} across={4} height={88} /> : <SceneGrid scenes={state.sceneData} tiles={page.tiles} />}
      <View style={styles.heading}>
        <Text role="heading" style={styles.headingText}>{t('page1_txt3')}</Text>
        <Icon name="ARROW_ICON_DOWN" size={14} />
      </View>
    </>
  );
}

export default screen(HomeTab, HomeTabView);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  logo: { paddingLeft: look.inset },
  transport: { flexDirection: 'row', gap: 8, paddingRight: look.inset },
  content: { paddingBottom: 20 },
  aboveHelp: { paddingBottom: helpButtonSpace },
  heading: { minHeight: look.touch, marginTop: 4, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 6 },
  headingText: { fontSize: 16, fontWeight: '600' },
  line: { paddingHorizontal: look.gap / 2 },
  cell: { width: '50%', padding: look.gap / 2 },
});
