import { StyleSheet, View } from 'react-native';
import { look } from './look';
import { Text } from './Text';
import { TextField, type TextFieldProps } from './TextField';

type FieldRowProps = Omit<TextFieldProps, 'style' | 'right' | 'multiline' | 'isInRow' | 'isClearable'>;

/** Fits a whole IP address on a small phone, where a long name then takes two lines. */
const roomFor = ({ length }: string) => ({ minWidth: 52 + 8 * Math.min(length, 15) });

/** A text field in a `Section`, next to its name. */
export const FieldRow = ({ name, ...field }: FieldRowProps) => (
  <View style={styles.row}>
    <Text numberOfLines={2} style={[styles.name, !!field.value && styles.besideValue]}>{name}</Text>
    <TextField {...field} name={name} isInRow isClearable style={[styles.field, !!field.value && roomFor(field.value)]} />
  </View>
);

const styles = StyleSheet.create({
  row: { minHeight: look.row, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  name: { maxWidth: '42%', flexShrink: 1 },
  // Next to a value, the name gets more room, as names are longer than values.
  besideValue: { maxWidth: '50%' },
  // Its frame shows while it has the focus, and must not touch the name.
  field: { flex: 1, marginLeft: 6, marginRight: look.inset - 10 },
});
