import { Animated, StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { usePulse } from '../platform/pulse';
import { look } from './look';
import { Section } from './Section';

/** Widths of the placeholders for names. */
const widths = ['52%', '38%', '64%', '45%'] as const;

/** Placeholder for a list until it is loaded, so that nothing jumps and "No data" doesn't show too early. */
export function WaitingRows({ count = 4 }: { count?: number }) {
  const pulse = usePulse();
  return (
    <Animated.View role="progressbar" aria-busy aria-label={MessageCatalog.t('modal_txt11')} style={pulse}>
      <Section>
        {Array.from({ length: count }, (_, index) => (
          <View key={index} style={styles.row}>
            <View style={styles.picture} />
            <View style={[styles.name, { width: widths[index % widths.length] }]} />
          </View>
        ))}
      </Section>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { height: look.row, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 12 },
  picture: { width: 22, height: 22, borderRadius: 11, backgroundColor: look.field },
  name: { height: 12, borderRadius: 6, backgroundColor: look.field },
});
