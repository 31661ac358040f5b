import { Animated, StyleSheet, View, type ViewProps } from 'react-native';

interface ScreenProps extends ViewProps {
  /** 0 behind others, more while it moves or is in front. */
  activityState: number;
  /** False for a preloaded page that has not been opened yet. */
  shouldFreeze: boolean;
}

/**
 * A page of the stack. Covered pages keep their layout without being rendered. A preloaded page gets its layout in advance,
 * so that it only has to slide in.
 */
function Page({ activityState, shouldFreeze, style, pointerEvents, children }: ScreenProps) {
  return (
    <View pointerEvents={pointerEvents} style={[style, activityState === 0 && (shouldFreeze ? styles.behind : styles.ahead)]}>
      {children}
    </View>
  );
}

export const ScreenContainer = View;
export const Screen = Animated.createAnimatedComponent(Page);

const styles = StyleSheet.create({
  ahead: { visibility: 'hidden' } as object,
  behind: { visibility: 'hidden', contentVisibility: 'hidden' } as object,
});
