import { AppGlobals } from '../../core/AppGlobals';

/** Does a step for each, one after another. It goes on when the page has closed, and ends when the user leaves the home. */
export async function inTurn<Item>(items: readonly Item[], step: (item: Item) => Promise<unknown>): Promise<void> {
  const home = AppGlobals.UUID;
  for (const item of items) {
    if (AppGlobals.UUID !== home) return;
    await step(item);
  }
}
