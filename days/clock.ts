/** Longest step of the clock, for work that doesn't wait for a timer. */
const MOMENT_MS = 20;

const turn = () => new Promise(resolve => setImmediate(resolve));

/** Moves the clock from timer to timer, as fast as the machine can: a day takes a second or two. Returns a function that stops it. */
export function startClock(): () => Promise<void> {
  let isRunning = true;
  const moments = setInterval(() => {}, MOMENT_MS);
  const run = async () => {
    while (isRunning) {
      await turn();
      jest.advanceTimersToNextTimer();
    }
  };
  const ended = run();
  return async () => {
    isRunning = false;
    clearInterval(moments);
    await ended;
  };
}

export const pause = (ms: number) => new Promise<void>(resolve => void setTimeout(resolve, ms));

/** Resolves with true as soon as `isSo` holds, or with false after `mostMs`. */
export async function until(isSo: () => boolean, mostMs = 30_000): Promise<boolean> {
  for (const end = Date.now() + mostMs; !isSo(); await pause(50)) if (Date.now() > end) return false;
  return true;
}
