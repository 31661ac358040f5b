import { useRef, useState, type ReactNode, type RefObject } from 'react';
import {
  Platform, StyleSheet, TextInput, View, type KeyboardTypeOptions, type StyleProp, type TextInputProps, type ViewStyle,
} from 'react-native';
import { fontFor } from '../core/fontFor';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look, panel, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface TextFieldProps {
  /** For a parent that sets the focus. */
  ref?: RefObject<TextInput | null>;
  /** Label for screen readers and tests. */
  name: string;
  value: string;
  onChangeText: (text: string) => void;
  placeholder?: string;
  /** Hides the text behind dots, with an eye icon to show it. */
  secret?: boolean;
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  autoFocus?: boolean;
  autoComplete?: TextInputProps['autoComplete'];
  multiline?: boolean;
  editable?: boolean;
  onFocus?: () => void;
  onBlur?: () => void;
  /** Called by the keyboard's submit key. */
  onSubmit?: () => void;
  /** At the end of the field: a unit or a button. */
  right?: ReactNode;
  /** For a row of a card: no background, and the text aligned to the end. */
  isInRow?: boolean;
  /** Shows a button that clears the text. */
  isClearable?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function TextField({ name, placeholder, secret, multiline, onFocus, onBlur, onSubmit, right, isInRow, isClearable, style, ref, ...input }: TextFieldProps) {
  const [isShown, setIsShown] = useState(false);
  const [isFocused, setIsFocused] = useState(false);
  const { text } = theme();
  const ownRef = useRef<TextInput>(null);
  const field = ref ?? ownRef;
  const clear = () => {
    input.onChangeText('');
    field.current?.focus();
  };

  return (
    <View style={[styles.field, isInRow ? styles.inRow : panel(), multiline && styles.tall, isFocused && { borderColor: text.prompt }, style]}>
      <View style={styles.words}>
        <TextInput
          {...input}
          // Otherwise digits that are typed would be added to the number that is already there.
          selectTextOnFocus={isInRow && input.keyboardType?.startsWith('num')}
          ref={field}
          aria-label={name}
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
          style={[styles.input, fontFor(input.value), { color: text.common }, isInRow && styles.inputInRow, multiline && styles.tallInput]}
        />
        {!!placeholder && !input.value && (
          <View aria-hidden style={[styles.hint, isInRow && styles.hintInRow, multiline && styles.tallHint]}>
            <Text numberOfLines={multiline ? undefined : 2} style={[styles.hintText, isInRow && styles.hintTextInRow]}>{placeholder}</Text>
          </View>
        )}
      </View>
      {isClearable && !!input.value && input.editable !== false && (
        <Touchable role="button" name={`${MessageCatalog.t('delete')}, ${name}`} onPress={clear} style={[styles.button, isInRow && styles.buttonInRow]}>
          <Icon name="DELETE_ICON" size={18} />
        </Touchable>
      )}
      {right}
      {secret && (
        <Touchable
          role="button"
          name={MessageCatalog.t(isShown ? 'hide_password' : 'show_password')}
          onPress={() => setIsShown(!isShown)}
          style={styles.button}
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
  words: { flex: 1, minWidth: 0 },
  // Below 16, an iPhone's browser would zoom into the field and stay there.
  inputInRow: { height: 42, paddingHorizontal: 10, fontSize: Platform.select({ web: 16, default: look.text }), textAlign: 'right' },
  // The platform's own placeholder has only one line, which is too short on a narrow phone.
  hint: { ...StyleSheet.absoluteFill, paddingHorizontal: 14, justifyContent: 'center', pointerEvents: 'none' },
  hintInRow: { paddingHorizontal: 10 },
  hintText: { lineHeight: 20, color: look.faint },
  hintTextInRow: { textAlign: 'right' },
  tall: { alignItems: 'flex-start' },
  // The field itself shows the focus, so the browser's outline is removed.
  input: { height: 46, paddingHorizontal: 14, fontSize: 16, ...Platform.select({ web: { outlineStyle: 'none', textOverflow: 'ellipsis' } as object }) },
  tallHint: { paddingVertical: 12, justifyContent: 'flex-start' },
  tallInput: { height: 96, paddingVertical: 12, textAlignVertical: 'top' },
  button: { width: look.touch, height: look.touch, alignItems: 'center', justifyContent: 'center' },
  // Aligns the small icon with the switches in other rows.
  buttonInRow: { marginVertical: -1, marginLeft: -8, marginRight: -6 },
});
