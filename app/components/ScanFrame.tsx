import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CodeCamera } from '../platform/CodeCamera';
import { Icon, type IconName } from './Icon';
import { look, theme } from './look';
import { Text } from './Text';

interface ScanFrameProps {
  /** What to hold where, in one sentence. */
  hint: string;
  /** Reads codes with the camera. Without it the phone itself is held to a device, and the page waits for what that tells. */
  onCode?: (text: string) => void;
  /** Where the phone waits for a device, or the camera can't be used. */
  icon: IconName;
}

/** Stands on top of a page that reads something; the page's foot offers to type it in. */
export function ScanFrame({ hint, onCode, icon }: ScanFrameProps) {
  const [isBlind, setIsBlind] = useState(!onCode);
  const fail = useCallback(() => setIsBlind(true), []);
  return (
    <View style={styles.place}>
      <View style={[styles.frame, { borderColor: theme().text.prompt }]}>
        {isBlind || !onCode ? <Icon name={icon} size={96} /> : <CodeCamera onCode={onCode} onFailure={fail} />}
      </View>
      <Text style={styles.hint}>{hint}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 30, gap: 20 },
  frame: {
    width: '100%', maxWidth: 280, aspectRatio: 1, borderRadius: 18, borderWidth: 2, overflow: 'hidden', backgroundColor: look.field,
    alignItems: 'center', justifyContent: 'center',
  },
  hint: { textAlign: 'center', lineHeight: 21, color: look.faint },
});
