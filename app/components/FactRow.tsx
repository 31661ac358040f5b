import { StyleSheet, View } from 'react-native';
import { look } from './look';
import { Text } from './Text';

/** Something to read or to copy: an address, an account. What has no room beside its name stands below it, as an address that breaks anywhere is hard to read. */
export function FactRow({ name, value = '' }: { name: string; value?: string }) {
  return (
    <View style={styles.row}>
      <Text>{name}</Text>
      <Text selectable style={styles.value}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: look.row, paddingVertical: 8, paddingHorizontal: look.inset,
    flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', alignItems: 'center', alignContent: 'center', columnGap: 12, rowGap: 2,
  },
  value: { maxWidth: '100%', color: look.faint },
});
