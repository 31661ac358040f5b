import { Loop, type LoopChoice } from './Loop';

const choices = (...checked: boolean[]): LoopChoice[] => checked.map((isChecked, key) => ({ key, name: `mode ${key}`, isChecked, time: 5 }));
const marks = (data: LoopChoice[]) => data.map(choice => choice.isChecked);

test.each<[string, boolean[], number | undefined, boolean[]]>([
  ['the tapped row alone is marked', [true, false, false, false], 2, [false, false, true, false]],
  ['several marks stay until a tap', [true, true, false], undefined, [true, true, false]],
  ['a tap clears them all but one', [true, true, false], 0, [true, false, false]],
  ['an empty list comes back empty', [], undefined, []],
])('%s', (_name, before, tapped, after) => {
  const callback = jest.fn();
  const data = choices(...before);
  const loop = new Loop({ data, callback }, { navigate: jest.fn(), push: jest.fn(), goBack: jest.fn(), pop: jest.fn(), popToTop: jest.fn() });
  loop.mount();
  if (tapped !== undefined) loop.choose(tapped);
  expect(callback).not.toHaveBeenCalled();
  loop.unmount();

  const [given] = callback.mock.calls[0] as [LoopChoice[]];
  expect(marks(given)).toEqual(after);
  expect(given.every(choice => choice.time === 5)).toBe(true);
  expect(marks(data)).toEqual(before);
});
