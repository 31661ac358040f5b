import { log } from '../core/log';
import { pinAssignment } from '../mesh/frames/lamps';
import { MeshUtil } from '../mesh/MeshUtil';

/** Which output channel of a driver drives which colour. The answer is the app event `light_pin_status`. */
export const PinUtil = {
  getPin(btAddr: string): void {
    MeshUtil.sendSetting(MeshUtil.controlAddress(btAddr), pinAssignment.get());
  },

  /** One channel code for each output. */
  setPin(btAddr: string, pins: number[]): void {
    log('PinUtilsetPin:', btAddr, pins);
    MeshUtil.sendSetting(MeshUtil.controlAddress(btAddr), pinAssignment.set({ pins }));
  },
};
