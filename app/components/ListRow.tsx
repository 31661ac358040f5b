import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { CheckMark } from './CheckBox';
import { Icon } from './Icon';
import { look, panel, theme } from './look';
import { Text } from './Text';
import { ToggleMark } from './Toggle';
import { Touchable } from './Touchable';

interface ListRowProps {
  title: string;
  /** Second line, in a fainter colour. */
  subtitle?: ReactNode;
  /** Like `subtitle`, but with as many lines as it needs. */
  explanation?: ReactNode;
  /** Current value, at the end of the row. */
  value?: string;
  /** Before the title. */
  icon?: ReactNode;
  /** A separate control before the title, such as a lamp that a tap toggles. */
  left?: ReactNode;
  /** A separate control at the end, such as a `Toggle` or a `Button`. */
  right?: ReactNode;
  /** Leaves the space of a `right` free, in line with other rows that have one. */
  hasFreeEnd?: boolean;
  /** Replaces the arrow, and belongs to the row's own touch area: shows what a tap does, or a colour that it changes. */
  mark?: ReactNode;
  /** Shows a red dot before the arrow: there is something new behind the row. */
  hasNews?: boolean;
  /** The device is unreachable. The row can still be tapped, which then says so. */
  isOffline?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Makes the row a check box, or with `isSingle` a radio button. */
  checked?: boolean;
  isSingle?: boolean;
  /** Makes the row a switch. */
  isOn?: boolean;
  /** For a row that opens and closes the content below it. */
  isOpen?: boolean;
  /** For a heading above other rows, such as a room above its devices. */
  isHeading?: boolean;
  disabled?: boolean;
  /** Starts something that can't be undone. */
  isWarning?: boolean;
  /** The row has a panel of its own; otherwise it is part of a `Card`. */
  isPanel?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function ListRow({
  title, subtitle, explanation, value, icon, left, right, hasFreeEnd, mark, hasNews, isOffline, onPress, onLongPress, checked, isSingle = false, isOn, isOpen, isHeading, disabled, isWarning, isPanel = false, style,
}: ListRowProps) {
  const isChoice = checked !== undefined;
  const note = isOffline ? MessageCatalog.t('offline') : subtitle;
  const arrow = isOpen === undefined ? 'ARROW_ICON_RIGHT' : isOpen ? 'ARROW_ICON_UP' : 'ARROW_ICON_DOWN';
  const isSwitch = isOn !== undefined;
  const end = isChoice ? <CheckMark checked={checked} /> : isSwitch ? <ToggleMark isOn={isOn} /> : mark || (onPress && !right && !isWarning && <Icon name={arrow} size={14} />);
  const frame = [styles.content, !!left && styles.afterControl, hasFreeEnd && styles.freeEnd];
  const content = (
    <>
      {icon && <View style={[styles.end, isOffline && styles.offline]}>{icon}</View>}
      <View style={styles.words}>
        <Text numberOfLines={isHeading ? undefined : value ? 3 : 2} style={[isOffline && styles.faint, isHeading && styles.heading, isWarning && { color: theme().text.warn }]}>{title}</Text>
        {!!note && <Text numberOfLines={2} style={styles.subtitle}>{note}</Text>}
        {!!explanation && <Text style={styles.subtitle}>{explanation}</Text>}
      </View>
      {!!value && <Text numberOfLines={2} style={[styles.value, hasNews && styles.besideDot]}>{value}</Text>}
      {hasNews && <View style={[styles.dot, { backgroundColor: theme().text.warn }]} />}
      {end && <View style={[styles.end, isSwitch && styles.switch]}>{end}</View>}
    </>
  );

  return (
    <View style={[styles.row, isPanel && [styles.panel, panel()], style]}>
      {left}
      {onPress || onLongPress ? (
        <Touchable
          role={isChoice ? (isSingle ? 'radio' : 'checkbox') : isSwitch ? 'switch' : 'button'}
          name={[title, isOffline && note, value].filter(Boolean).join(', ')}
          accessibilityHint={typeof subtitle === 'string' && !isOffline ? subtitle : undefined}
          checked={checked ?? isOn}
          expanded={isOpen}
          disabled={disabled}
          onPress={onPress}
          onLongPress={onLongPress}
          style={frame}
        >
          {content}
        </Touchable>
      ) : (
        <View style={frame}>{content}</View>
      )}
      {right && <View style={styles.right}>{right}</View>}
    </View>
  );
}

/** Separates the rows of a `Card`. */
export function RowLine() {
  return <View style={styles.line} />;
}

const styles = StyleSheet.create({
  row: { minHeight: look.row, flexDirection: 'row', alignItems: 'stretch' },
  panel: { marginHorizontal: look.gap, marginTop: look.gap, borderRadius: look.radius },
  content: { flex: 1, minWidth: 0, minHeight: look.row, paddingHorizontal: look.inset, flexDirection: 'row', alignItems: 'center', gap: 12 },
  afterControl: { paddingLeft: 0 },
  freeEnd: { paddingRight: look.inset + look.touch },
  words: { flexGrow: 1, flexShrink: 1, minWidth: 0, paddingVertical: 8, gap: 2 },
  subtitle: { fontSize: look.small, color: look.faint },
  heading: { fontWeight: '600' },
  faint: { color: look.faint },
  offline: { opacity: 0.5 },
  dot: { width: 8, height: 8, borderRadius: 4, marginHorizontal: -4 },
  value: { flexShrink: 0, maxWidth: '50%', color: look.faint, textAlign: 'right' },
  // The title keeps half the row; otherwise even a short one would break within a word.
  besideDot: { maxWidth: '42%' },
  end: { flexShrink: 0 },
  // In line with a `Toggle` in another row.
  switch: { marginRight: 4 },
  right: { paddingRight: look.inset, justifyContent: 'center' },
  line: { height: StyleSheet.hairlineWidth, marginHorizontal: look.inset, backgroundColor: look.line },
});
