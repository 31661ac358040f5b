import { lightFrequency, lightPower, pinAssignment } from '../../../app/mesh/frames/lamps';
import { OP_SETTING_GET, OP_SETTING_RET, OP_SETTING_SET, VENDOR_OP_LUMENO, vendorOperation } from '../../../app/mesh/frames/operations';
import type { Behaviour } from '../commands';
import type { Device } from '../Device';
import { HSL } from '../Unit';
import { keeps } from './settings';

const NO_POWER = [0];

/** Colour drivers have five channels, the others two. */
const factoryOrder = ({ units: [unit] }: Device): number[] => (unit.state.ability === HSL ? [1, 2, 3, 4, 5] : [1, 2]);

const wiring = (device: Device, present = factoryOrder(device)) => ({ wiring: { factory: factoryOrder(device), present } });

function tellPower(device: Device): number[] {
  device.answerVendor(OP_SETTING_RET, (device.state.settings.power as number[] | undefined) ?? NO_POWER);
  return [];
}

/** Settings of a lamp's driver: its PWM, its wiring and the power of its loads. */
export const driver: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('frequency', lightFrequency, { frequency: 1000 }),
      keeps('pins', pinAssignment, device => wiring(device), (device, { pins }) => wiring(device, pins)),
    ],
    [vendorOperation(OP_SETTING_GET)]: [tellPower],
    [vendorOperation(OP_SETTING_SET)]: [(device, data) => {
      if (lightPower.read(data)) device.state.settings.power = data;
      return tellPower(device);
    }],
  },
};
