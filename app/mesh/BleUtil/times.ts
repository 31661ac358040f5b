import { MessageCatalog, type MessageKey } from '../../core/MessageCatalog';

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Formats seconds since the epoch as local date and time: "2026-01-31   08:05:00". */
export function timestamp2Time(seconds: number | string): string {
  const at = new Date(1000 * Math.trunc(Number(seconds)));
  const date = [at.getFullYear(), twoDigits(at.getMonth() + 1), twoDigits(at.getDate())].join('-');
  const time = [at.getHours(), at.getMinutes(), at.getSeconds()].map(twoDigits).join(':');
  return `${date}   ${time}`;
}

const steps = [[3_600_000, Infinity], [60_000, 60], [1000, 60], [1, 1000]];

/** Formats as "1Hour2minutes3s4ms" and leaves out parts that are 0. `units` must start with the hour. */
export function time2Txt(milliseconds: number, units: readonly MessageKey[] = ['hours', 'minutes', 'second', 'millsecond']): string {
  if (milliseconds === 0) return `0${MessageCatalog.t(units[units.length - 1])}`;
  const parts = units.map((unit, i) => [Math.trunc(milliseconds / steps[i][0]) % steps[i][1], unit] as const);
  return parts.map(([value, unit]) => (value > 0 ? value + MessageCatalog.t(unit) : '')).join('');
}

export function getCurrentTimeStamp(): number {
  return Math.trunc(Date.now() / 1000);
}

/** Next local hh:mm, in seconds since the epoch. The current minute counts as past. */
export function getTimeStamp(hour: number, minute: number, now = new Date()): number {
  const next = new Date(now);
  next.setHours(hour, minute, 0, 0);
  if (next <= now) next.setDate(next.getDate() + 1);
  return next.getTime() / 1000;
}

export function getUTCFromLocalTime(hour: number): number {
  const today = new Date();
  today.setHours(hour, 0, 0, 0);
  return today.getUTCHours();
}

export function convertUTCHourToLocalTime(hour: number): number {
  const today = new Date();
  today.setUTCHours(hour, 0, 0, 0);
  return today.getHours();
}

/** Formats minutes after midnight as "07:10". */
export function clockTime(minutes: number): string {
  return [Math.trunc(minutes / 60), Math.trunc(minutes) % 60].map(twoDigits).join(':');
}
