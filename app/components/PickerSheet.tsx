import { Fragment, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { Sheet } from './ActionSheet';
import { look, theme } from './look';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { Wheel } from './Wheel';

export interface PickerColumn {
  name: string;
  labels: readonly string[];
  /** Index of the selected label. */
  value: number;
  /** Text after this wheel, such as ":" or "%". */
  after?: string;
}

interface PickerSheetProps {
  title: string;
  isTitleLong?: boolean;
  columns: PickerColumn[];
  /** Shown above the wheels if their labels don't say enough. */
  head?: (values: number[]) => ReactNode;
  /** Gets the selected index of each column. */
  onConfirm: (values: number[]) => void;
  onClose: () => void;
}

interface ConfirmSheetProps {
  title: string;
  /** The title doesn't fit between the buttons and moves below them. */
  isTitleLong?: boolean;
  onConfirm: () => void;
  onClose: () => void;
  children: ReactNode;
}

/** A sheet whose changes only take effect on "Confirm". */
export function ConfirmSheet({ title, isTitleLong = false, onConfirm, onClose, children }: ConfirmSheetProps) {
  const heading = <Text role="heading" numberOfLines={isTitleLong ? undefined : 2} style={[styles.title, isTitleLong ? styles.below : styles.between]}>{title}</Text>;
  return (
    <Sheet title={title} onClose={onClose}>
      <View style={styles.head}>
        <Touchable role="button" name={MessageCatalog.t('modal_txt3')} onPress={onClose} style={styles.button}>
          <Text>{MessageCatalog.t('modal_txt3')}</Text>
        </Touchable>
        {isTitleLong ? <View style={styles.between} /> : heading}
        <Touchable role="button" name={MessageCatalog.t('modal_txt2')} onPress={onConfirm} style={styles.button}>
          <Text style={{ color: theme().text.prompt, fontWeight: '600' }}>{MessageCatalog.t('modal_txt2')}</Text>
        </Touchable>
      </View>
      {isTitleLong && heading}
      {children}
    </Sheet>
  );
}

/** Wheels side by side; "Confirm" accepts their values. */
export function PickerSheet({ title, isTitleLong, columns, head, onConfirm, onClose }: PickerSheetProps) {
  const [values, setValues] = useState(() => columns.map(column => column.value));
  return (
    <ConfirmSheet title={title} isTitleLong={isTitleLong} onClose={onClose} onConfirm={() => onConfirm(values)}>
      {head?.(values)}
      <Wheels
        columns={columns.map((column, index) => ({ ...column, value: values[index] }))}
        onTurn={(turned, value) => setValues(before => before.map((old, index) => (index === turned ? value : old)))}
      />
    </ConfirmSheet>
  );
}

/** Two wheels may turn at once, so each reports only its own new value. */
export function Wheels({ columns, onTurn }: { columns: readonly PickerColumn[]; onTurn: (column: number, value: number) => void }) {
  return (
    <View style={styles.columns}>
      {columns.map(({ name, labels, value, after }, column) => (
        <Fragment key={name}>
          <Wheel name={name} labels={labels} value={value} onChange={to => onTurn(column, to)} />
          {!!after && <Text style={styles.after}>{after}</Text>}
        </Fragment>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: StyleSheet.hairlineWidth, borderColor: look.line },
  button: { minWidth: 84, minHeight: 52, paddingHorizontal: 18, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: look.title, fontWeight: '600', textAlign: 'center' },
  between: { flex: 1 },
  below: { paddingTop: 16, paddingHorizontal: 20 },
  columns: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingVertical: 12, gap: 8 },
  after: { fontSize: 20, fontWeight: '600' },
});
