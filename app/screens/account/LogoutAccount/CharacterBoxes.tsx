import { useState } from 'react';
import { Platform, StyleSheet, TextInput, View } from 'react-native';
import { look, theme } from '../../../components/look';
import { Text } from '../../../components/Text';

interface CharacterBoxesProps {
  name: string;
  count: number;
  value: string;
  onChangeText: (text: string) => void;
}

/** Input for a short text, with a box for each character. An invisible text field covers the boxes. */
export function CharacterBoxes({ name, count, value, onChangeText }: CharacterBoxesProps) {
  const [isFocused, setIsFocused] = useState(false);
  const { text } = theme();
  const next = Math.min(value.length, count - 1);
  return (
    <View style={styles.boxes}>
      {Array.from({ length: count }, (_, index) => (
        <View key={index} style={[styles.box, isFocused && index === next && { borderColor: text.prompt }]}>
          <Text style={styles.character}>{value.charAt(index)}</Text>
        </View>
      ))}
      <TextInput
        aria-label={name}
        value={value}
        maxLength={count}
        autoFocus
        autoCapitalize="none"
        autoCorrect={false}
        caretHidden
        onChangeText={onChangeText}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        style={[StyleSheet.absoluteFill, styles.field]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  boxes: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  box: {
    flex: 1, maxWidth: 44, height: 46, alignItems: 'center', justifyContent: 'center',
    borderRadius: look.radius, borderWidth: 1, borderColor: 'transparent', backgroundColor: look.field,
  },
  character: { fontSize: 18 },
  // The text is too narrow for a tap to place the hidden cursor in it, so typing and deleting always affect the last character.
  field: {
    color: 'transparent',
    // Below 16, an iPhone's browser would zoom into the field.
    ...Platform.select({ web: { fontSize: 16, letterSpacing: -16, outlineStyle: 'none' } as object, default: { fontSize: 1 } }),
  },
});
