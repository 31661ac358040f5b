import { StyleSheet, View } from 'react-native';
import { look } from './look';

/** At the end of a row: the colour that is set, of which each part goes up to 255. */
export const ColourMark = ({ colours: [red, green, blue] }: { colours: readonly number[] }) => (
  <View style={[styles.mark, { backgroundColor: `rgb(${red}, ${green}, ${blue})` }]} />
);

const styles = StyleSheet.create({
  mark: { width: 24, height: 24, borderRadius: 12, borderWidth: 1, borderColor: look.edge },
});
