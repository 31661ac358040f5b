import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { setInert } from '../platform/focus';

interface InertProps {
  when: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Keeps its children visible, but out of reach of touches and screen readers while something else is in front. */
export function Inert({ when, style, children }: InertProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => setInert(view.current, when), [when]);
  return <View ref={view} style={style} pointerEvents={when ? 'none' : 'box-none'} aria-hidden={when}>{children}</View>;
}
