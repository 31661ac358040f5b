import type { Screen } from '../../core/Screen';

const SECONDS = 60;

/** Counts down until another code may be asked for. */
export function startCountdown(page: Screen<{ secondsLeft?: number }>, secondsLeft: number | undefined = SECONDS): void {
  page.setState({ secondsLeft });
  page.after('countdown', 1000, () => (secondsLeft > 0 ? startCountdown(page, secondsLeft - 1) : page.setState({ secondsLeft: undefined })));
}
