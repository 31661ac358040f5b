import { Keyboard, type View } from 'react-native';

/** Phones use the view's `aria-hidden` and `aria-modal`. Only the keyboard has to be closed, as it would cover what opens in front. */
export function setInert(_view: View | null, isInert: boolean): void {
  if (isInert) Keyboard.dismiss();
}

/** Returns a function that moves the focus back to where it is now. */
export const keepFocus = () => (): void => {};

export function focusInto(_view: View | null): void {}
