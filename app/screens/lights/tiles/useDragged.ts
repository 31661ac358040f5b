import { useState } from 'react';
import { afterFrame } from '../../../core/afterFrame';
import type { Standing } from '../../../mesh/devices/unitStates';

/** A tile is as bright as its light under the finger, of which nobody tells before it lifts. */
export function useDragged({ onOff, level }: Standing, drag: (level: number) => void, release: (level: number) => void) {
  const [held, setHeld] = useState<number>();
  return {
    onOff: held === undefined ? onOff : held > 0,
    level: held ?? level,
    onChange(to: number) {
      setHeld(to);
      drag(to);
    },
    onRelease(to: number) {
      release(to);
      // A whole room knows its new level then.
      afterFrame(() => setHeld(undefined));
    },
  };
}
