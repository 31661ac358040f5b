import type { Screen } from '../../core/Screen';

const SECONDS = 60;

/** Counts down until another code may be requested. `last` is the last number shown. */
export function startCountdown(page: Screen<{ secondsLeft?: number }>, last = 0, secondsLeft = SECONDS): void {
  page.setState({ secondsLeft });
  page.after('countdown', 1000, () => (secondsLeft > last ? startCountdown(page, last, secondsLeft - 1) : page.setState({ secondsLeft: undefined })));
}
