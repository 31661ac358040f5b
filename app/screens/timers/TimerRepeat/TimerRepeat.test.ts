import { feedback, hideToast } from '../../../core/feedback';
import { recordingNavigator } from '../../screen.fixture';
import { presets, type Days } from '../repeat';
import { TimerRepeat } from './TimerRepeat';

const [once, , workingDays] = presets;
const done = (page: TimerRepeat) => page.confirm();
const tap = (preset: typeof once | 'customize') => (page: TimerRepeat) => page.choose(preset);
const turn = (day: number) => (page: TimerRepeat) => page.turn(day);

test.each<[string, Days | undefined, ((page: TimerRepeat) => void)[], Days[], string | undefined]>([
  ['a preset', undefined, [tap(once), done], [[]], undefined],
  ['unchanged', [1, 2, 3, 4, 5], [done], [[1, 2, 3, 4, 5]], undefined],
  ['an unticked preset is rejected', [1, 2, 3, 4, 5], [tap(workingDays), done], [], 'Please choose'],
  ['custom days start with the previous ones', [1, 2, 3, 4, 5], [tap('customize'), done, turn(3), turn(0), done], [[0, 1, 2, 4, 5]], undefined],
  ['custom days of a new timer are sorted', undefined, [done, turn(4), turn(2), done], [[2, 4]], undefined],
  ['custom days without any day are rejected', [2], [done, turn(2), done], [], 'Please choose'],
])('choosing the days of a timer: %s', (_, days, steps, answers, toast) => {
  hideToast();
  const callback = jest.fn();
  const navigator = recordingNavigator();
  const page = new TimerRepeat({ days, callback }, navigator);
  for (const step of steps) step(page);
  expect([callback.mock.calls.flat(), navigator.visited, feedback.get().toast?.text]).toEqual([answers, answers.map(() => 'back'), toast]);
});
