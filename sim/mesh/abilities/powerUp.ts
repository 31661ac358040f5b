import { powerUpFrames } from '../../../app/mesh/frames/powerUp';
import type { Behaviour } from '../commands';

/** What a unit does when its power returns. */
export const powerUp: Behaviour = {
  units: {
    powerupStateSet: (unit, state) => unit.keep('powerUp', [...state]),
    powerupStateGet: unit => unit.answer('onPowerupStateChanged', { data: unit.kept('powerUp', powerUpFrames.previous.make({ unused: 0 })) }),
  },
};
