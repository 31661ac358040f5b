import type { Screen } from '../../core/Screen';

/** The screen that lies below all others, as long as the app runs. What listens and waits here ends with it. */
export interface RoadsPage extends Pick<Screen<object>, 'on' | 'endWith' | 'after' | 'cancel' | 'isPending'> {
  readonly state: { readonly isSplash: boolean };
}
