import { StyleSheet, View } from 'react-native';
import { look, theme } from '../../../components/look';
import { Text } from '../../../components/Text';
import { Touchable } from '../../../components/Touchable';

interface Chip {
  name: string;
  /** Background, if the chip stands for a colour. */
  colour?: string;
  isChosen?: boolean;
  onPress: () => void;
}

interface ChipsProps {
  title?: string;
  chips: readonly Chip[];
}

/** The number of chips per line, for evenly filled lines. A few colours are not stretched to the full width. */
const inLine = ({ length }: readonly Chip[], isColour: boolean): number => (length > 5 ? (length % 3 ? 4 : 3) : isColour ? Math.max(length, 4) : length);

/** Short values to choose with one touch. */
export function Chips({ title, chips }: ChipsProps) {
  const width = `${100 / inLine(chips, !!chips[0].colour)}%` as const;
  return (
    <View style={styles.row}>
      {!!title && <Text>{title}</Text>}
      <View style={styles.chips}>
        {chips.map(({ name, colour, isChosen = false, onPress }) => (
          <View key={name} style={[styles.place, { width }]}>
            <Touchable
              role="radio" name={title ? `${title} ${name}` : name} checked={isChosen} onPress={onPress}
              style={[styles.chip, { backgroundColor: colour ?? look.field, borderColor: isChosen ? theme().text.common : 'transparent' }]}
            >
              <Text numberOfLines={1} style={colour && styles.onColour}>{name}</Text>
            </Touchable>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: look.inset, paddingVertical: 12, gap: 10 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', margin: -4 },
  place: { padding: 4 },
  chip: { minHeight: look.touch, borderRadius: look.radius, borderWidth: 2, alignItems: 'center', justifyContent: 'center' },
  onColour: { color: look.onAccent },
});
