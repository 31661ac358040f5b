import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

const ROUNDS = 30;

setFlagsFromString('--expose-gc');
/** What one run leaves behind is not to be cleared up in another's time. */
const collectGarbage = runInNewContext('gc') as () => void;

/** The toolkit's own clock counts whole milliseconds. */
const timeOf = (run: () => unknown): number => {
  const start = process.hrtime.bigint();
  run();
  return Number(process.hrtime.bigint() - start) / 1e6;
};

/**
 * Milliseconds of each run: the best of many rounds, which other work on the machine disturbed least.
 * Each turn runs twice and counts the second time, as the app stays in one home.
 */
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
  return Object.fromEntries(names.map(name => [name, Math.min(...times[name])])) as Record<Name, number>;
}

/** Prints how many times as long one thing takes as another, and holds it to its limit. */
export function expectRatio(what: string, ms: number, againstMs: number, limit: number): void {
  const ratio = ms / againstMs;
  process.stdout.write(`${what}: ${ratio.toFixed(2)} times (${ms.toFixed(2)} ms against ${againstMs.toFixed(2)} ms, at most ${limit})\n`);
  expect(ratio).toBeLessThanOrEqual(limit);
}

/** Prints a figure and holds it to its limit. */
export function expectAtMost(what: string, value: number, limit: number, unit: string): void {
  process.stdout.write(`${what}: ${Number(value.toFixed(1))} ${unit} (at most ${limit})\n`);
  expect(value).toBeLessThanOrEqual(limit);
}
