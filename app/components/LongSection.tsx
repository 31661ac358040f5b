import type { ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { RowLine } from './ListRow';
import { look, theme } from './look';

interface LongSectionProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  /** A row as in a `Section`. */
  renderRow: (item: Item) => ReactElement;
  /** Scrolls with the rows. */
  head?: ReactElement;
  empty?: ReactElement;
  onRefresh?: () => void;
  refreshing?: boolean;
}

/** A `Section` of any length: draws only the rows in sight, and scrolls by itself. */
export function LongSection<Item>({ items, keyOf, renderRow, head, empty, ...refresh }: LongSectionProps<Item>) {
  return (
    <FlatList
      {...refresh}
      data={items}
      // Below a search field the first touch chooses, and does not only close the keyboard.
      keyboardShouldPersistTaps="handled"
      keyExtractor={keyOf}
      ListHeaderComponent={head}
      ListEmptyComponent={empty}
      contentContainerStyle={styles.list}
      renderItem={({ item, index }) => <SectionPart isFirst={index === 0} isLast={index === items.length - 1}>{renderRow(item)}</SectionPart>}
    />
  );
}

/** One row of a card whose rows are drawn one by one. */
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
