import { StyleSheet, View } from 'react-native';
import { look } from './look';
import { Text } from './Text';

/** A value to read or copy, such as an address or an account. If it doesn't fit next to its name, it moves below it, as an address with line breaks is hard to read. */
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
