/** A phone sends five or six requests at a time to one server. */
export const AT_ONCE = 3;

/** Does a step for each of many, a few at a time: what the person asks the server for meanwhile does not wait behind all of them. */
export async function fewAtOnce<Item>(items: readonly Item[], step: (item: Item) => Promise<unknown>): Promise<void> {
  const waiting = [...items];
  const go = async () => {
    while (waiting.length) await step(waiting.shift()!);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, go));
}
