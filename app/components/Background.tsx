import { LinearGradient } from 'expo-linear-gradient';
import { Image, StyleSheet } from 'react-native';
import { themeFile } from '../core/themeFile';
import { background } from '../images/surfaces';

const [top, middle, bottom] = background.surface!.colours;

/** `BG_IMAGE`, the background of nearly every screen. The built-in gradient shows until the theme's own image is loaded. */
export function Background() {
  const uri = themeFile('BG_IMAGE');
  return (
    <>
      <LinearGradient colors={[top, middle, bottom]} style={StyleSheet.absoluteFill} />
      {uri && <Image source={{ uri }} style={StyleSheet.absoluteFill} resizeMode="cover" aria-hidden />}
    </>
  );
}
