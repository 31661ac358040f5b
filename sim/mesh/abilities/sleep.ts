import { operatingStatus } from '../../../app/mesh/frames/lowPower';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import type { Behaviour } from '../commands';

const AWAKE_S = 30;
const WORKING_S = 86_400;
const PRESSES = 12;

/** Battery devices sleep when they are told to, and tell how they have been running. */
export const sleep: Behaviour = {
  device: {
    lowPowerGoSleep(device) {
      device.isAsleep = device.state.lowPower;
    },
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [({ state }, data) => {
      if (data[0] !== operatingStatus.get()[0] || !state.lowPower) return undefined;
      const presses = Array.from({ length: state.buttonCount }, () => PRESSES);
      return operatingStatus.answer.make({ wakeDuration: AWAKE_S, totalWorkingHours: WORKING_S, presses });
    }],
  },
};
