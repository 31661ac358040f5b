import { StyleSheet } from 'react-native';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** At the end of a `TextField`, for what is done with the text in it. */
export function FieldButton({ name, onPress }: { name: string; onPress: () => void }) {
  return (
    <Touchable role="button" name={name} onPress={onPress} style={styles.button}>
      <Text numberOfLines={2} style={[styles.text, { color: theme().text.prompt }]}>{name}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  // On a narrow phone the field itself needs its place.
  button: { height: 46, maxWidth: '60%', paddingHorizontal: 14, justifyContent: 'center' },
  text: { fontSize: look.small, lineHeight: 19, textAlign: 'right' },
});
