import { StyleSheet, View } from 'react-native';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface PanelKey {
  /** Number of the button in the device. */
  button: number;
  /** What stands on it. */
  name: string;
  /** How much of its row or column it takes. */
  share?: number;
}

/** Keys that lie together: in a row, or below one another in one column of a row. */
export type PanelPart = PanelKey | readonly PanelKey[];

interface PanelFaceProps {
  /** From top to bottom, each from left to right. */
  rows: readonly (readonly PanelPart[])[];
  /** The button that is being looked at. */
  chosen?: number;
  onPress: (button: number) => void;
}

const KEY = 64;

/** A wall panel as it hangs on the wall, so that a person finds a key by its place. */
export function PanelFace({ rows, chosen, onPress }: PanelFaceProps) {
  const key = ({ button, name, share = 1 }: PanelKey) => {
    const isChosen = button === chosen;
    return (
      <Touchable
        key={button}
        role={chosen === undefined ? 'button' : 'radio'}
        name={name}
        checked={chosen === undefined ? undefined : isChosen}
        onPress={() => onPress(button)}
        style={[styles.key, { flexGrow: share }, isChosen && { borderColor: theme().button.specialBackground, backgroundColor: '#81AFF933' }]}
      >
        <Text numberOfLines={2} style={[styles.name, isChosen && { color: theme().text.prompt }]}>{name}</Text>
      </Touchable>
    );
  };
  return (
    <View style={styles.panel}>
      {rows.map((parts, place) => (
        <View key={place} style={styles.row}>
          {parts.map((part, at) => ('button' in part ? key(part) : <View key={at} style={styles.column}>{part.map(key)}</View>))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    alignSelf: 'center', width: 260, margin: 20, padding: 8, gap: 8, borderRadius: 16, borderWidth: 1, borderColor: look.edge, backgroundColor: '#2B3139',
    boxShadow: '0 6px 18px rgba(0, 0, 0, 0.35)',
  },
  row: { flexDirection: 'row', alignItems: 'stretch', gap: 8 },
  column: { flexGrow: 1, flexShrink: 1, flexBasis: 0, gap: 8 },
  key: {
    flexShrink: 1, flexBasis: 0, minHeight: KEY, paddingHorizontal: 6, borderRadius: look.radius, borderWidth: 1, borderColor: look.edge,
    backgroundColor: look.field, alignItems: 'center', justifyContent: 'center',
  },
  name: { fontSize: 14, textAlign: 'center' },
});
