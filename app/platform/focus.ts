import type { View } from 'react-native';

/** Phones keep to the view's own `aria-hidden` and `aria-modal`. */
export function setInert(_view: View | null, _isInert: boolean): void {}

export function focusInto(_view: View | null): void {}
