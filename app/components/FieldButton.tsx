import { StyleSheet } from 'react-native';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** At the end of a `TextField`: a button that uses its text. */
export function FieldButton({ name, onPress }: { name: string; onPress: () => void }) {
  return (
    <Touchable role="button" name={name} onPress={onPress} style={styles.button}>
      <Text numberOfLines={2} style={[styles.text, { color: theme().text.prompt }]}>{name}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  // Leaves enough room for typing on a narrow phone.
  button: { height: 46, maxWidth: '60%', paddingHorizontal: 14, justifyContent: 'center' },
  text: { fontSize: look.small, lineHeight: 19, textAlign: 'right' },
});
