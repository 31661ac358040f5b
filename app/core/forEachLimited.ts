/** A phone sends five or six requests at a time to one server. */
export const MAX_PARALLEL = 3;

/** Runs a step for each item, a few at a time, so that the user's own requests don't have to wait for all of them. */
export async function forEachLimited<Item>(items: readonly Item[], step: (item: Item) => Promise<unknown>): Promise<void> {
  const waiting = [...items];
  const go = async () => {
    while (waiting.length) await step(waiting.shift()!);
  };
  await Promise.all(Array.from({ length: MAX_PARALLEL }, go));
}
