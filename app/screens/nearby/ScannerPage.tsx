import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Card } from '../../components/Card';
import { look } from '../../components/look';
import { Page } from '../../components/Page';
import { useObservable } from '../../core/observable';
import { CameraReasons } from './CameraReasons';
import type { CodeScan } from './CodeScan';

/** The page under the phone's scanner. It stays open if the scanner closes by itself. */
export function ScannerPage({ title, code, children }: { title: string; code: CodeScan; children: ReactNode }) {
  return (
    <Page title={title} scrolls>
      {!useObservable(code.camera.isGiven) && <Card style={styles.reasons}><CameraReasons /></Card>}
      {children}
    </Page>
  );
}

const styles = StyleSheet.create({
  reasons: { padding: look.inset, gap: 16 },
});
