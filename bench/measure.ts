import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

const ROUNDS = 30;

setFlagsFromString('--expose-gc');
/** Called before each timed run, so that garbage of the run before isn't collected during it. */
const collectGarbage = runInNewContext('gc') as () => void;

/** Uses Node's clock, as React Native's test setup replaces `performance.now` by a clock of whole milliseconds. */
const timeOf = (run: () => unknown): number => {
  const start = process.hrtime.bigint();
  run();
  return Number(process.hrtime.bigint() - start) / 1e6;
};

export const medianOf = (values: readonly number[]): number => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];

/** Returns the median time of each run in ms. Each round executes a run twice and times the second, as the app stays in one home. */
export function measure<Name extends string>(runs: Record<Name, () => unknown>): Record<Name, number> {
  const names = Object.keys(runs) as Name[];
  const times = Object.fromEntries(names.map(name => [name, [] as number[]])) as Record<Name, number[]>;
  for (let round = 0; round < ROUNDS; round++) {
    for (const name of names) {
      runs[name]();
      collectGarbage();
      times[name].push(timeOf(runs[name]));
    }
  }
  return Object.fromEntries(names.map(name => [name, medianOf(times[name])])) as Record<Name, number>;
}

/** Prints the ratio of `ms` to `againstMs`, and expects it to be within the limit. */
export function expectRatio(what: string, ms: number, againstMs: number, limit: number): void {
  const ratio = ms / againstMs;
  process.stdout.write(`${what}: ${ratio.toFixed(2)} times (${ms.toFixed(2)} ms against ${againstMs.toFixed(2)} ms, at most ${limit})\n`);
  expect(ratio).toBeLessThanOrEqual(limit);
}

/** Prints a value, and expects it to be within the limit. */
export function expectAtMost(what: string, value: number, limit: number, unit: string): void {
  process.stdout.write(`${what}: ${Number(value.toFixed(1))} ${unit} (at most ${limit})\n`);
  expect(value).toBeLessThanOrEqual(limit);
}

/** Prints the median and the range of several values, and expects the median to be within the limit. */
export function expectMedian(what: string, values: number[], limit: number, unit: string): void {
  const median = medianOf(values);
  const [least, middle, most] = [Math.min(...values), median, Math.max(...values)].map(Math.round);
  process.stdout.write(`${what}: ${middle} ${unit} (median of ${values.length}, ${least} to ${most}; at most ${limit})\n`);
  expect(median).toBeLessThanOrEqual(limit);
}
