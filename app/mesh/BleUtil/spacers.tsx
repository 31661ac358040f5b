import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppGlobals } from '../../core/AppGlobals';
import { AppSizes } from '../../core/size';
import { isIos } from '../../platform/os';

/** Spacers for the screen edges of notched iPhones, which are recognised by their screen height. */

const isNotched = (): boolean => isIos && AppGlobals.IOS_PLUS.includes(AppSizes.screen.height);

const top = (notched: number, plain: number): ReactNode => (isIos ? <View style={{ height: isNotched() ? notched : plain }} /> : null);

export function iosBottom(): ReactNode {
  return isNotched() ? <View style={{ height: 30, backgroundColor: '#1A1A1A' }} /> : null;
}

export function iosTop(): ReactNode {
  return top(45, 15);
}

export function iosTop1(): ReactNode {
  return top(50, 20);
}

export function iconHelpBottom(): number {
  return isNotched() ? 80 : 50;
}

export function iconHelpBottom1(): number {
  return isIos ? (isNotched() ? 30 : 0) : 10;
}
