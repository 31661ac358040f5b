import { StyleSheet, View } from 'react-native';
import { look, panel, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface PanelKey {
  /** Number of the button in the device. Without it, the key can't be pressed: half of a rocker, or an empty place if it has no name either. */
  button?: number;
  /** Label on the key. */
  name?: string;
  /** Relative size within its row or column. */
  share?: number;
  /** A slanted line between two keys instead of a key. */
  isSlant?: boolean;
}

/** A key, or several keys below one another in one column of a row. */
export type PanelPart = PanelKey | readonly PanelKey[];

interface PanelFaceProps {
  /** From top to bottom, each from left to right. An empty row draws a line. */
  rows: readonly (readonly PanelPart[])[];
  /** The selected button. */
  chosen?: number;
  onPress: (button: number) => void;
}

const KEY = 64;
const GAP = 8;

const isColumn = (part: PanelPart): part is readonly PanelKey[] => Array.isArray(part);

/** Shows a wall panel as it looks on the wall, so that users find a key by its position. */
export function PanelFace({ rows, chosen, onPress }: PanelFaceProps) {
  const key = ({ button, name, share = 1, isSlant }: PanelKey, index: number) => {
    if (isSlant) return <View key={`place ${index}`} style={styles.slant} />;
    const size = { flexGrow: share };
    if (button === undefined) {
      return <View key={`place ${index}`} style={[styles.key, size, !name && styles.empty]}>{!!name && <Text style={[styles.name, styles.faint]}>{name}</Text>}</View>;
    }
    const isChosen = button === chosen;
    return (
      <Touchable
        key={button}
        role={chosen === undefined ? 'button' : 'radio'}
        name={name || String(button)}
        checked={chosen === undefined ? undefined : isChosen}
        onPress={() => onPress(button)}
        style={[styles.key, size, isChosen && { borderColor: theme().button.specialBackground }]}
      >
        <Text numberOfLines={2} style={[styles.name, isChosen && { color: theme().text.prompt }]}>{name}</Text>
      </Touchable>
    );
  };
  return (
    <View style={[styles.panel, panel()]}>
      {rows.map((parts, index) => (
        <View key={index} style={parts.length ? styles.row : styles.line}>
          {parts.map((part, at) => (isColumn(part) ? <View key={at} style={styles.column}>{part.map(key)}</View> : key(part, at)))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    alignSelf: 'center', width: 260, margin: 20, padding: GAP, gap: GAP, borderRadius: 16,
    minHeight: 2 * KEY + 3 * GAP,
    boxShadow: '0 6px 18px rgba(0, 0, 0, 0.35)',
  },
  // If there is only one row, its keys fill the height.
  row: { flexGrow: 1, flexDirection: 'row', alignItems: 'stretch', gap: GAP },
  line: { height: 1, backgroundColor: look.line },
  column: { flexGrow: 1, flexShrink: 1, flexBasis: 0, gap: GAP },
  key: {
    flexShrink: 1, flexBasis: 0, minHeight: KEY, paddingHorizontal: 6, borderRadius: look.radius, borderWidth: 1, borderColor: look.edge,
    backgroundColor: look.field, alignItems: 'center', justifyContent: 'center',
  },
  empty: { borderColor: 'transparent', backgroundColor: 'transparent' },
  slant: { width: 2, marginHorizontal: 6, backgroundColor: look.line, transform: [{ rotate: '16deg' }] },
  name: { fontSize: 14, textAlign: 'center' },
  faint: { color: look.faint },
});
