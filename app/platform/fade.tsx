import { useLayoutEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

export interface FadeProps {
  /** Fades in over `ms`; otherwise fully visible from the start. */
  isFadingIn?: boolean;
  /** Fades out over `ms`. */
  isFadingOut?: boolean;
  /** Another background fades in above this one, which therefore stays fully visible until the end of `ms`. */
  isCovered?: boolean;
  ms: number;
  style: StyleProp<ViewStyle>;
}

/** A background that fades in and out smoothly, even while the phone is busy. */
export function Fade({ isFadingIn, isFadingOut, isCovered, ms, style }: FadeProps) {
  const [opacity] = useState(() => new Animated.Value(isFadingIn ? 0 : 1));
  useLayoutEffect(() => {
    if (!isFadingIn && !isFadingOut) return undefined;
    opacity.setValue(isFadingOut ? 1 : 0);
    const fading = Animated.timing(opacity, { toValue: isFadingOut ? 0 : 1, duration: ms, easing: isCovered ? Easing.step1 : Easing.out(Easing.poly(4)), useNativeDriver: true });
    fading.start();
    return () => fading.stop();
  }, [opacity, isFadingIn, isFadingOut, isCovered, ms]);
  return <Animated.View pointerEvents="none" style={[style, { opacity }]} />;
}
