import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface ButtonProps {
  title: string;
  onPress: () => void;
  /** `primary` for the one thing to do on a screen, `warn` for what cannot be undone. */
  kind?: 'primary' | 'plain' | 'warn';
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Button({ title, onPress, kind = 'primary', disabled, style }: ButtonProps) {
  const { button, text } = theme();
  const isPrimary = kind === 'primary';
  return (
    <Touchable
      role="button"
      name={title}
      onPress={onPress}
      disabled={disabled}
      style={[styles.button, { backgroundColor: isPrimary ? button.specialBackground : look.field }, style]}
    >
      <Text numberOfLines={1} style={[styles.title, { color: isPrimary ? look.onAccent : kind === 'warn' ? text.warn : text.common }]}>
        {title}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 48, paddingHorizontal: 20, borderRadius: look.radius, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 16, fontWeight: '600' },
});
