import type { View } from 'react-native';

/** Phones keep to the view's own `aria-hidden` and `aria-modal`. */
export function setInert(_view: View | null, _isInert: boolean): void {}

/** Answers what gives the focus back to where it is now. */
export const keepFocus = () => (): void => {};

export function focusInto(_view: View | null): void {}
