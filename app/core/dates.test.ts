import { getRemainingime, getRemainingimeDistance, getRemainingimeDistance2, getTaskTime, isEmpty, toDate, toNormal, toTimestamp } from './dates';

const at = new Date(2024, 4, 7, 9, 5, 3, 42).getTime();

test.each([
  [undefined, '2024-05-07 09:05:03'], ['yy/M/d h:m:s', '24/5/7 9:5:3'], ['YYYY q', '2024 2'], ['hh:mm (hh)', '09:05 (hh)'], ['SS S', '42 S'],
])('the date pattern %s gives "%s"', (pattern, text) => {
  expect(toDate(at, pattern)).toBe(text);
});

test('a time that was never set has no date', () => {
  expect([toDate(5000), toDate(NaN), toDate(undefined as unknown as number), getTaskTime('')]).toEqual(['', '', '', '']);
});

test('a server time is read in UTC+8 and shown in local time', () => {
  const local = new Date(Date.UTC(2020, 0, 2, 2, 11, 12));
  expect(getTaskTime('Thu Jan 02 10:11:12 CST 2020')).toBe(toDate(local.getTime(), 'yyyy-MM-dd h:mm:ss'));
  expect(toTimestamp('2020-01-02T02:11:12Z')).toBe(local.getTime() / 1000);
});

test('the remaining time is split into total months, total days, and hours, minutes and seconds', () => {
  expect(getRemainingime(0, 90_000_000)).toEqual([0, '00', '01', '01', '00', '00']);
  expect(getRemainingimeDistance(40 * 86400 + 3661)).toEqual([0, '01', 40, '01', '01', '01']);
  expect(getRemainingime(2, 1)).toEqual(['0', '0', '0', '0', '0', '0']);
  expect([getRemainingimeDistance2(59_000), getRemainingimeDistance2(90_000_000)]).toEqual([[0, 1], [1, 0]]);
  expect([toNormal(7), toNormal(12)]).toEqual(['07', 12]);
});

test('absent values, 0, false, blank texts and empty objects and lists count as empty', () => {
  expect([undefined, null, 0, false, '', '  ', {}, []].every(isEmpty)).toBe(true);
  expect([5, 'a', { a: 1 }, true].some(isEmpty)).toBe(false);
});
