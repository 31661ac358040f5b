import type { Behaviour } from '../commands';
import type { Shown, Unit } from '../Unit';

type StatusEvent = 'onOnoffStatus' | 'onLevelStatus' | 'onCTLStatus' | 'onHSLStatus';

export function tell(unit: Unit, event: StatusEvent): void {
  const { level, temperature, hue, saturation } = unit.state;
  unit.answer(event, { onoff: unit.isOn ? 1 : 0, level, temperature, hue, saturation });
}

/** The lamp's own light mode runs until the next command. */
const endMode = ({ device }: Unit) => delete device.state.settings.lightMode;

function show(unit: Unit, event: StatusEvent, shown: Shown): void {
  endMode(unit);
  unit.show(shown);
  tell(unit, event);
}

export function turn(unit: Unit, isOn: boolean | number): void {
  endMode(unit);
  unit.turn(!!isOn);
  tell(unit, 'onOnoffStatus');
}

const setLevel = (unit: Unit, level: number) => show(unit, 'onLevelStatus', { level });

/** Switching, dimming and colour. Each unit applies what it supports. */
export const light: Behaviour = {
  units: {
    onoffSet: turn,
    onoffSetWithAuto: turn,
    onoffSetWithGroups: turn,
    levelSet: setLevel,
    levelSetWithGroups: setLevel,
    ctlSet: (unit, level, temperature, deltaUv) => show(unit, 'onCTLStatus', { level, temperature, deltaUv }),
    ctlTemperatureSetGroup: (unit, temperature) => show(unit, 'onCTLStatus', { temperature }),
    hslSet: (unit, level, hue, saturation) => show(unit, 'onHSLStatus', { level, hue, saturation }),
  },
};
