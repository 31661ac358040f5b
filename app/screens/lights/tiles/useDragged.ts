import { useState } from 'react';
import { afterFrame } from '../../../core/afterFrame';
import type { Gesture } from '../../../mesh/BleUtil/gestures';
import type { OnOffLevel } from '../../../mesh/devices/unitStates';

/** While dragged, a tile is as bright as the light under the finger, as lamps report nothing before the release. */
export function useDragged({ onOff, level }: OnOffLevel, set: (level: number, type: Gesture) => void) {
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
      // By then, a whole room has its new level.
      afterFrame(() => setHeld(undefined));
    },
  };
}
