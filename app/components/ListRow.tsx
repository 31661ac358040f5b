import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { CheckMark } from './CheckBox';
import { Icon } from './Icon';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface ListRowProps {
  title: string;
  /** A second, fainter line. */
  subtitle?: string;
  /** The present value, at the end of the row. */
  value?: string;
  /** Before the title. */
  icon?: ReactNode;
  /** A control of its own at the end: a `Toggle`, a `Button`. */
  right?: ReactNode;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Makes the row a choice with a check mark: one of several with `isSingle`, else any number. */
  checked?: boolean;
  isSingle?: boolean;
  disabled?: boolean;
  /** Stands alone on its own panel; otherwise it lies in a `Card` with others. */
  isPanel?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function ListRow({
  title, subtitle, value, icon, right, onPress, onLongPress, checked, isSingle = false, disabled, isPanel = false, style,
}: ListRowProps) {
  const isChoice = checked !== undefined;
  const content = (
    <>
      {icon && <View style={styles.end}>{icon}</View>}
      <View style={styles.words}>
        <Text numberOfLines={1}>{title}</Text>
        {!!subtitle && <Text numberOfLines={1} style={styles.subtitle}>{subtitle}</Text>}
      </View>
      {!!value && <Text numberOfLines={1} style={styles.value}>{value}</Text>}
      {isChoice ? <View style={styles.end}><CheckMark checked={checked} /></View> : onPress && !right && <View style={styles.end}><Icon name="ARROW_ICON_RIGHT" size={14} /></View>}
    </>
  );

  return (
    <View style={[styles.row, isPanel && [styles.panel, { backgroundColor: theme().button.commonBackground }], style]}>
      {onPress || onLongPress ? (
        <Touchable
          role={isChoice ? (isSingle ? 'radio' : 'checkbox') : 'button'}
          name={value ? `${title}, ${value}` : title}
          checked={checked}
          disabled={disabled}
          onPress={onPress}
          onLongPress={onLongPress}
          style={styles.content}
        >
          {content}
        </Touchable>
      ) : (
        <View style={styles.content}>{content}</View>
      )}
      {right && <View style={styles.right}>{right}</View>}
    </View>
  );
}

/** Between the rows of a `Card`. */
export function RowLine() {
  return <View style={styles.line} />;
}

const styles = StyleSheet.create({
  row: { minHeight: look.row, flexDirection: 'row', alignItems: 'stretch' },
  panel: { marginHorizontal: look.gap, marginTop: look.gap, borderRadius: look.radius },
  content: { flex: 1, minWidth: 0, minHeight: look.row, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flexGrow: 1, flexShrink: 1, minWidth: 0, paddingVertical: 8, gap: 2 },
  subtitle: { fontSize: look.small, color: look.faint },
  value: { flexShrink: 0, maxWidth: '45%', color: look.faint, textAlign: 'right' },
  end: { flexShrink: 0 },
  right: { paddingRight: look.inset, justifyContent: 'center' },
  line: { height: StyleSheet.hairlineWidth, marginHorizontal: look.inset, backgroundColor: look.line },
});
