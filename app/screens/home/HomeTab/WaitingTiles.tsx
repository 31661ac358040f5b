import { Animated, StyleSheet, View } from 'react-native';
import { look, panel } from '../../../components/look';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { usePulse } from '../../../platform/pulse';

/** Placeholders for tiles that are still loading, so that nothing jumps and the home doesn't look empty. */
export function WaitingTiles({ count, across, height }: { count: number; across: number; height: number }) {
  const pulse = usePulse();
  return (
    <Animated.View role="progressbar" aria-busy aria-label={MessageCatalog.t('modal_txt11')} style={[styles.grid, pulse]}>
      {Array.from({ length: count }, (_, index) => (
        <View key={index} style={[styles.cell, { width: `${100 / across}%` }]}>
          <View style={[styles.tile, panel(), { height }]} />
        </View>
      ))}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: look.gap / 2 },
  cell: { padding: look.gap / 2 },
  tile: { borderRadius: look.radius },
});
