import type { View } from 'react-native';

const FRAMES = 10;

const returnTo = new WeakMap<HTMLElement, Element | null>();

/** Disables a part of the page for keyboard, pointer and screen readers. When it is enabled again, it gets the focus back. */
export function setInert(view: View | null, isInert: boolean): void {
  const element = view as unknown as HTMLElement | null;
  if (!element || element.inert === isInert) return;
  if (isInert) returnTo.set(element, element.contains(document.activeElement) ? document.activeElement : null);
  element.inert = isInert;
  if (isInert) return;
  const before = returnTo.get(element);
  if (before instanceof HTMLElement && before.isConnected && document.activeElement === document.body) before.focus({ preventScroll: true });
}

/** Returns a function that moves the focus back to where it is now. */
export function keepFocus(): () => void {
  const before = document.activeElement;
  // A text field would bring up the phone's keyboard.
  if (!(before instanceof HTMLElement) || before.matches('input, textarea')) return () => {};
  const giveBack = (frames: number) => {
    before.focus({ preventScroll: true });
    // The page that it is on shows some frames later.
    if (document.activeElement !== before && frames > 0) requestAnimationFrame(() => giveBack(frames - 1));
  };
  return () => giveBack(FRAMES);
}

/** Moves the focus of keyboard and screen readers into the view, unless it is already there. */
export function focusInto(view: View | null): void {
  const element = view as unknown as HTMLElement | null;
  if (!element || element.contains(document.activeElement)) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}
