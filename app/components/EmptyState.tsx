import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Icon } from './Icon';
import { look } from './look';
import { Text } from './Text';

interface EmptyStateProps {
  /** "No data" by default. */
  text?: string;
  icon?: ReactNode;
  /** Loading has failed. */
  isFault?: boolean;
  children?: ReactNode;
}

/** Shown instead of an empty list; `children` may offer a way to fill it. */
export function EmptyState({ text = MessageCatalog.t('toast10'), isFault, icon = isFault && <Icon name="NAV_WIFI_OFF" size={48} />, children }: EmptyStateProps) {
  return (
    <View style={styles.place}>
      {icon ? <View style={styles.icon}>{icon}</View> : <EmptyList />}
      <Text style={styles.text}>{text}</Text>
      {children}
    </View>
  );
}

/** Drawing of an empty list. */
function EmptyList() {
  return (
    <View style={styles.list} aria-hidden>
      <View style={styles.row} />
      <View style={[styles.row, styles.shortRow]} />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexGrow: 1, minHeight: 240, paddingHorizontal: 40, alignItems: 'center', justifyContent: 'center', gap: 20 },
  icon: { opacity: 0.8 },
  list: { width: 76, height: 56, paddingHorizontal: 14, borderRadius: look.radius, borderWidth: 1.5, borderStyle: 'dashed', borderColor: look.line, justifyContent: 'center', gap: 10 },
  row: { height: 6, borderRadius: 3, backgroundColor: look.line },
  shortRow: { width: '60%' },
  text: { fontSize: 16, lineHeight: 23, textAlign: 'center', color: look.faint },
});
