import { useLayoutEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

export interface FadeProps {
  /** Fades in over `ms`; otherwise fully visible from the start. */
  isNew?: boolean;
  /** Fades out over `ms`. */
  isOver?: boolean;
  /** Another background fades in above this one, which therefore stays fully visible until the end of `ms`. */
  isCovered?: boolean;
  ms: number;
  style: StyleProp<ViewStyle>;
}

/** A background that fades in and out smoothly, even while the phone is busy. */
export function Fade({ isNew, isOver, isCovered, ms, style }: FadeProps) {
  const [opacity] = useState(() => new Animated.Value(isNew ? 0 : 1));
  useLayoutEffect(() => {
    if (!isNew && !isOver) return undefined;
    opacity.setValue(isOver ? 1 : 0);
    const fading = Animated.timing(opacity, { toValue: isOver ? 0 : 1, duration: ms, easing: isCovered ? Easing.step1 : Easing.out(Easing.poly(4)), useNativeDriver: true });
    fading.start();
    return () => fading.stop();
  }, [opacity, isNew, isOver, isCovered, ms]);
  return <Animated.View pointerEvents="none" style={[style, { opacity }]} />;
}
