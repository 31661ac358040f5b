import { useId, type ReactNode } from 'react';
import { Platform, Pressable, StyleSheet, type GestureResponderEvent, type StyleProp, type ViewStyle } from 'react-native';

type TouchableRole = 'button' | 'checkbox' | 'link' | 'menuitem' | 'radio' | 'switch' | 'tab';

export interface TouchableProps {
  /** What it is and what it is called, for screen readers and tests. */
  role: TouchableRole;
  name: string;
  /** A phone reads it out behind the name. */
  accessibilityHint?: string;
  onPress?: (event: GestureResponderEvent) => void;
  onLongPress?: (event: GestureResponderEvent) => void;
  /** The finger touches it, and lets go. */
  onPressIn?: (event: GestureResponderEvent) => void;
  onPressOut?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** Of a check box, radio button or switch. */
  checked?: boolean;
  /** Of a tab. */
  selected?: boolean;
  /** Of a button that opens and closes something. */
  expanded?: boolean;
  /** Widens the touched area of a small thing. */
  hitSlop?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The toolkit lets the space bar press buttons only; in a browser it also works a switch, a check box or a tab. */
const spaceBar = ({ role, onPress, disabled }: TouchableProps) => Platform.OS === 'web' && role !== 'button' && role !== 'link' && {
  onKeyDown(event: GestureResponderEvent & { key: string }) {
    if (event.key !== ' ' || disabled) return;
    event.preventDefault();
    onPress?.(event);
  },
};

/** A double or a long press would mark its text in a browser. */
const { unmarked, pressedDown, idle } = StyleSheet.create({
  unmarked: Platform.select({ web: { userSelect: 'none' } as object, default: {} }),
  pressedDown: { opacity: 0.6 },
  idle: { opacity: 0.4 },
});

const DOUBLE_TAP_MS = 300;
const SAME_PLACE = 24;
let lastTap = { touched: '', at: 0, x: 0, y: 0 };

/** The second tap of a double one belongs to what the first has hit, and not to what lies there when that has gone. */
export function isForAnother(touched: string, event?: Partial<GestureResponderEvent>): boolean {
  // When the finger touched: a busy phone may hear of it much later.
  const { pageX: x = NaN, pageY: y = NaN, timestamp: at = event?.timeStamp ?? Date.now() } = event?.nativeEvent ?? {};
  // A key presses nowhere, for which a browser names the corner of the page.
  const isKey = x === 0 && y === 0;
  const isSecond = !isKey && at - lastTap.at < DOUBLE_TAP_MS && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_PLACE;
  if (isSecond && touched !== lastTap.touched) return true;
  lastTap = { touched, at, x, y };
  return false;
}

/** Everything that can be touched is one of these. */
export function Touchable(touchable: TouchableProps) {
  const { role, name, checked, selected, expanded, disabled = false, style, onPress, onPressOut, ...props } = touchable;
  const id = useId();
  return (
    <Pressable
      {...props}
      {...spaceBar(touchable)}
      onPress={onPress && (event => isForAnother(id, event) || onPress(event))}
      onPressOut={event => {
        // After a long press a browser may let the finger also tap what has opened under it.
        if (props.onLongPress) isForAnother(id, event);
        onPressOut?.(event);
      }}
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
