import type { Screen } from '../core/Screen';

/** Calls `ask` now, and again whenever the phone has received the list of the home's devices, as pages may open before any device can be reached. */
export function askWhenReached(page: Pick<Screen<object>, 'on'>, ask: () => void): void {
  page.on('devices_change', change => change === 1 && ask());
  ask();
}
