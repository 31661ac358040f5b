import { StyleSheet, View } from 'react-native';
import { look } from './look';

/** Colour swatch at the end of a row. Each component goes up to 255. */
export const ColourMark = ({ colours: [red, green, blue] }: { colours: readonly number[] }) => (
  <View style={[styles.mark, { backgroundColor: `rgb(${red}, ${green}, ${blue})` }]} />
);

const styles = StyleSheet.create({
  mark: { width: 24, height: 24, borderRadius: 12, borderWidth: 1, borderColor: look.edge },
});
