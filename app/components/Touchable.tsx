import type { ReactNode } from 'react';
import { Platform, Pressable, type GestureResponderEvent, type StyleProp, type ViewStyle } from 'react-native';

export type TouchableRole = 'button' | 'checkbox' | 'link' | 'menuitem' | 'radio' | 'switch' | 'tab';

export interface TouchableProps {
  /** What it is and what it is called, for screen readers and tests. */
  role: TouchableRole;
  name: string;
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
const unmarked = Platform.select({ web: { userSelect: 'none' } as object });

/** Everything that can be touched is one of these. */
export function Touchable(touchable: TouchableProps) {
  const { role, name, checked, selected, expanded, disabled = false, style, ...props } = touchable;
  return (
    <Pressable
      {...props}
      {...spaceBar(touchable)}
      role={role}
      aria-label={name}
      aria-checked={checked}
      aria-selected={selected}
      aria-expanded={expanded}
      aria-disabled={disabled}
      disabled={disabled}
      style={({ pressed }) => [unmarked, style, pressed && { opacity: 0.6 }, disabled && { opacity: 0.4 }]}
    />
  );
}
