import { buttonSet, makeGroupsTarget, valuePlace } from './buttonTable';

const target = makeGroupsTarget([3])!;
const frameOf = (func: number, value: number, second: number) =>
  buttonSet.make({ button: 1, func, isAck: 0, targetType: 1, target, ...valuePlace(func)!(value, second) });

test.each([
  [20, 12, 0, [12, 0, 0, 0, 0, 0]],
  [21, 5, 0, [5, 0, 0xb8, 0x0b, 0, 0]],
  [4, 65538, 0, [0, 0, 2, 0, 1, 0]],
  [5, 65538, 0, [0, 0, 2, 0, 0, 0]],
  [3, 7, 9, [9, 0, 0, 0, 0, 0]],
])('the values of button function %i are where old panels expect them', (func, value, second, numbers) => {
  const frame = frameOf(func, value, second);
  expect(frame).toHaveLength(18);
  expect(frame.slice(12)).toEqual(numbers);
});

test('no button frame is made for functions that old panels don\'t know, or for too many groups', () => {
  expect([25, 26, 29].map(valuePlace)).toEqual([undefined, undefined, undefined]);
  expect(makeGroupsTarget([1, 2, 3, 4, 5, 6, 7])).toBeUndefined();
});
