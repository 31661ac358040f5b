import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';

const HALF_MS = 900;

/** For an `Animated.View` that breathes as long as it stands: something is waited for. */
export function usePulse() {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const turn = (toValue: number) => Animated.timing(opacity, { toValue, duration: HALF_MS, easing: Easing.inOut(Easing.quad), useNativeDriver: true });
    const pulse = Animated.loop(Animated.sequence([turn(0.4), turn(1)]));
    pulse.start();
    return () => pulse.stop();
  }, [opacity]);
  return { opacity };
}
