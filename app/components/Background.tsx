import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';
import { background } from '../images/surfaces';

const [top, middle, bottom] = background.surface!.colours;

/** `BG_IMAGE`, which lies behind the content of nearly every screen. */
export function Background() {
  return <LinearGradient colors={[top, middle, bottom]} style={StyleSheet.absoluteFill} />;
}
