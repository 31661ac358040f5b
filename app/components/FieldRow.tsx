import { StyleSheet, View } from 'react-native';
import { look } from './look';
import { Text } from './Text';
import { TextField, type TextFieldProps } from './TextField';

type FieldRowProps = Omit<TextFieldProps, 'style' | 'right' | 'multiline' | 'isInRow' | 'isClearable'>;

/** An IP address is shown whole on a small phone, too, for which a long name takes two lines. */
const roomFor = ({ length }: string) => ({ minWidth: 52 + 8 * Math.min(length, 15) });

/** A text to edit among the rows of a `Section`: its name and the text. */
export const FieldRow = ({ name, ...field }: FieldRowProps) => (
  <View style={styles.row}>
    <Text numberOfLines={2} style={[styles.name, !!field.value && styles.besideValue]}>{name}</Text>
    <TextField {...field} name={name} isInRow isClearable style={[styles.field, !!field.value && roomFor(field.value)]} />
  </View>
);

const styles = StyleSheet.create({
  row: { minHeight: look.row, paddingLeft: look.inset, flexDirection: 'row', alignItems: 'center' },
  name: { maxWidth: '42%', flexShrink: 1 },
  // What is asked for takes more words than what is typed.
  besideValue: { maxWidth: '50%' },
  field: { flex: 1, marginRight: look.inset - 10 },
});
