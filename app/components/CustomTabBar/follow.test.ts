import { follow } from './follow';

const tabs = [{ left: 0, width: 100 }, { left: 100, width: 80 }, { left: 180, width: 120 }];

test.each([
  [0, 0, 40],
  [0.5, 0, 85],
  [1, 40, 130],
  [1.5, 90, 180],
  [2, 140, 230],
])('at page %p the tab row is scrolled by %p and the underline is at %p', (position, scrollX, underlineLeft) => {
  expect(follow(position, tabs, 200, 20)).toEqual({ scrollX, underlineLeft });
});

test('the tab row doesn\'t move without tabs, beyond them, or before all are measured', () => {
  expect(follow(0, [], 200, 20)).toBeUndefined();
  expect(follow(-0.1, tabs, 200, 20)).toBeUndefined();
  expect(follow(2.1, tabs, 200, 20)).toBeUndefined();
  expect(follow(0, [tabs[0], undefined], 200, 20)).toBeUndefined();
  expect(follow(0, tabs, undefined, 20)).toBeUndefined();
});
