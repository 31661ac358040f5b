import { AppGlobals } from '../core/AppGlobals';
import { DeviceFunctionByPidCidUtil } from '../mesh/DeviceFunctionByPidCidUtil';
import { MeshUtil } from '../mesh/MeshUtil';

/** The newer controller plays from its own store and wants to be told which. */
function isMusicControllerNew(btAddr: string): boolean {
  const unit = AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === btAddr);
  return !!unit && DeviceFunctionByPidCidUtil.isLumenoMusicControlerNew(unit.pid, unit.cid);
}

export const MusicControlerUtil = {
  isMusicControllerNew,

  setMusicPlayStatus(btAddr: string, onOff: boolean): void {
    const frame = [103, onOff ? 1 : 0];
    MeshUtil.sendSetting(MeshUtil.controlAddress(btAddr), isMusicControllerNew(btAddr) ? [...frame, 0] : frame);
  },
};
