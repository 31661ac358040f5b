import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { RowLine } from './ListRow';
import { look, theme } from './look';
import { matches, SearchList } from './SearchList';

interface LongSectionProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** A row as in a `Section`. */
  renderRow: (item: Item) => ReactElement;
  /** Name to search by, once there are many rows. */
  nameOf?: (item: Item) => string;
  /** Scrolls with the rows. */
  head?: ReactElement;
  empty?: ReactElement;
  onRefresh?: () => void;
  refreshing?: boolean;
}

/** A `Section` of any length: scrolls by itself and renders only the visible rows. */
export function LongSection<Item>({ items, keyOf, renderRow, nameOf, head, empty, ...refresh }: LongSectionProps<Item>) {
  const rows = (typed: string) => items
    .filter(item => !nameOf || matches(nameOf(item), typed))
    .map((item, index, { length }) => ({ item, isFirst: index === 0, isLast: index === length - 1 }));
  return (
    <SearchList
      {...refresh}
      rowCount={nameOf ? items.length : 0}
      rows={rows}
      keyExtractor={({ item }) => keyOf(item)}
      ListHeaderComponent={head}
      ListEmptyComponent={empty}
      contentContainerStyle={styles.list}
      renderItem={({ item: { item, isFirst, isLast } }) => <SectionPart isFirst={isFirst} isLast={isLast}>{renderRow(item)}</SectionPart>}
    />
  );
}

/** One row of a card whose rows are rendered separately. */
export function SectionPart({ isFirst, isLast, children }: { isFirst: boolean; isLast: boolean; children: ReactElement }) {
  return (
    <View style={[styles.panel, { backgroundColor: theme().button.commonBackground }, isFirst && styles.first, isLast && styles.last]}>
      {!isFirst && <RowLine />}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1, paddingBottom: 20 },
  panel: { marginHorizontal: look.gap, borderColor: look.edge, borderLeftWidth: 1, borderRightWidth: 1, overflow: 'hidden' },
  first: { marginTop: look.gap, borderTopWidth: 1, borderTopLeftRadius: look.radius, borderTopRightRadius: look.radius },
  last: { borderBottomWidth: 1, borderBottomLeftRadius: look.radius, borderBottomRightRadius: look.radius },
});
