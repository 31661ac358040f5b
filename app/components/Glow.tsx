import { LinearGradient } from 'expo-linear-gradient';
import { useLayoutEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { lightFadeMs, moveTo } from '../core/animation';
import { shades, type Light } from './light';
import { look } from './look';

/** The light of a lamp on its tile. Another light fades in over the one before. */
export function Glow(light: Light) {
  const now = shades(light).join(';');
  const [shown, setShown] = useState<{ now: string; before?: string }>({ now });
  const [fade] = useState(() => new Animated.Value(1));
  if (shown.now !== now) setShown({ now, before: shown.now });
  useLayoutEffect(() => {
    // A tile that scrolls into view has its light already.
    if (shown.before === undefined) return undefined;
    fade.setValue(0);
    const fading = moveTo(fade, 1, lightFadeMs());
    fading.start();
    return () => fading.stop();
  }, [fade, shown]);
  return (
    <>
      {!!shown.before && <Shade colours={shown.before} opacity={fade.interpolate({ inputRange: [0, 1], outputRange: [1, 0] })} />}
      {!!now && <Shade colours={now} opacity={fade} />}
    </>
  );
}

/** Letters begin right of it. */
const NAME = 0.13;

function Shade({ colours, opacity }: { colours: string; opacity: Animated.Value | Animated.AnimatedInterpolation<number> }) {
  const [atLamp, first, ...more] = colours.split(';');
  const borderColor = more.pop();
  const places = more.map((_, i) => NAME + ((i + 1) * (1 - NAME)) / more.length);
  return (
    <Animated.View pointerEvents="none" style={[styles.shade, { opacity, borderColor }]}>
      <LinearGradient colors={[atLamp, first, ...more]} locations={[0, NAME, ...places]} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.ground} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // Over the tile's border.
  shade: { position: 'absolute', top: -1, bottom: -1, left: -1, right: -1, borderWidth: 1, borderRadius: look.radius },
  ground: { flex: 1, borderRadius: look.radius - 1 },
});
