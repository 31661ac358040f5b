import { StyleSheet, type ViewStyle } from 'react-native';
import type { FadeProps } from './fade';
import { PlainView } from './plain';

const calm = { animationTimingFunction: 'cubic-bezier(0.165, 0.84, 0.44, 1)' };

const styles = StyleSheet.create({
  ground: { pointerEvents: 'none' },
  coming: { ...calm, animationKeyframes: [{ from: { opacity: 0 }, to: { opacity: 1 } }] } as ViewStyle,
  going: { ...calm, animationKeyframes: [{ from: { opacity: 1 }, to: { opacity: 0 } }], opacity: 0 } as ViewStyle,
  covered: { animationTimingFunction: 'step-end' } as ViewStyle,
});

/** The browser runs the animation itself; the toolkit would render each frame. */
export const Fade = ({ isFadingIn, isFadingOut, isCovered, ms, style }: FadeProps) => (
  <PlainView style={[style, styles.ground, isFadingOut ? styles.going : isFadingIn && styles.coming, isCovered && styles.covered, (isFadingOut || isFadingIn) && ({ animationDuration: `${ms}ms` } as ViewStyle)]} />
);
