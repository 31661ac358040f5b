import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageCatalog } from '../core/MessageCatalog';
import { authorityAdminOrUser } from '../mesh/devices/lookups';
import { ActionSheet } from './ActionSheet';
import { look } from './look';
import { PickerSheet } from './PickerSheet';
import { ValueRow } from './SettingRows';
import { Text } from './Text';
import { hours, minutes, timeColumns } from './TimeWheels';

/** Times of day; the period may end on the next day. */
export interface Period {
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
}

export const ALL_DAY: Period = { startHour: 0, startMinute: 0, endHour: 24, endMinute: 0 };

const edges = ['start_time', 'end_time'] as const;
/** Formats as "07:05" and "22:30". */
export const times = ([startHour, startMinute, endHour, endMinute]: readonly number[]) =>
  [`${hours[startHour]}:${minutes[startMinute]}`, `${hours[endHour]}:${minutes[endMinute]}`];

/** Start and end time with their captions, above the wheels. */
export const PeriodHead = ({ times }: { times: readonly string[] }) => (
  <View style={styles.head}>
    {times.map((time, i) => (
      <View key={edges[i]} style={styles.edge}>
        <Text style={styles.time}>{time}</Text>
        <Text style={styles.caption}>{MessageCatalog.t(edges[i])}</Text>
      </View>
    ))}
  </View>
);

interface TimesSheetProps {
  name: string;
  /** Initial position of the wheels: hour and minute of the start, then of the end. */
  times: readonly number[];
  onClose: () => void;
  onConfirm: (period: Period) => void;
}

/** Picks the start and end of a period. Changes only take effect when confirmed. */
export function TimesSheet({ name, times: wheels, onClose, onConfirm }: TimesSheetProps) {
  const t = MessageCatalog.t;
  return (
    <PickerSheet
      title={name}
      columns={edges.flatMap((edge, i) => timeColumns(wheels[2 * i], wheels[2 * i + 1], t(edge)))}
      head={chosen => <PeriodHead times={times(chosen)} />}
      onClose={onClose}
      onConfirm={([startHour, startMinute, endHour, endMinute]) => {
        onClose();
        onConfirm({ startHour, startMinute, endHour, endMinute });
      }}
    />
  );
}

/** A row for a period: all day, or from one time to another. */
export function PeriodRow({ name, period, onChange }: { name: string; period: Period; onChange: (period: Period) => void }) {
  const [sheet, setSheet] = useState<'kinds' | 'times'>();
  const t = MessageCatalog.t;
  const close = () => setSheet(undefined);
  const { startHour, startMinute, endHour, endMinute } = period;
  const shown = [startHour, startMinute, endHour % 24, endMinute];
  const isAllDay = endHour === 24 && shown.every(part => part === 0);
  /** The times before "All day" was selected. */
  const [former, setFormer] = useState(shown);
  const wheels = isAllDay ? former : shown;
  const allDay = () => {
    setFormer(wheels);
    onChange(ALL_DAY);
  };
  return (
    <>
      <ValueRow name={name} value={isAllDay ? t('all_day') : times(shown).join('--')} onPress={() => authorityAdminOrUser() && setSheet('kinds')} />
      {sheet === 'kinds' && (
        <ActionSheet
          title={name}
          onClose={close}
          actions={[
            { name: t('all_day'), isChosen: isAllDay, onPress: allDay },
            { name: t('customize'), isChosen: !isAllDay, onPress: () => setSheet('times') },
          ]}
        />
      )}
      {sheet === 'times' && <TimesSheet name={name} times={wheels} onClose={close} onConfirm={onChange} />}
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', paddingTop: 16 },
  edge: { flex: 1, alignItems: 'center', gap: 4 },
  time: { fontSize: look.title, fontWeight: '600' },
  caption: { fontSize: look.small, color: look.faint },
});
