import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Background } from '../../components/Background';
import { look, panel } from '../../components/look';
import { useInsets } from '../../components/useInsets';
import { useObservable } from '../../core/observable';
import { CameraReasons } from './CameraReasons';
import type { CodeScan } from './CodeScan';

/** Lies below the phone's scanner. */
export function CodeGround({ code, children }: { code: CodeScan; children: ReactNode }) {
  const { top } = useInsets();
  return (
    <View style={styles.fill}>
      <Background />
      {!useObservable(code.hasCamera) && <View style={[styles.reasons, panel(), { marginTop: top + look.gap }]}><CameraReasons /></View>}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  reasons: { marginHorizontal: look.gap, borderRadius: look.radius, padding: look.inset, gap: 16 },
});
