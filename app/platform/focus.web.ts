import type { View } from 'react-native';

const FRAMES = 10;

const returnTo = new WeakMap<HTMLElement, Element | null>();

/** Takes a part of the page out of reach of keys, pointer and screen readers, and gives the focus back to it afterwards. */
export function setInert(view: View | null, isInert: boolean): void {
  const element = view as unknown as HTMLElement | null;
  if (!element || element.inert === isInert) return;
  if (isInert) returnTo.set(element, element.contains(document.activeElement) ? document.activeElement : null);
  element.inert = isInert;
  if (isInert) return;
  const before = returnTo.get(element);
  if (before instanceof HTMLElement && before.isConnected && document.activeElement === document.body) before.focus({ preventScroll: true });
}

/** Answers what gives the focus back to where it is now. */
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

/** Keys and screen readers go on inside the view, unless they already are there. */
export function focusInto(view: View | null): void {
  const element = view as unknown as HTMLElement | null;
  if (!element || element.contains(document.activeElement)) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}
