import { useCallback, useState, type ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { CodeCamera } from '../platform/CodeCamera';
import { SWEEP, useSweep } from '../platform/pulse';
import { Icon, type IconName } from './Icon';
import { look, theme } from './look';
import { Text } from './Text';

interface ScanFrameProps {
  /** What to hold where, in one sentence. */
  hint?: string;
  /** Reads codes with the camera. Without it the phone itself is held to a device, and the page waits for what that tells. */
  onCode?: (text: string) => void;
  /** Where the phone waits for a device, or the camera can't be used. */
  icon: IconName;
  /** Below it where the camera can't be used: what it is wanted for. */
  reason?: ReactNode;
}

/** Stands on top of a page that reads something; the page's foot offers to type it in. */
export function ScanFrame({ hint, onCode, icon, reason }: ScanFrameProps) {
  const [isBlind, setIsBlind] = useState(!onCode);
  const fail = useCallback(() => setIsBlind(true), []);
  return (
    <View style={styles.place}>
      <View style={[styles.frame, { borderColor: theme().text.prompt }]}>
        {isBlind || !onCode ? <Icon name={icon} size={96} /> : (
          <>
            <CodeCamera onCode={onCode} onFailure={fail} />
            <ScanLine />
          </>
        )}
      </View>
      {!!hint && <Text style={styles.hint}>{hint}</Text>}
      {isBlind && reason}
    </View>
  );
}

function ScanLine() {
  const sweep = useSweep();
  return <View style={styles.sweep}><Animated.View style={[styles.line, { backgroundColor: theme().text.prompt }, sweep]} /></View>;
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 30, gap: 20 },
  frame: {
    width: '100%', maxWidth: 280, aspectRatio: 1, borderRadius: 18, borderWidth: 2, overflow: 'hidden', backgroundColor: look.field,
    alignItems: 'center', justifyContent: 'center',
  },
  sweep: { width: SWEEP, height: SWEEP },
  line: { height: 2 },
  hint: { textAlign: 'center', lineHeight: 21, color: look.faint },
});
