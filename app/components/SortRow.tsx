import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from './Icon';
import { look, panel, theme } from './look';
import { Text } from './Text';

/** Of every row in a `SortableList`, the gap below it included. */
export const SORT_ROW_HEIGHT = look.row + look.gap;

interface SortRowProps {
  name: string;
  icon?: ReactNode;
  isOffline?: boolean;
  /** Under the finger. */
  isLifted: boolean;
}

/** What a person moves to another place: picture, name and the handle. */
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
