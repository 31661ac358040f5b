import { StyleSheet, View } from 'react-native';
import { look } from '../../components/look';
import { Text } from '../../components/Text';

export type Fact = readonly [label: string, value: string | number];

export const groupsFact = (group: readonly number[]): Fact => ['Group:', `[${group.join(',')}]`];

/** What is known of one device, for someone who looks for a fault. The first line is its name. */
export function Facts({ facts }: { facts: readonly Fact[] }) {
  return (
    <View style={styles.facts}>
      {facts.map(([label, value], line) => (
        <View key={label} style={styles.line}>
          <Text style={[styles.text, styles.label]}>{label}</Text>
          {/** A flag may arrive as `true`, which would render as nothing. */}
          <Text selectable style={[styles.text, styles.value, line === 0 && styles.name]}>{String(value)}</Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  facts: { paddingVertical: 10, paddingHorizontal: look.inset },
  line: { flexDirection: 'row', gap: 10 },
  text: { fontSize: look.small, lineHeight: 21 },
  label: { width: 92, color: look.faint },
  value: { flex: 1, minWidth: 0 },
  name: { fontSize: look.text, fontWeight: '600' },
});
