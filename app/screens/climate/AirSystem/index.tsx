import { FlatList, StyleSheet, View } from 'react-native';
import { EmptyState } from '../../../components/EmptyState';
import { look } from '../../../components/look';
import { Page } from '../../../components/Page';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { screen, type ViewProps } from '../../../core/Screen';
import { WaitingTiles } from '../../home/HomeTab/WaitingTiles';
import { LoadFailed } from '../../LoadFailed';
import { AirSystem } from './AirSystem';
import { AIR_TILE_HEIGHT, AirTile } from './AirTile';

const ACROSS = 2;

function AirSystemView({ screen: page, state: { units, isWaiting, hasLoadFailed, silentGateway } }: ViewProps<AirSystem>) {
  const { t } = MessageCatalog;
  const shown = units.filter(({ bind }) => !bind);
  return (
    <Page title={t(page.title)}>
      <FlatList
        data={shown}
        numColumns={ACROSS}
        keyExtractor={({ type, versionType, airSystemName, id, airIndex }) => [type, versionType, type === 'HVAC' ? '' : airSystemName, id, airIndex].join()}
        renderItem={({ item }) => <View style={styles.cell}><AirTile unit={item} onPress={page.open} /></View>}
        columnWrapperStyle={styles.line}
        contentContainerStyle={styles.content}
        ListFooterComponent={isWaiting ? <WaitingTiles count={shown.length ? ACROSS : 2 * ACROSS} across={ACROSS} height={AIR_TILE_HEIGHT} />
          : silentGateway ? <EmptyState isFault text={`${silentGateway}: ${t('toast21')}`} /> : null}
        ListEmptyComponent={isWaiting || silentGateway ? null : hasLoadFailed ? <LoadFailed onRetry={() => page.retry()} /> : <EmptyState />}
      />
    </Page>
  );
}

export default screen(AirSystem, AirSystemView);

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingVertical: look.gap / 2 },
  line: { paddingHorizontal: look.gap / 2 },
  cell: { width: `${100 / ACROSS}%`, padding: look.gap / 2 },
});
