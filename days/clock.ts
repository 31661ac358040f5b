/** For what is on its way while no timer runs out. */
const MOMENT_MS = 20;

const turn = () => new Promise(resolve => setImmediate(resolve));

/** From one timer to the next, as fast as the machine can: a day takes a second or two. Answers a function that ends it. */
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

/** Answers whether it has come to be so. */
export async function until(isSo: () => boolean, mostMs = 30_000): Promise<boolean> {
  for (const end = Date.now() + mostMs; !isSo(); await pause(50)) if (Date.now() > end) return false;
  return true;
}
