import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { Icon, type IconName } from './Icon';
import { ListRow } from './ListRow';
import { look, theme } from './look';

type ResultState = 'waiting' | 'running' | 'done' | 'failed';

interface ResultRowProps {
  /** The device, scene or room that is being processed. */
  name: string;
  state: ResultState;
  icon?: ReactNode;
  /** Why it failed. */
  note?: string;
}

const texts: Record<ResultState, MessageKey> = { waiting: 'modal_txt11', running: 'modal_txt11', done: 'toast28', failed: 'toast29' };
const marks: Partial<Record<ResultState, IconName>> = { done: 'IE_ICON_SELECT', failed: 'NETWORK_JINGGAO_ICON' };

/** One step of a run over many devices, and its result. "Retry" is below the list, for all that failed. */
export function ResultRow({ name, state, icon, note }: ResultRowProps) {
  const mark = marks[state];
  return (
    <ListRow
      title={name}
      subtitle={note}
      icon={icon}
      right={(
        <View accessible role="img" aria-label={MessageCatalog.t(texts[state])} style={styles.mark}>
          {mark && <Icon name={mark} size={20} />}
          {state === 'running' && <ActivityIndicator aria-hidden size="small" color={theme().text.prompt} />}
          {state === 'waiting' && <View style={styles.dot} />}
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({
  mark: { width: 24, alignItems: 'center' },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: look.faint, opacity: 0.6 },
});
