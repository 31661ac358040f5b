import { feedback, hideToast } from '../../core/feedback';
import { Run } from './Run';

const lamp = (controlId: string) => ({ controlId, index: 0, name: controlId, apperanceType: 'light' });
const units = [lamp('A'), lamp('B'), lamp('C')];

beforeEach(() => {
  jest.useFakeTimers();
  hideToast();
});
afterEach(() => void jest.useRealTimers());

function begin(answering: Set<string>, isOneByOne = false) {
  const sent: string[] = [];
  const page = { isMounted: true };
  const accepted = jest.fn();
  const done = jest.fn();
  let take: (btAddr: string, isAccepted: boolean) => void = () => {};
  const run = new Run(page, units, {
    send({ controlId }) {
      sent.push(controlId);
      if (answering.has(controlId)) setTimeout(() => take(controlId, true), 10);
    },
    listen(heard) {
      take = heard;
      return () => {};
    },
    isOneByOne, times: 1, accepted: some => accepted(some.map(({ controlId }) => controlId).join('')), done,
  });
  void run.start();
  const results = () => units.map(unit => run.progress.get().results.get(unit) ?? 'waiting').join(' ');
  return { run, page, sent, accepted, done, results, pass: (ms: number) => jest.advanceTimersByTimeAsync(ms) };
}

test('only those that failed are tried again, and the page closes once all have accepted', async () => {
  const answering = new Set(['A', 'C']);
  const { run, sent, accepted, done, results, pass } = begin(answering);
  await pass(100);
  expect(results()).toBe('done running done');
  await pass(5000);
  expect([results(), run.progress.get().isOver, accepted.mock.calls, done.mock.calls.length]).toEqual(['done failed done', true, [['AC']], 0]);
  answering.add('B');
  void run.start();
  await pass(100);
  expect([sent, accepted.mock.calls, done.mock.calls.length, feedback.get().toast?.text]).toEqual([['A', 'B', 'C', 'B'], [['AC'], ['B']], 1, 'Successful operation']);
});

test.each<[string, (at: ReturnType<typeof begin>) => void]>([
  ['the user stops the run', ({ run }) => run.stop()],
  ['the page closes', ({ page }) => void (page.isMounted = false)],
])('no further device is sent to once %s, and devices that have accepted are recorded', async (_, end) => {
  const at = begin(new Set(['A']), true);
  await at.pass(100);
  end(at);
  await at.pass(10_000);
  expect([at.sent, at.results(), at.accepted.mock.calls, at.done.mock.calls]).toEqual([['A', 'B'], 'done failed waiting', [['A']], []]);
});
