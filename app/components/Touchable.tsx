import type { ReactNode } from 'react';
import { Pressable, type GestureResponderEvent, type StyleProp, type ViewStyle } from 'react-native';

export type TouchableRole = 'button' | 'checkbox' | 'link' | 'menuitem' | 'radio' | 'switch' | 'tab';

export interface TouchableProps {
  /** What it is and what it is called, for screen readers and tests. */
  role: TouchableRole;
  name: string;
  onPress?: (event: GestureResponderEvent) => void;
  onLongPress?: (event: GestureResponderEvent) => void;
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

/** Everything that can be touched is one of these. */
export function Touchable({ role, name, checked, selected, expanded, disabled = false, style, ...props }: TouchableProps) {
  return (
    <Pressable
      {...props}
      role={role}
      aria-label={name}
      aria-checked={checked}
      aria-selected={selected}
      aria-expanded={expanded}
      aria-disabled={disabled}
      disabled={disabled}
      style={({ pressed }) => [style, pressed && { opacity: 0.6 }, disabled && { opacity: 0.4 }]}
    />
  );
}
