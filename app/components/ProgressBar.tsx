import { StyleSheet, View } from 'react-native';
import { look, theme } from './look';
import { Text } from './Text';

interface ProgressBarProps {
  /** The running task, for assistive technology. */
  name: string;
  /** Progress from 0 to 1. */
  share: number;
  /** Below the bar, such as "3/12". */
  text?: string;
}

export function ProgressBar({ name, share, text }: ProgressBarProps) {
  const percent = Math.round(Math.min(Math.max(share, 0), 1) * 100);
  return (
    <View accessible role="progressbar" aria-label={name} aria-valuemin={0} aria-valuemax={100} aria-valuenow={percent}>
      <View style={styles.track}>
        <View style={[styles.done, { width: `${percent}%`, backgroundColor: theme().text.prompt }]} />
      </View>
      {!!text && <Text style={styles.text}>{text}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: look.field },
  done: { height: 6, borderRadius: 3 },
  text: { marginTop: 10, textAlign: 'center', color: look.faint },
});
