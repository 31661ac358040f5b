import { log } from '../core/log';
import { sendSetting } from '../mesh/control/sendSetting';
import { pinAssignment } from '../mesh/frames/lamps';

/** Which output channel of a driver drives which colour. The answer is the app event `light_pin_status`. */
export const PinUtil = {
  getPin(btAddr: string): void {
    sendSetting(btAddr, pinAssignment.get());
  },

  /** One channel code for each output. */
  setPin(btAddr: string, pins: number[]): void {
    log('PinUtilsetPin:', btAddr, pins);
    sendSetting(btAddr, pinAssignment.set({ pins }));
  },
};
