import { StyleSheet, View } from 'react-native';
import { look } from './look';
import { Text } from './Text';

/** Something to read or to copy, in as many lines as it takes: an address, an account. */
export function FactRow({ name, value = '' }: { name: string; value?: string }) {
  return (
    <View style={styles.row}>
      <Text style={styles.name}>{name}</Text>
      <Text selectable style={styles.value}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: look.row, paddingVertical: 8, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flexShrink: 0, maxWidth: '45%' },
  value: { flex: 1, minWidth: 0, color: look.faint, textAlign: 'right' },
});
