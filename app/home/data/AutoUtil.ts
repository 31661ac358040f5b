import { AppGlobals } from '../../core/AppGlobals';

export const AutoUtil = {
  /** Whether the unit, or some unit of the group, is on. */
  isOnWithAuto(isGroup: boolean, controlId: number | string, index: number): boolean {
    return AppGlobals.ALL_DEVICES_UNITS.some(unit =>
      unit.onOff && (isGroup ? (unit.group as unknown[]).includes(controlId) : unit.controlId === controlId && unit.index === index));
  },
};
