import { AppGlobals } from './AppGlobals';
import { observable, type Observable } from './observable';

/** How long a message stays, as on Android. */
const SHORT_MS = 2000;
const LONG_MS = 3500;

interface Feedback {
  /** Text of the busy overlay; undefined while there is none. */
  busy?: string;
  toast?: { text: string; id: number };
  /** Somebody waits for answers, and may go on meanwhile. */
  isWaiting?: boolean;
}

const current = observable<Feedback>({});
let lastToast = 0;
let toastEnd: ReturnType<typeof setTimeout>;

const change = (part: Feedback): void => current.set({ ...current.get(), ...part });

/** What is on screen now. */
export const feedback: Observable<Feedback> = current;

/** Covers the whole app and every touch until it is hidden. Whoever shows it also sees to its end. */
export const Loading = {
  /** Index into `LOADING_TIPS`; any other index shows no text. */
  show(tip: number): void {
    change({ busy: AppGlobals.LOADING_TIPS[tip] ?? '' });
  },

  hidden(): void {
    if (current.get().busy !== undefined) change({ busy: undefined });
  },
};

/** An answer that comes sooner needs no sign of work. */
const SIGN_MS = 400;
let waiting = 0;

const count = (more: 1 | -1): void => {
  waiting += more;
  change({ isWaiting: waiting > 0 });
};

/** For an answer that a person waits for. Shows that it is still under way, and covers nothing. */
export async function awaited<Answer>(answer: Promise<Answer>): Promise<Answer> {
  let isShown = false;
  const sign = setTimeout(() => {
    isShown = true;
    count(1);
  }, SIGN_MS);
  try {
    return await answer;
  } finally {
    clearTimeout(sign);
    if (isShown) count(-1);
  }
}

export function hideToast(): void {
  clearTimeout(toastEnd);
  change({ toast: undefined });
}

function toast(message: unknown, durationMs: number): void {
  clearTimeout(toastEnd);
  change({ toast: { text: String(message), id: ++lastToast } });
  toastEnd = setTimeout(hideToast, durationMs);
}

/** One message at the bottom of the screen. It replaces the one before. */
export function toastShort(message: unknown): void {
  toast(message, SHORT_MS);
}

export function toastLong(message: unknown): void {
  toast(message, LONG_MS);
}
