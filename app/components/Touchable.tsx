import { useId, type ReactNode } from 'react';
import { Platform, Pressable, StyleSheet, type GestureResponderEvent, type StyleProp, type ViewStyle } from 'react-native';

type TouchableRole = 'button' | 'checkbox' | 'link' | 'menuitem' | 'radio' | 'switch' | 'tab';

export interface TouchableProps {
  /** Role and label, for screen readers and tests. */
  role: TouchableRole;
  name: string;
  /** Screen readers on phones read it after the name. */
  accessibilityHint?: string;
  onPress?: (event: GestureResponderEvent) => void;
  onLongPress?: (event: GestureResponderEvent) => void;
  /** Called when the finger touches, and when it lifts. */
  onPressIn?: (event: GestureResponderEvent) => void;
  onPressOut?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** For check boxes, radio buttons and switches. */
  checked?: boolean;
  /** For tabs. */
  selected?: boolean;
  /** For buttons that open and close something. */
  expanded?: boolean;
  /** Enlarges the touch area of a small control. */
  hitSlop?: number;
  /** -1 if the Tab key skips it. */
  tabIndex?: -1;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** In React Native, the space bar only presses buttons. In a browser, it also works for switches, check boxes and tabs. */
const spaceBar = ({ role, onPress, disabled }: TouchableProps) => Platform.OS === 'web' && role !== 'button' && role !== 'link' && {
  onKeyDown(event: GestureResponderEvent & { key: string }) {
    if (event.key !== ' ' || disabled) return;
    event.preventDefault();
    onPress?.(event);
  },
};

/** Otherwise, a double or a long press would select text in a browser. */
const { unmarked, pressedDown, idle } = StyleSheet.create({
  unmarked: Platform.select({ web: { userSelect: 'none' } as object, default: {} }),
  pressedDown: { opacity: 0.6 },
  idle: { opacity: 0.4 },
});

const DOUBLE_TAP_MS = 300;
const SAME_PLACE = 24;
let lastTap = { touched: '', at: 0, x: 0, y: 0 };

/** The second tap of a double tap is ignored if it hits something else, because the first tap has closed what was there. */
export function isForAnother(touched: string, event?: Partial<GestureResponderEvent>): boolean {
  // The time of the touch itself: a busy phone may deliver the event much later.
  const { pageX: x = NaN, pageY: y = NaN, timestamp: at = event?.timeStamp ?? Date.now() } = event?.nativeEvent ?? {};
  // A key press has no position; browsers report the corner of the page.
  const isKey = x === 0 && y === 0;
  const isSecond = !isKey && at - lastTap.at < DOUBLE_TAP_MS && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_PLACE;
  if (isSecond && touched !== lastTap.touched) return true;
  lastTap = { touched, at, x, y };
  return false;
}

/** After a long press, a browser may also send a tap to whatever has opened under the finger. `onPressOut` comes too early, as a dialog takes the focus. */
function noteLift(touched: string): void {
  const lift = new AbortController();
  for (const type of ['pointerup', 'pointercancel'] as const) {
    addEventListener(type, ({ pageX, pageY, timeStamp }) => {
      lift.abort();
      isForAnother(touched, { nativeEvent: { pageX, pageY, timestamp: timeStamp } as GestureResponderEvent['nativeEvent'] });
    }, { capture: true, signal: lift.signal });
  }
}

/** Base of everything that can be pressed. */
export function Touchable(touchable: TouchableProps) {
  const { role, name, checked, selected, expanded, disabled = false, style, onPress, onLongPress, ...props } = touchable;
  const id = useId();
  return (
    <Pressable
      {...props}
      {...spaceBar(touchable)}
      onPress={onPress && (event => isForAnother(id, event) || onPress(event))}
      onLongPress={onLongPress && (event => {
        // A held key has no touches.
        if (Platform.OS === 'web' && 'touches' in event.nativeEvent) noteLift(id);
        onLongPress(event);
      })}
      role={role}
      aria-label={name}
      aria-checked={checked}
      aria-selected={selected}
      aria-expanded={expanded}
      aria-disabled={disabled}
      disabled={disabled}
      style={({ pressed }) => [unmarked, pressed && pressedDown, disabled && idle, style]}
    />
  );
}
