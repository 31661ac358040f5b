import { VENDOR_CURTAIN_CHANGE_DIR, VENDOR_CURTAIN_STOP } from '../../../app/mesh/frames/operations';
import { light, tell } from '../abilities/light';
import { stroke } from '../abilities/stroke';
import { type Behaviour, together } from '../commands';
import type { Unit } from '../Unit';

const OPEN = 65535;

/** A curtain has no middle position to return to. */
function move(unit: Unit, isOpen: boolean | number): void {
  unit.show({ level: isOpen ? OPEN : 0 });
  tell(unit, 'onOnoffStatus');
}

/** The motor, and for slats a second unit that turns them. */
export const curtain: Behaviour = together(light, stroke, {
  units: { onoffSet: move, onoffSetWithAuto: move, onoffSetWithGroups: move },
  vendor: {
    [VENDOR_CURTAIN_STOP]: [() => []],
    [VENDOR_CURTAIN_CHANGE_DIR]: [device => {
      device.state.settings.isReversed = !device.state.settings.isReversed;
      return [];
    }],
  },
});
