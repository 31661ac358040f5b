const handlers: (() => boolean)[] = [];

/** The app keeps an entry on top of the browser's history, so that Back removes that entry instead of leaving the page. */
const GUARD = 'lumeno-back';
/** False while the browser's Back is dealt with. */
export const isBackEntryOnTop = () => (history.state as { guard?: string } | null)?.guard === GUARD;
const pushBackEntry = () => history.pushState({ guard: GUARD }, '');

let isLeaving = false;

const press = () => [...handlers].reverse().some(handler => handler());

function onPopState(): void {
  if (isBackEntryOnTop()) return;
  isLeaving = false;
  const isDone = press();
  if (isLeaving || !isDone) history.back();
  else pushBackEntry();
}

function onKeyDown(event: KeyboardEvent): void {
  // Escape also ends the choosing of Chinese characters in a text field.
  if (event.key === 'Escape' && !event.isComposing) press();
}

/** Escape and the browser's Back stand for the phone's back key; otherwise as on phones. */
export function onBackKey(handler: () => boolean): () => void {
  if (!handlers.length) {
    if (!isBackEntryOnTop()) pushBackEntry();
    window.addEventListener('popstate', onPopState);
    // `true` for the capture phase, as text fields don't pass on their key events.
    window.addEventListener('keydown', onKeyDown, true);
  }
  handlers.push(handler);
  return () => {
    handlers.splice(handlers.indexOf(handler), 1);
    if (handlers.length) return;
    window.removeEventListener('popstate', onPopState);
    window.removeEventListener('keydown', onKeyDown, true);
  };
}

/** Lets the browser's Back leave the page; at any other time nothing happens. */
export function leaveApp(): void {
  isLeaving = true;
}

/** A page cannot close its own tab, so it empties it. */
export function exitApp(): void {
  window.location.replace('about:blank');
}
