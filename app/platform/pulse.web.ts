import { StyleSheet, type ViewStyle } from 'react-native';

export const SWEEP = 200;

const styles = StyleSheet.create({
  pulse: {
    animationKeyframes: [{ from: { opacity: 1 }, to: { opacity: 0.4 } }],
    animationDuration: '900ms',
    animationTimingFunction: 'ease-in-out',
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
  } as ViewStyle,
  sweep: {
    animationKeyframes: [{ from: { transform: [{ translateY: SWEEP }] }, to: { transform: [{ translateY: 0 }] } }],
    animationDuration: '1500ms',
    animationTimingFunction: 'linear',
    animationIterationCount: 'infinite',
  } as ViewStyle,
});

/** The browser runs the animation itself; the toolkit would render each frame, and slow down the start of the app. */
export const usePulse = () => styles.pulse;

export const useSweep = () => styles.sweep;
