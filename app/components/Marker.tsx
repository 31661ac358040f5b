import { StyleSheet, View } from 'react-native';

const SIZE = 28;

interface MarkerProps {
  /** Centre of the marker, from the top left corner of its parent. */
  x: number;
  y: number;
  colour: string;
  size?: number;
}

/** The marker that a finger moves over a colour wheel or a chart. */
export function Marker({ x, y, colour, size = SIZE }: MarkerProps) {
  return (
    <View
      pointerEvents="none"
      style={[styles.marker, { width: size, height: size, borderRadius: size / 2, backgroundColor: colour, transform: [{ translateX: x - size / 2 }, { translateY: y - size / 2 }] }]}
    />
  );
}

const styles = StyleSheet.create({
  marker: { position: 'absolute', left: 0, top: 0, borderWidth: 3, borderColor: '#FFFFFF', boxShadow: '0 1px 4px rgba(0, 0, 0, 0.5)' },
});
