import { useState, type ReactNode, type Ref } from 'react';
import {
  Platform, StyleSheet, TextInput, View, type KeyboardTypeOptions, type StyleProp, type TextInputProps, type ViewStyle,
} from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look, panel, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface TextFieldProps {
  /** What is asked for, for screen readers and tests. */
  name: string;
  value: string;
  onChangeText: (text: string) => void;
  placeholder?: string;
  /** Hides the text behind dots, with an eye to show it. */
  secret?: boolean;
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  autoFocus?: boolean;
  autoComplete?: TextInputProps['autoComplete'];
  multiline?: boolean;
  editable?: boolean;
  onFocus?: () => void;
  onBlur?: () => void;
  /** The keyboard's own button. */
  onSubmit?: () => void;
  /** At the end of the field: a unit, or a button. */
  right?: ReactNode;
  /** Among the rows of a card: without a ground of its own, the text towards the end. */
  isInRow?: boolean;
  ref?: Ref<TextInput>;
  style?: StyleProp<ViewStyle>;
}

export function TextField({ name, placeholder, secret, multiline, onFocus, onBlur, onSubmit, right, isInRow, style, ...input }: TextFieldProps) {
  const [isShown, setIsShown] = useState(false);
  const [isFocused, setIsFocused] = useState(false);
  const { text } = theme();

  return (
    <View style={[styles.field, isInRow ? styles.inRow : panel(), multiline && styles.tall, isFocused && { borderColor: text.prompt }, style]}>
      <TextInput
        {...input}
        aria-label={name}
        placeholder={isInRow ? undefined : placeholder}
        placeholderTextColor={look.faint}
        allowFontScaling={false}
        secureTextEntry={secret && !isShown}
        autoCapitalize="none"
        autoCorrect={false}
        multiline={multiline}
        onSubmitEditing={onSubmit}
        onFocus={() => {
          setIsFocused(true);
          onFocus?.();
        }}
        onBlur={() => {
          setIsFocused(false);
          onBlur?.();
        }}
        selectionColor={text.prompt}
        style={[styles.input, { color: text.common }, isInRow && styles.inputInRow, multiline && styles.tallInput]}
      />
      {isInRow && !input.value && (
        <View aria-hidden style={[styles.hint, secret && styles.besideEye]}>
          <Text numberOfLines={2} style={styles.hintText}>{placeholder}</Text>
        </View>
      )}
      {right}
      {secret && (
        <Touchable
          role="button"
          name={MessageCatalog.t(isShown ? 'hide_password' : 'show_password')}
          onPress={() => setIsShown(!isShown)}
          style={styles.eye}
        >
          <Icon name={isShown ? 'DISPLAY_ICON' : 'SECRECY_ICON'} size={20} />
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { minHeight: 48, flexDirection: 'row', alignItems: 'center', borderRadius: look.radius },
  inRow: { minHeight: look.touch, borderWidth: 1, borderColor: 'transparent' },
  inputInRow: { height: 42, paddingHorizontal: 10, fontSize: look.text, textAlign: 'right' },
  // The platform's own placeholder has one line, which is too short beside a long name.
  hint: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0, paddingHorizontal: 10, justifyContent: 'center', pointerEvents: 'none' },
  besideEye: { right: look.touch },
  hintText: { lineHeight: 19, color: look.faint, textAlign: 'right' },
  tall: { alignItems: 'flex-start' },
  // The field itself shows the focus, so the browser's own frame goes.
  input: { flex: 1, minWidth: 0, height: 46, paddingHorizontal: 14, fontSize: 16, ...Platform.select({ web: { outlineStyle: 'none' } as object }) },
  tallInput: { height: 96, paddingVertical: 12, textAlignVertical: 'top' },
  eye: { width: look.touch, height: 46, alignItems: 'center', justifyContent: 'center' },
});
