import { weekdays } from '../../components/Weekdays';
import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';

/** The weekdays on which a timer runs; 0 is Sunday. If empty, it runs once. */
export type Days = readonly number[];

export interface TimerTime {
  /** Undefined while nothing was chosen. */
  days?: Days;
  hour: number;
  minute: number;
}

export interface Preset {
  name: MessageKey;
  days: Days;
}

export const presets: readonly Preset[] = [
  { name: 'execution_once', days: [] },
  { name: 'every_day', days: [0, 1, 2, 3, 4, 5, 6] },
  { name: 'working_day', days: [1, 2, 3, 4, 5] },
  { name: 'week_day', days: [0, 6] },
];

/** Undefined for days that have no name of their own. */
export const presetOf = (chosen: Days): Preset | undefined =>
  presets.find(({ days }) => days.length === chosen.length && days.every(day => chosen.includes(day)));

/** "Weekend", or each day in the order of the week. */
export function dayNames(days: Days): string[] {
  const preset = presetOf(days);
  const names = preset ? [preset.name] : weekdays.filter((_, day) => days.includes(day));
  return names.map(MessageCatalog.t);
}

/** "7:05" */
export const timeText = (hour: number, minute: number): string => `${hour}:${String(minute).padStart(2, '0')}`;
