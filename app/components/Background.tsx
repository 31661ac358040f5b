import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';

/** Lies behind the content of a screen. */
export function Background() {
  return <LinearGradient colors={['#343B45', '#22272E', '#171A1F']} locations={[0, 0.45, 1]} style={StyleSheet.absoluteFill} />;
}
