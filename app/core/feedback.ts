import { AppGlobals } from './AppGlobals';
import { observable, type Observable } from './observable';

/** Durations of toasts, as on Android. */
const SHORT_MS = 2000;
const LONG_MS = 3500;

interface Feedback {
  /** Text of the busy overlay; undefined while there is none. */
  busy?: string;
  toast?: { text: string; id: number };
  /** A request is pending, but the app can be used meanwhile. */
  isWaiting?: boolean;
}

const current = observable<Feedback>({});
let lastToast = 0;
let toastEnd: ReturnType<typeof setTimeout>;

const change = (part: Feedback): void => current.set({ ...current.get(), ...part });

/** What is on screen now. */
export const feedback: Observable<Feedback> = current;

/** The busy overlay. It blocks the whole app until `hidden` is called, which whoever calls `show` must ensure. */
export const Loading = {
  /** Index into `LOADING_TIPS`; any other index shows no text. */
  show(tip: number): void {
    change({ busy: AppGlobals.LOADING_TIPS[tip] ?? '' });
  },

  hidden(): void {
    if (current.get().busy !== undefined) change({ busy: undefined });
  },
};

/** A response that arrives sooner needs no progress sign. */
const SIGN_MS = 400;
let waiting = 0;

const count = (more: 1 | -1): void => {
  waiting += more;
  change({ isWaiting: waiting > 0 });
};

/** Shows a small progress sign while the user waits for a response, without blocking the app. */
export async function withProgress<Answer>(answer: Promise<Answer>): Promise<Answer> {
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
