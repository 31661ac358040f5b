import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { PickerSheet, type PickerColumn } from './PickerSheet';

const count = (length: number, unit = 1) => Array.from({ length }, (_, i) => String(unit * i).padStart(2, '0'));

/** Wheels of a duration; `ms` is the length of one step. */
const wheels = {
  hour: { ms: 3_600_000, labels: count(60) },
  minute: { ms: 60_000, labels: count(60) },
  second: { ms: 1000, labels: count(60) },
  millsecond: { ms: 100, labels: count(10, 100) },
} satisfies { [unit in MessageKey]?: { ms: number; labels: string[] } };

export type DurationUnit = keyof typeof wheels;

interface DurationSheetProps {
  title: string;
  ms: number;
  /** Largest unit first. */
  units: readonly DurationUnit[];
  onChange: (ms: number) => void;
  onClose: () => void;
}

export function DurationSheet({ title, ms, units, onChange, onClose }: DurationSheetProps) {
  const columns = units.map((unit): PickerColumn => {
    const { ms: one, labels } = wheels[unit];
    return { name: MessageCatalog.t(unit), after: MessageCatalog.t(unit), labels, value: Math.trunc(ms / one) % labels.length };
  });
  return (
    <PickerSheet
      title={title}
      columns={columns}
      onClose={onClose}
      onConfirm={values => {
        onClose();
        onChange(values.reduce((sum, index, i) => sum + index * wheels[units[i]].ms, 0));
      }}
    />
  );
}
