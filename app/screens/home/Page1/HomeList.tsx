import { FlatList, StyleSheet, View } from 'react-native';
import { Dialog } from '../../../components/Dialog';
import { Icon } from '../../../components/Icon';
import { look } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { AppSizes } from '../../../core/size';
import type { HomeNetItem } from '../../../core/types/home';
import type { Page1 } from './Page1';

/** Homes, with the networks of the current one further in. */
export function HomeList({ page, rows }: { page: Page1; rows: readonly HomeNetItem[] }) {
  const manage = MessageCatalog.t('home_management');
  return (
    <Dialog closesOutside onClose={() => page.onRequestClose()} buttons={[]}>
      <FlatList
        data={rows}
        keyExtractor={({ uuid, netId, isHome }) => `${uuid} ${netId} ${isHome}`}
        ItemSeparatorComponent={Line}
        renderItem={({ item }) => <HomeRow row={item} page={page} />}
        style={styles.list}
      />
      {rows.length > 0 && <Line />}
      <Touchable role="button" name={manage} onPress={() => page.homes.manage()} style={styles.row}>
        <Icon name="IE_ICON_HOME_TOP" size={20} />
        <Text style={styles.name}>{manage}</Text>
      </Touchable>
    </Dialog>
  );
}

const Line = () => <View style={styles.line} />;

function HomeRow({ row, page }: { row: HomeNetItem; page: Page1 }) {
  const isCurrent = page.homes.isCurrent(row);
  const name = row.isHome ? row.name : row.netName;
  return (
    <Touchable role="radio" name={name} checked={isCurrent} onPress={() => page.homes.choose(row)} style={[styles.row, !row.isHome && styles.network]}>
      <View style={styles.mark}>{isCurrent && <Icon name="IE_ICON_SELECT" size={20} />}</View>
      <Text numberOfLines={1} style={[styles.name, isCurrent && styles.current]}>{name}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, maxHeight: AppSizes.screen.height - 260 },
  row: { minHeight: look.row, flexDirection: 'row', alignItems: 'center', gap: 12 },
  network: { paddingLeft: 32 },
  line: { height: StyleSheet.hairlineWidth, backgroundColor: look.line },
  mark: { width: 20 },
  name: { flex: 1 },
  current: { fontWeight: '600' },
});
