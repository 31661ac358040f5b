import { VENDOR_CURTAIN_CHANGE_DIR, VENDOR_CURTAIN_STOP } from '../../../app/mesh/frames/operations';
import { light, tell } from '../abilities/light';
import { stroke } from '../abilities/stroke';
import { type Behaviour, together } from '../commands';
import { raw, type Unit } from '../Unit';

const OPEN = 65535;
const FULL_WAY_S = 3;
const STEP_S = 0.1;
const STEP = (OPEN * STEP_S) / FULL_WAY_S;

/** For units that are moving: cancels the rest of the movement. */
const ways = new WeakMap<Unit, () => void>();

/** A motor needs time to move, and reports its position once it has stopped. */
function travel(unit: Unit, wanted: number): void {
  ways.get(unit)?.();
  ways.delete(unit);
  const { device: { mesh }, state: { level } } = unit;
  const left = raw(wanted) - level;
  if (!mesh || Math.abs(left) <= STEP) {
    unit.show({ level: wanted });
    return tell(unit, 'onLevelStatus');
  }
  const next = Math.round(level + Math.sign(left) * STEP);
  unit.show({ level: next });
  ways.set(unit, mesh.clock.after(STEP_S, () => {
    // A scene or a manual change may have moved it meanwhile.
    if (unit.state.level === next) travel(unit, wanted);
  }));
}

function stop(unit: Unit): void {
  if (ways.has(unit)) travel(unit, unit.state.level);
}

/** A curtain has no previous level to return to: it opens fully. */
const move = (unit: Unit, isOpen: boolean | number): void => travel(unit, isOpen ? OPEN : 0);

/** The motor, and a second unit that turns the slats. */
export const curtain: Behaviour = together(light, stroke, {
  units: { onoffSet: move, onoffSetWithAuto: move, onoffSetWithGroups: move, levelSet: travel, levelSetWithGroups: travel },
  vendor: {
    [VENDOR_CURTAIN_STOP]: [({ units }) => {
      units.forEach(stop);
      return [];
    }],
    [VENDOR_CURTAIN_CHANGE_DIR]: [device => {
      device.state.settings.isReversed = !device.state.settings.isReversed;
      return [];
    }],
  },
});
