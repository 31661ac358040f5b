import { AccessibilityInfo, Animated, Easing, Platform } from 'react-native';

/** Fast at first, then calm: the pace at which screens, dialogs and toasts move. */
export const easeOutQuartic = Easing.out(Easing.poly(4));

/** Browsers animate on the script thread only. */
const usesNativeDriver = Platform.OS !== 'web';

/** True if the user has turned on reduced motion in the system. */
let isStill = false;
const heed = (isAsked: boolean) => void (isStill = isAsked);
void AccessibilityInfo.isReduceMotionEnabled().then(heed);
AccessibilityInfo.addEventListener('reduceMotionChanged', heed);

const paceOf = (ms: number): number => (isStill ? 0 : ms);

/** Duration of the fade from one light colour to another. */
export const lightFadeMs = (): number => paceOf(350);
/** How long a page takes to slide in. */
export const pageSlideMs = (): number => paceOf(300);

export function moveTo(value: Animated.Value, toValue: number, durationMs: number): Animated.CompositeAnimation {
  return Animated.timing(value, { toValue, duration: paceOf(durationMs), easing: easeOutQuartic, useNativeDriver: usesNativeDriver });
}
