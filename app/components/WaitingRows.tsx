import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { usesNativeDriver } from '../core/animation';
import { MessageCatalog } from '../core/MessageCatalog';
import { look } from './look';
import { Section } from './Section';

const HALF_MS = 900;
/** Of the names that will stand there, in parts of the row. */
const widths = ['52%', '38%', '64%', '45%'] as const;

/** Stands in for a list until its first answer comes, so that nothing jumps and "No data" is never said too early. */
export function WaitingRows({ count = 4 }: { count?: number }) {
  const [strength] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const turn = (toValue: number) => Animated.timing(strength, { toValue, duration: HALF_MS, easing: Easing.inOut(Easing.quad), useNativeDriver: usesNativeDriver });
    const pulse = Animated.loop(Animated.sequence([turn(0.5), turn(1)]));
    pulse.start();
    return () => pulse.stop();
  }, [strength]);

  return (
    <Animated.View role="progressbar" aria-busy aria-label={MessageCatalog.t('modal_txt11')} style={{ opacity: strength }}>
      <Section>
        {Array.from({ length: count }, (_, place) => (
          <View key={place} style={styles.row}>
            <View style={styles.picture} />
            <View style={[styles.name, { width: widths[place % widths.length] }]} />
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
