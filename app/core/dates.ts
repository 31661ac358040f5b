const DAY_MS = 86_400_000;
const HOUR_MS = 3_600_000;
const MINUTE_MS = 60_000;

/** Missing, zero, false, blank, or without fields of its own. */
export function isEmpty(value: unknown): boolean {
  if (typeof value === 'string') return !value.trim();
  if (value && typeof value === 'object') return !Object.keys(value).length;
  return !value;
}

/** Two digits. */
export const toNormal = (value: number): number | string => (value >= 10 ? value : `0${value}`);

/** Replaces `M` by the plain number and `MM` by two digits. The year gets as many of its last digits as there are letters. */
function formatted(date: Date, pattern: string): string {
  const parts: [RegExp, number][] = [
    [/M+/, date.getMonth() + 1], [/d+/, date.getDate()], [/h+/, date.getHours()], [/m+/, date.getMinutes()],
    [/s+/, date.getSeconds()], [/q+/, Math.floor(date.getMonth() / 3) + 1], [/S+/, date.getMilliseconds()],
  ];
  const withYear = pattern.replace(/y+/i, run => String(date.getFullYear()).slice(-run.length));
  return parts.reduce((text, [run, value]) => text.replace(run, ({ length }) => (length === 1 ? String(value) : `0${value}`.slice(-2))), withYear);
}

/** The local date and time; empty for a time that was never set. */
export function toDate(timeMs: number, pattern = 'yyyy-MM-dd hh:mm:ss'): string {
  const date = new Date(timeMs);
  return timeMs > 10000 && !Number.isNaN(date.getTime()) ? formatted(date, pattern) : '';
}

/** Seconds since 1970. */
export const toTimestamp = (text: string) => Date.parse(text) / 1000;

/** Local time of a server text such as "Thu Jan 02 10:11:12 CST 2020", whose clock is the one of UTC+8. */
export function getTaskTime(text?: string): string {
  if (!text) return '';
  const [weekday, month, day, time, , year] = text.split(' ');
  return formatted(new Date(`${weekday} ${month} ${day} ${year} ${time} GMT+0800`), 'yyyy-MM-dd h:mm:ss');
}

/** From start to end: periods of 30 years, months of 30 days and days as totals, then hours, minutes and seconds of what remains. */
export function getRemainingime(startMs: number, endMs: number): (number | string)[] {
  const span = endMs - startMs;
  if (span < 0) return Array(6).fill('0');
  return [
    Math.floor(span / (30 * 365 * DAY_MS)),
    toNormal(Math.floor(span / (30 * DAY_MS))),
    toNormal(Math.floor(span / DAY_MS)),
    toNormal(Math.floor((span % DAY_MS) / HOUR_MS)),
    toNormal(Math.floor((span % HOUR_MS) / MINUTE_MS)),
    toNormal(Math.round((span % MINUTE_MS) / 1000)),
  ];
}

export const getRemainingimeDistance = (seconds: number) => getRemainingime(0, seconds * 1000);

/** Hours of the last partial day and minutes of the last partial hour, at least one minute. */
export function getRemainingimeDistance2(spanMs: number): [hours: number, minutes: number] {
  return [Math.floor((spanMs % DAY_MS) / HOUR_MS), spanMs <= MINUTE_MS ? 1 : Math.floor((spanMs % HOUR_MS) / MINUTE_MS)];
}
