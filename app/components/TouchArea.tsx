import { useEffect, useRef, useState, type ReactNode } from 'react';
import {
  PanResponder, Platform, StyleSheet, View, type GestureResponderEvent, type GestureResponderHandlers, type PanResponderGestureState, type StyleProp, type ViewStyle,
} from 'react-native';

/** In window coordinates. */
interface Finger {
  x: number;
  y: number;
}

interface Frame extends Finger {
  width: number;
  height: number;
}

interface Steps {
  /** Whether to take a touch at once, before it moves. `inside` is relative to the top left corner of this view. */
  takesTouch(finger: Finger, inside: Finger): boolean;
  /** Whether a movement is meant for this view, not for the surrounding list. */
  takesMove(gesture: PanResponderGestureState): boolean;
  grant(finger: Finger): void;
  move(finger: Finger): void;
  release(finger: Finger): void;
}

/** Follows one finger from touch to release. Once taken, no surrounding list can take over the gesture. */
export function useFinger(steps: Steps): GestureResponderHandlers {
  const latest = useRef(steps);
  useEffect(() => {
    latest.current = steps;
  });
  const [handlers] = useState(() => {
    const first = { identifier: '', x: 0, y: 0 };
    /** Ignores a second finger or the palm. */
    const at = ({ nativeEvent: { touches, changedTouches } }: GestureResponderEvent): Finger => {
      const touch = [...touches, ...changedTouches].find(({ identifier }) => identifier === first.identifier);
      // When a browser cancels the touch, for example because of a key press, it reports no position.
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

/** Keyboard control in a browser: arrow keys move by steps, to the right and up. */
export const arrowKeys = (adjust: (right: number, up: number) => void) => Platform.OS === 'web' && {
  tabIndex: 0 as const,
  onKeyDown(event: { key: string; preventDefault(): void }) {
    const step = ({ ArrowRight: [1, 0], ArrowUp: [0, 1], ArrowLeft: [-1, 0], ArrowDown: [0, -1] } as Record<string, [number, number]>)[event.key];
    if (!step) return;
    event.preventDefault();
    adjust(...step);
  },
};

/** Position within the area: 0 at the left and top edge, 1 at the right and bottom edge. */
export interface Point {
  x: number;
  y: number;
}

export interface TouchAreaProps {
  /** Label for assistive technology and tests. */
  name: string;
  /** The current value as text. */
  value: string;
  /** Called while the finger moves, from the first touch on. */
  onMove: (point: Point) => void;
  /** Called on release, or if the screen closes during a touch. */
  onRelease: (point: Point) => void;
  /** Called by an arrow key, or by a screen reader's increment and decrement actions. */
  onStep: (right: number, up: number) => void;
  /** Leaves touches outside the control itself to the page. */
  covers?: (point: Point) => boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const within = (share: number): number => Math.min(Math.max(share, 0), 1);

/** Base of wheels, charts and dials: a touch anywhere sets two values at once. */
export function TouchArea({ name, value, onMove, onRelease, onStep, covers, disabled = false, style, children }: TouchAreaProps) {
  const [state] = useState(() => ({ frame: { x: 0, y: 0, width: 0, height: 0 } as Frame, held: undefined as Point | undefined }));
  const release = useRef(onRelease);
  useEffect(() => {
    release.current = onRelease;
  });
  // If the screen closes during a touch, no release event will arrive.
  useEffect(() => () => {
    if (state.held) release.current(state.held);
  }, [state]);
  const area = useRef<View>(null);
  // In a browser, a finger that holds the control would also scroll the page.
  useEffect(() => {
    if (Platform.OS !== 'web') return undefined;
    const element = area.current as unknown as HTMLElement;
    const keepPage = (event: Event) => state.held && event.preventDefault();
    element.addEventListener('touchmove', keepPage, { passive: false });
    return () => element.removeEventListener('touchmove', keepPage);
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
      // The page may have scrolled or moved since its layout, so the position is taken from the touch itself.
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
      ref={area}
      {...handlers}
      {...(!disabled && arrowKeys(onStep))}
      onLayout={({ nativeEvent: { layout: { width, height } } }) => Object.assign(state.frame, { width, height })}
      // Touch coordinates are relative to the view that was hit: that must be the area, not one of its children.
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
  area: Platform.select({ web: { touchAction: 'pan-y', cursor: 'pointer', userSelect: 'none' } as object, default: {} }),
  disabled: { opacity: 0.4 },
});
