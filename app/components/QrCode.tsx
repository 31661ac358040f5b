import encodeQR from 'qr';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

const SIZE = 220;

/** Always black on white, whatever the theme, as every camera can read that. */
export function QrCode({ name, text }: { name: string; text: string }) {
  const { path, width } = useMemo(() => {
    const rows = encodeQR(text, 'raw');
    const dots = rows.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
    return { path: dots.join(''), width: rows.length };
  }, [text]);
  return (
    <View role="img" aria-label={name} style={styles.ground}>
      <Svg width={SIZE} height={SIZE} viewBox={`0 0 ${width} ${width}`}><Path d={path} fill="#000000" /></Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { alignSelf: 'center', padding: 12, borderRadius: 10, backgroundColor: '#FFFFFF' },
});
