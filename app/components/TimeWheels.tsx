import { MessageCatalog } from '../core/MessageCatalog';
import { Wheels, type PickerColumn } from './PickerSheet';

const twoDigits = (_: unknown, value: number) => String(value).padStart(2, '0');
export const hours = Array.from({ length: 24 }, twoDigits);
export const minutes = Array.from({ length: 60 }, twoDigits);

/** Columns for hour and minute. With several times side by side, each needs a name. */
export function timeColumns(hour: number, minute: number, name?: string): PickerColumn[] {
  const { t } = MessageCatalog;
  const of = name ? `${name}, ` : '';
  return [{ name: of + t('hour'), labels: hours, value: hour, after: ':' }, { name: of + t('minute'), labels: minutes, value: minute }];
}

interface TimeWheelsProps {
  hour: number;
  minute: number;
  onChange: (turned: { hour: number } | { minute: number }) => void;
}

/** Wheels for a time of day, in a `Section`. */
export const TimeWheels = ({ hour, minute, onChange }: TimeWheelsProps) =>
  <Wheels columns={timeColumns(hour, minute)} onTurn={(column, value) => onChange(column === 0 ? { hour: value } : { minute: value })} />;
