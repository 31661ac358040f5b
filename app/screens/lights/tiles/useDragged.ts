import { useState } from 'react';
import { afterFrame } from '../../../core/afterFrame';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import type { Standing } from '../../../mesh/devices/unitStates';

/** A tile is as bright as its light under the finger, of which nobody tells before it lifts. */
export function useDragged({ onOff, level }: Standing, set: (level: number, type: Gesture) => void) {
  const [held, setHeld] = useState<number>();
  return {
    onOff: held === undefined ? onOff : held > 0,
    level: held ?? level,
    isAnsweredAtOnce: true,
    onChange(to: number) {
      setHeld(to);
      set(to, 0);
    },
    onRelease(to: number) {
      set(to, 1);
      // A whole room knows its new level then.
      afterFrame(() => setHeld(undefined));
    },
  };
}
