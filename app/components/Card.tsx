import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { look, panel } from './look';

/** A rounded panel for related content. */
export function Card({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return <View style={[styles.card, panel(), style]}>{children}</View>;
}

const styles = StyleSheet.create({
  card: { marginHorizontal: look.gap, marginTop: look.gap, borderRadius: look.radius, overflow: 'hidden' },
});
