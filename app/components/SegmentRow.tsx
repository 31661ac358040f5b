import { StyleSheet, View } from 'react-native';
import { look, theme } from './look';
import type { Choice } from './SettingRows';
import { Text } from './Text';
import { Touchable } from './Touchable';

interface SegmentRowProps<Value> {
  /** Above the choices; not needed if they are self-explanatory. */
  name?: string;
  /** Two to four. */
  choices: readonly Choice<Value>[];
  /** Undefined until it is known. */
  chosen?: Value;
  onChoose: (value: Value) => void;
  disabled?: boolean;
}

/** A choice between a few short words, side by side. */
export function SegmentRow<Value>({ name, choices, chosen, onChoose, disabled = chosen === undefined }: SegmentRowProps<Value>) {
  return (
    <View role="radiogroup" aria-label={name} style={styles.row}>
      {!!name && <Text numberOfLines={1} style={styles.name}>{name}</Text>}
      <View style={styles.choices}>
        {choices.map(choice => {
          const isChosen = choice.value === chosen;
          return (
            <Touchable
              key={String(choice.value)}
              role="radio"
              name={choice.name}
              checked={isChosen}
              disabled={disabled}
              onPress={() => onChoose(choice.value)}
              style={[styles.choice, isChosen && { backgroundColor: theme().button.specialBackground }]}
            >
              <Text numberOfLines={2} style={[styles.text, isChosen && styles.chosen]}>{choice.name}</Text>
            </Touchable>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: look.inset, paddingVertical: 12, gap: 10 },
  name: { fontSize: look.text },
  choices: { flexDirection: 'row', padding: 2, borderRadius: look.radius, backgroundColor: look.field },
  choice: { flex: 1, minHeight: look.touch, paddingHorizontal: 6, borderRadius: look.radius - 2, alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 14, textAlign: 'center' },
  chosen: { color: look.onAccent, fontWeight: '600' },
});
