import { Keyboard, type View } from 'react-native';

/** Phones keep to the view's own `aria-hidden` and `aria-modal`. Only the keyboard of a field in it would lie over what has come in front. */
export function setInert(_view: View | null, isInert: boolean): void {
  if (isInert) Keyboard.dismiss();
}

/** Returns a function that moves the focus back to where it is now. */
export const keepFocus = () => (): void => {};

export function focusInto(_view: View | null): void {}
