import { useRef } from 'react';
import { Pressable, StyleSheet, View, type TextInput } from 'react-native';
import { look } from './look';
import { Text } from './Text';
import { TextField, type TextFieldProps } from './TextField';

type FieldRowProps = Omit<TextFieldProps, 'ref' | 'style' | 'right' | 'multiline' | 'isInRow' | 'isClearable'>;

/** Fits a whole IP address on a small phone, where a long name then takes two lines. */
const roomFor = ({ length }: string) => ({ minWidth: 52 + 8 * Math.min(length, 15) });

/** A text field in a `Section`, next to its name. */
export function FieldRow({ name, ...field }: FieldRowProps) {
  const input = useRef<TextInput>(null);
  return (
    <View style={styles.row}>
      <Pressable accessible={false} tabIndex={-1} onPress={() => input.current?.focus()} style={[styles.name, !!field.value && styles.besideValue]}>
        <Text numberOfLines={2}>{name}</Text>
      </Pressable>
      <TextField {...field} ref={input} name={name} isInRow isClearable style={[styles.field, !!field.value && roomFor(field.value)]} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: look.row, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  name: { maxWidth: '42%', flexShrink: 1, alignSelf: 'stretch', justifyContent: 'center' },
  // Next to a value, the name gets more room, as names are longer than values.
  besideValue: { maxWidth: '50%' },
  // Its frame shows while it has the focus, and must not touch the name.
  field: { flex: 1, marginLeft: 6, marginRight: look.inset - 10 },
});
