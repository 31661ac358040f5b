import type { Screen } from '../../core/Screen';

/** The screen below all others, which stays open as long as the app runs. Its listeners and timers end with it. */
export interface TransportsPage extends Pick<Screen<object>, 'on' | 'addCleanup' | 'after' | 'cancel' | 'isPending'> {
  readonly state: { readonly isSplash: boolean };
}
