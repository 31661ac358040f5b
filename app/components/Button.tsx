import { ActivityIndicator, StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { look, panel, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface ButtonProps {
  title: string;
  onPress: () => void;
  /** `primary` for the main action of a screen, `warn` for one that can't be undone. */
  kind?: 'primary' | 'plain' | 'warn';
  disabled?: boolean;
  /** The action is still running: shows a spinner and ignores presses. */
  isBusy?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Button({ title, onPress, kind = 'primary', disabled, isBusy = false, style }: ButtonProps) {
  const { button, text } = theme();
  const isPrimary = kind === 'primary';
  const colour = isPrimary ? look.onAccent : kind === 'warn' ? text.warn : text.common;
  return (
    <Touchable
      role="button"
      name={title}
      onPress={onPress}
      disabled={disabled || isBusy}
      style={[styles.button, isPrimary ? { backgroundColor: button.specialBackground } : panel(), isBusy && styles.busy, style]}
    >
      {isBusy ? <ActivityIndicator aria-hidden color={colour} /> : <Text numberOfLines={2} style={[styles.title, { color: colour }]}>{title}</Text>}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 48, paddingHorizontal: 20, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
  busy: { opacity: 1 },
  title: { fontSize: 16, fontWeight: '600', textAlign: 'center' },
});
