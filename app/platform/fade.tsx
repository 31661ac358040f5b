import { useLayoutEffect, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

export interface FadeProps {
  /** It comes over the given time; otherwise it is there already. */
  isNew?: boolean;
  /** It goes over that time. */
  isOver?: boolean;
  /** Another comes above it: it stays until that one is there. */
  isCovered?: boolean;
  ms: number;
  style: StyleProp<ViewStyle>;
}

/** A ground that comes and goes softly, whatever else the phone has to do meanwhile. */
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
