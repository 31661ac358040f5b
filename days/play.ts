import fc from 'fast-check';
import { pause, startClock } from './clock';
import { Day, type Drawn, type Kind } from './Day';
import { SeededRandom } from './SeededRandom';

interface Move {
  who: number;
  what: string;
  afterMs: number;
  luck: number;
}

const MORNING = new Date(2026, 5, 1, 8);
const EVENING_MS = 90_000;
const QUICK_MS = 2000;
const LONGEST_SHORTENING_MS = 240_000;

/** Plays one day. Returns the violated conditions and the log. */
async function play(kind: Kind, drawn: Drawn, moves: readonly Move[]): Promise<{ faults: string[]; story: string[] }> {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'], now: MORNING });
  const { fetch } = globalThis;
  // The app logs each failed request, and on such days there are many.
  const log = jest.spyOn(console, 'error').mockImplementation(() => {});
  const { random } = Math;
  Math.random = new SeededRandom(moves.length).next;
  const day = new Day();
  const endClock = startClock();
  const faults: string[] = [];
  try {
    await day.begin(drawn, kind);
    const live = async (steps: readonly Move[]) => {
      for (const { who, what, afterMs, luck } of steps) {
        await pause(afterMs);
        const person = day.people[who % day.people.length];
        day.tell(`${person.name} ${what}`);
        const answer = await kind.steps[what](person, day, new SeededRandom(luck));
        if (answer) day.tell(`   ${String(answer)}`);
      }
    };
    const lives = kind.areAtOnce ? day.people.map((_, index) => moves.filter(({ who }) => who % day.people.length === index)) : [moves];
    await Promise.all(lives.map(live));
    await kind.beforeChecks?.(day);
    await pause(EVENING_MS);
    day.tell('The evening has come');
    for (const [condition, contradicts] of Object.entries(kind.conditions)) {
      const found = await contradicts(day, new SeededRandom(1));
      if (found.length) faults.push(`It does not hold that ${condition}:\n${found.map(text => `     - ${text}`).join('\n')}`);
    }
  } catch (error) {
    faults.push(`The day broke off: ${(error as Error).stack}`);
  } finally {
    await day.end();
    await endClock();
    log.mockRestore();
    jest.useRealTimers();
    Object.assign(globalThis, { fetch });
    Math.random = random;
  }
  return { faults, story: day.story };
}

/**
 * A test that plays random days, always the same ones. `npm run days` plays others, and shortens one that fails to
 * the steps that matter.
 */
export function testDays(name: string, kind: Kind, count: number): void {
  const { DAYS_SEED: seed, DAYS_PATH: path = '', DAYS_COUNT } = process.env;
  const isShort = path.includes(':');
  const move = fc.record<Move>({
    who: fc.nat(1), what: fc.constantFrom(...Object.keys(kind.steps)), afterMs: fc.oneof(fc.nat(QUICK_MS), fc.nat(kind.pauseMs)), luck: fc.nat(),
  });
  const drawn = fc.record<Drawn>({ home: fc.constantFrom(...kind.homes), isWithMember: fc.boolean(), tripMs: fc.constantFrom(30, 30, 1000, 2000) });
  const moves = fc.array(move, { minLength: 1, maxLength: 14, size: 'max' });
  let worst: string[] | undefined;
  let latest = Infinity;
  const property = fc.asyncProperty(drawn, moves, async (...day) => {
    if (Date.now() > latest) return true;
    // Ends the test after the day that is repeated. If it passes, its other variants would follow.
    if (isShort) latest = 0;
    const { faults, story } = await play(kind, ...day);
    if (!faults.length) return true;
    if (!worst) latest = Date.now() + LONGEST_SHORTENING_MS;
    worst = [...story, ...faults];
    return false;
  });

  test(`${name}: all conditions hold after random days`, async () => {
    const { failed, counterexamplePath, seed: played } = await fc.check(property, {
      seed: Number(seed ?? 1), numRuns: isShort ? 1 : Number(DAYS_COUNT ?? count), path, endOnFailure: !seed || isShort,
    });
    if (failed) throw new Error([...worst!, `Again: npm run days ${name} ${played} ${counterexamplePath}`].join('\n'));
  }, 3_600_000);
}
