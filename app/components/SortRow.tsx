import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from './Icon';
import { look, panel, theme } from './look';
import { Text } from './Text';

/** Height of every row in a `SortableList`, including the gap below it. */
export const SORT_ROW_HEIGHT = look.row + look.gap;

interface SortRowProps {
  name: string;
  icon?: ReactNode;
  isOffline?: boolean;
  /** The row is being dragged. */
  isLifted: boolean;
}

/** A row that can be moved: icon, name and drag handle. */
export function SortRow({ name, icon, isOffline, isLifted }: SortRowProps) {
  return (
    <View style={[styles.row, panel(), isLifted && { backgroundColor: theme().popupBackground }]}>
      {icon}
      <Text numberOfLines={1} style={[styles.name, isOffline && styles.offline]}>{name}</Text>
      <Icon name="PAIXU_ICON" size={20} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: look.row, marginHorizontal: look.gap, paddingHorizontal: look.inset, borderRadius: look.radius, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1 },
  offline: { opacity: 0.5 },
});
