import { useRef } from 'react';
import { StyleSheet, View, type TextInput } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look } from './look';
import { Text } from './Text';
import { TextField, type TextFieldProps } from './TextField';
import { Touchable } from './Touchable';

type FieldRowProps = Omit<TextFieldProps, 'style' | 'right' | 'multiline' | 'ref' | 'isInRow'>;

/** A text to edit among the rows of a `Section`: its name, the text and, while there is one, the button that clears it. */
export function FieldRow({ name, value, onChangeText, ...field }: FieldRowProps) {
  const input = useRef<TextInput>(null);
  const clear = () => {
    onChangeText('');
    input.current?.focus();
  };
  return (
    <View style={styles.row}>
      <Text numberOfLines={2} style={[styles.name, !!value && styles.besideValue]}>{name}</Text>
      <TextField {...field} ref={input} name={name} value={value} onChangeText={onChangeText} isInRow style={styles.field} />
      {value && field.editable !== false ? (
        <Touchable role="button" name={`${MessageCatalog.t('delete')}, ${name}`} onPress={clear} style={styles.clear}>
          <Icon name="DELETE_ICON" size={18} />
        </Touchable>
      ) : <View style={styles.noClear} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: look.row, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  name: { maxWidth: '42%', flexShrink: 0 },
  // What is asked for takes more words than what is typed.
  besideValue: { maxWidth: '50%' },
  field: { flex: 1 },
  // The field's own distance lies beside the small picture.
  clear: { marginLeft: -8, width: look.touch, height: look.row, alignItems: 'center', justifyContent: 'center' },
  noClear: { width: look.inset - 10 },
});
