import { useEffect, useRef, useState, type ReactNode } from 'react';
import {
  PanResponder, Platform, StyleSheet, View, type GestureResponderEvent, type GestureResponderHandlers, type PanResponderGestureState, type StyleProp, type ViewStyle,
} from 'react-native';

/** On the window. */
interface Finger {
  x: number;
  y: number;
}

interface Frame extends Finger {
  width: number;
  height: number;
}

interface Steps {
  /** Whether a touch is taken at once, before it moves. `inside` counts from the upper left corner of this. */
  takesTouch(finger: Finger, inside: Finger): boolean;
  /** Whether a movement is meant for this, and not for the list around it. */
  takesMove(gesture: PanResponderGestureState): boolean;
  grant(finger: Finger): void;
  move(finger: Finger): void;
  release(finger: Finger): void;
}

/** Follows one finger from its touch until it lifts; once taken, no list scrolls it away. */
export function useFinger(steps: Steps): GestureResponderHandlers {
  const latest = useRef(steps);
  useEffect(() => {
    latest.current = steps;
  });
  const [handlers] = useState(() => {
    const first = { identifier: '', x: 0, y: 0 };
    /** A second finger, or the palm, changes nothing. */
    const at = ({ nativeEvent: { touches, changedTouches } }: GestureResponderEvent): Finger => {
      const touch = [...touches, ...changedTouches].find(({ identifier }) => identifier === first.identifier);
      // A browser that takes the finger away, as for a key, doesn't say where it was.
      if (touch && Number.isFinite(touch.pageX)) Object.assign(first, { x: touch.pageX, y: touch.pageY });
      return { x: first.x, y: first.y };
    };
    const { panHandlers } = PanResponder.create({
      onStartShouldSetPanResponder: ({ nativeEvent: { pageX, pageY, locationX, locationY } }) => latest.current.takesTouch({ x: pageX, y: pageY }, { x: locationX, y: locationY }),
      onMoveShouldSetPanResponder: (_, gesture) => latest.current.takesMove(gesture),
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: event => {
        first.identifier = event.nativeEvent.changedTouches[0].identifier;
        latest.current.grant(at(event));
      },
      onPanResponderMove: event => latest.current.move(at(event)),
      onPanResponderRelease: event => latest.current.release(at(event)),
      onPanResponderTerminate: event => latest.current.release(at(event)),
    });
    return panHandlers;
  });
  return handlers;
}

/** A browser's person may have no finger on the glass: arrow keys move by steps, to the right and up. */
export const arrowKeys = (adjust: (right: number, up: number) => void) => Platform.OS === 'web' && {
  tabIndex: 0 as const,
  onKeyDown(event: { key: string; preventDefault(): void }) {
    const step = ({ ArrowRight: [1, 0], ArrowUp: [0, 1], ArrowLeft: [-1, 0], ArrowDown: [0, -1] } as Record<string, [number, number]>)[event.key];
    if (!step) return;
    event.preventDefault();
    adjust(...step);
  },
};

/** Within the area: 0 at its left and upper edge, 1 at its right and lower one. */
export interface Point {
  x: number;
  y: number;
}

export interface TouchAreaProps {
  /** What it sets, for assistive technology and tests. */
  name: string;
  /** The present value in words. */
  value: string;
  /** While the finger moves, from its first touch on. */
  onMove: (point: Point) => void;
  /** Where it lifted, or where it was when the screen closed. */
  onRelease: (point: Point) => void;
  /** An arrow key, or a screen reader's "more" and "less". */
  onStep: (right: number, up: number) => void;
  /** Leaves touches beside the thing itself to the page. */
  covers?: (point: Point) => boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const within = (share: number): number => Math.min(Math.max(share, 0), 1);

/** Wheels, charts and dials: a finger anywhere on it sets two values at once. */
export function TouchArea({ name, value, onMove, onRelease, onStep, covers, disabled = false, style, children }: TouchAreaProps) {
  const [state] = useState(() => ({ frame: { x: 0, y: 0, width: 0, height: 0 } as Frame, held: undefined as Point | undefined }));
  const release = useRef(onRelease);
  useEffect(() => {
    release.current = onRelease;
  });
  // A finger that still holds it when the screen closes can no longer be seen to lift.
  useEffect(() => () => {
    if (state.held) release.current(state.held);
  }, [state]);

  const pointAt = ({ x, y }: Finger): Point => {
    const { frame } = state;
    return { x: within((x - frame.x) / (frame.width || 1)), y: within((y - frame.y) / (frame.height || 1)) };
  };
  const hold = (finger: Finger) => {
    if (!state.frame.width) return;
    state.held = pointAt(finger);
    onMove(state.held);
  };
  const handlers = useFinger({
    takesTouch(finger, inside) {
      // The page may have scrolled or slid in since it was laid out; only the touch itself tells where it stands now.
      Object.assign(state.frame, { x: finger.x - inside.x, y: finger.y - inside.y });
      return !disabled && (!covers || covers(pointAt(finger)));
    },
    takesMove: () => false,
    grant: hold,
    move: hold,
    release(finger) {
      const last = pointAt(finger);
      state.held = undefined;
      onRelease(last);
    },
  });

  return (
    <View
      {...handlers}
      {...(!disabled && arrowKeys(onStep))}
      onLayout={({ nativeEvent: { layout: { width, height } } }) => Object.assign(state.frame, { width, height })}
      // A touch counts from the corner of what it hits: that must be the area, and nothing drawn on it.
      pointerEvents="box-only"
      accessible
      role="slider"
      aria-label={name}
      aria-valuetext={value}
      aria-disabled={disabled}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) => disabled || onStep(0, nativeEvent.actionName === 'increment' ? 1 : -1)}
      style={[styles.area, disabled && styles.disabled, style]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  area: Platform.select({ web: { touchAction: 'none', cursor: 'pointer', userSelect: 'none' } as object, default: {} }),
  disabled: { opacity: 0.4 },
});
