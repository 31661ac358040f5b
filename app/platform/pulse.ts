import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';

const HALF_MS = 900;
const SWEEP_MS = 1500;
/** Distance that the line of a scanner moves. */
export const SWEEP = 200;

const useLoop = (start: number, make: (value: Animated.Value) => Animated.CompositeAnimation) => {
  const [value] = useState(() => new Animated.Value(start));
  const [loop] = useState(() => Animated.loop(make(value)));
  useEffect(() => {
    loop.start();
    return () => loop.stop();
  }, [loop]);
  return value;
};

/** Style for an `Animated.View` that pulsates while something is awaited. */
export function usePulse() {
  const opacity = useLoop(1, value => {
    const turn = (toValue: number) => Animated.timing(value, { toValue, duration: HALF_MS, easing: Easing.inOut(Easing.quad), useNativeDriver: true });
    return Animated.sequence([turn(0.4), turn(1)]);
  });
  return { opacity };
}

/** Style for an `Animated.View` that moves up again and again, like the line of a scanner. */
export function useSweep() {
  const translateY = useLoop(SWEEP, value => Animated.timing(value, { toValue: 0, duration: SWEEP_MS, easing: Easing.linear, useNativeDriver: true }));
  return { transform: [{ translateY }] };
}
