import { colourLoop, outputCurrent, ROMANTIC_OPERATION } from '../../../app/mesh/frames/lamps';
import { lightModeMix } from '../../../app/mesh/frames/lightModes';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { convertible } from '../abilities/convertible';
import { driver } from '../abilities/driver';
import { light, turn } from '../abilities/light';
import { partnerLamp } from '../abilities/partnerDevices';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Unit } from '../Unit';
import { builtInSensor } from './sensor';

/** The cloud's default for a lamp whose fade time was never set. */
const USUAL_FADE_MS = 3000;

const START = 1;
const TOGGLE = 2;

/** Starts a light mode or a loop. If a key toggles it, a lit lamp goes off instead. Returns whether it runs. */
function startMode(unit: Unit, type: number): boolean {
  const runs = type !== TOGGLE || !unit.isOn;
  turn(unit, runs);
  return runs;
}

/** Every lamp and driver, from a relay to a colour lamp. */
export const lamp: Behaviour = together(light, driver, partnerLamp, builtInSensor, {
  units: {
    lightLevelRangeSet: (unit, min, max) => unit.keep('range', { min, max }),
    lightLevelRangeGet: unit => unit.answer('onLightnessRangeChanged', unit.kept('range', { min: 0, max: 65535 })),
    lightDefaultTransitionTimeSet: (unit, time) => unit.keep('transitionMs', time),
    lightDefaultTransitionTimeGet: unit => unit.answer('onLightDefaultTransitionTimeChanged', { status: 254, time: unit.kept('transitionMs', USUAL_FADE_MS) }),
  },
  device: {
    lightModeConfigSet(device, index, _start, steps) {
      device.state.settings[`lightMode${index}`] = [...steps];
    },
    lightModeConfigMixSet(device, _start, _count, mix) {
      device.state.settings.lightModeMix = lightModeMix.read(mix)?.configurations;
    },
    lightModeControl(device, type, modeId) {
      if (startMode(device.units[0], type)) device.state.settings.lightMode = { running: START, index: modeId };
    },
    lightModeStatusGet: device => device.report('onLightModeRunningStatus', device.state.settings.lightMode ?? { running: 0, index: 0 }),
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [
      convertible,
      keeps('current', outputCurrent, { current: 350 }),
      (_device, data, unit) => {
        const loop = colourLoop.read(data);
        if (!loop) return undefined;
        startMode(unit, loop.start);
        return [];
      },
    ],
    [ROMANTIC_OPERATION]: [(_device, _data, unit) => {
      unit.turn(true);
      return [];
    }],
  },
});
