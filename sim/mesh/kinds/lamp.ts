import { colourLoop, outputCurrent, ROMANTIC_OPERATION } from '../../../app/mesh/frames/lamps';
import { lightModeMix } from '../../../app/mesh/frames/lightModes';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { convertible } from '../abilities/convertible';
import { driver } from '../abilities/driver';
import { light } from '../abilities/light';
import { partnerLamp } from '../abilities/partnerDevices';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import { builtInSensor } from './sensor';

/** The cloud's default for a lamp whose fade time was never set. */
const USUAL_FADE_MS = 3000;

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
      device.state.settings.lightMode = { running: type, index: modeId };
      device.units[0].turn(true);
    },
    lightModeStatusGet: device => device.report('onLightModeRunningStatus', device.state.settings.lightMode ?? { running: 0, index: 0 }),
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [
      convertible,
      keeps('current', outputCurrent, { current: 350 }),
      (_device, data, unit) => {
        if (!colourLoop.read(data)) return undefined;
        unit.turn(true);
        return [];
      },
    ],
    [ROMANTIC_OPERATION]: [(_device, _data, unit) => {
      unit.turn(true);
      return [];
    }],
  },
});
