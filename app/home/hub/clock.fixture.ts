import { setTimeout as sleep } from 'node:timers/promises';

/** Speed of this clock. The system's network runs in real time, and may delay small packets by up to 40 ms. */
const TIMES = 5;

/**
 * For tests that wait a lot: the clock of app and installation, which runs fast, and stands still while a busy
 * machine has something else to do.
 */
export function withOwnClock(): void {
  let isRunning = true;
  let ended: Promise<void>;

  async function run(): Promise<void> {
    while (isRunning) {
      await sleep(1);
      await jest.advanceTimersByTimeAsync(TIMES);
    }
  }

  beforeAll(() => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
    ended = run();
  });
  afterAll(async () => {
    isRunning = false;
    await ended;
    jest.useRealTimers();
  });
}
