import { operatingStatus } from '../../../app/mesh/frames/lowPower';
import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import type { Behaviour } from '../commands';
import { tells } from './settings';

const AWAKE_S = 30;
const WORKING_S = 86_400;
const PRESSES = 12;

/** Battery devices go to sleep on command, and report usage statistics. */
export const sleep: Behaviour = {
  device: {
    lowPowerGoSleep(device) {
      device.isAsleep = device.state.lowPower;
    },
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [
      tells(operatingStatus, ({ state: { lowPower, buttonCount } }) => (
        lowPower ? { wakeDuration: AWAKE_S, totalWorkingHours: WORKING_S, presses: new Array<number>(buttonCount).fill(PRESSES) } : undefined
      )),
    ],
  },
};
