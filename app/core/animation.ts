import { AccessibilityInfo, Animated, Easing, Platform } from 'react-native';

/** Fast at first, then calm: the pace at which screens, dialogs and toasts move. */
export const easeOutQuartic = Easing.out(Easing.poly(4));

/** Browsers animate on the script thread only. */
const usesNativeDriver = Platform.OS !== 'web';

/** True if the user has turned on reduced motion in the system. */
let isMotionReduced = false;
const setMotionReduced = (isAsked: boolean) => void (isMotionReduced = isAsked);
void AccessibilityInfo.isReduceMotionEnabled().then(setMotionReduced);
AccessibilityInfo.addEventListener('reduceMotionChanged', setMotionReduced);

const durationOf = (ms: number): number => (isMotionReduced ? 0 : ms);

/** Duration of the fade from one light colour to another. */
export const lightFadeMs = (): number => durationOf(350);
/** How long a page takes to slide in. */
export const pageSlideMs = (): number => durationOf(300);

export function moveTo(value: Animated.Value, toValue: number, durationMs: number): Animated.CompositeAnimation {
  return Animated.timing(value, { toValue, duration: durationOf(durationMs), easing: easeOutQuartic, useNativeDriver: usesNativeDriver });
}
