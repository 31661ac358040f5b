import { useCallback, useState, type ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { CodeCamera } from '../platform/CodeCamera';
import { SWEEP, useSweep } from '../platform/pulse';
import { Icon, type IconName } from './Icon';
import { look, theme } from './look';
import { Text } from './Text';

interface ScanFrameProps {
  /** One sentence that tells the user what to hold where. */
  hint?: string;
  /** Reads codes with the camera. Missing while the app has no permission for it, or if the phone itself is held to a device. */
  onCode?: (text: string) => void;
  /** Shown while the phone waits for a device, or if the camera can't be used. */
  icon: IconName;
  /** Shown below while the camera can't be used: what it is needed for. */
  reason?: ReactNode;
}

/** The scanner at the top of a page. The bottom of the page offers to type the code instead. */
export function ScanFrame({ hint, onCode, icon, reason }: ScanFrameProps) {
  const [hasFailed, setHasFailed] = useState(false);
  const fail = useCallback(() => setHasFailed(true), []);
  const read = hasFailed ? undefined : onCode;
  return (
    <View style={styles.place}>
      <View style={[styles.frame, { borderColor: theme().text.prompt }]}>
        {read ? (
          <>
            <CodeCamera onCode={read} onFailure={fail} />
            <ScanLine />
          </>
        ) : <Icon name={icon} size={96} />}
      </View>
      {!!hint && <Text style={styles.hint}>{hint}</Text>}
      {!read && reason}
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
