import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { controlAddress, whole } from '../mesh/control/addressing';
import { powerUpFrames, PowerUpType } from '../mesh/frames/powerUp';
import { QxBleApi } from '../mesh/QxBleApi';

/** What a lamp does when its power returns. The bridge reports it with `onPowerupStateChanged`: see `readPowerUpState`. */

/** Mesh values. */
type Custom = [
  isHsl: boolean, isCtl: boolean, isLevel: boolean,
  hue: number, saturation: number, temperature: number, deltaUv: number, level: number, onOff: boolean,
];

const switched = (onOff: boolean): number[] => powerUpFrames.onOff.make({ onOff: onOff ? 1 : 0 });

/** The command depends on the best feature of the lamps. Dimmable groups are switched on and off by a level, too. */
function groupState(type: number, [isHsl, isCtl, isLevel, hue, saturation, temperature, deltaUv, level, onOff]: Custom): number[] {
  if (type === PowerUpType.PREVIOUS) return powerUpFrames.previous.make({ unused: 0 });
  if (isHsl) return powerUpFrames.hsl.make({ level, hue, saturation });
  if (isCtl) return powerUpFrames.ctl.make({ level, temperature, deltaUv });
  return isLevel ? powerUpFrames.level.make({ level }) : switched(onOff);
}

function unitState(type: number, custom: Custom): number[] {
  const isSwitched = type === PowerUpType.OFF || type === PowerUpType.ON;
  return isSwitched ? switched(type === PowerUpType.ON) : groupState(type, custom);
}

export const PowerActionUtil = {
  /** `type` is a `PowerUpType`. */
  powerSet(btAddr: string, unitIndex: number, type: number, ...custom: Custom): void {
    log('PowerActionUtilpowerSet:', btAddr, unitIndex, type, custom);
    QxBleApi.powerupStateSet(controlAddress(btAddr), unitIndex, unitState(type, custom), AppGlobals.ACK_TYPE_REMOTE);
  },

  groupPowerSet(groupId: number | string, type: number, ...custom: Custom): void {
    log('PowerActionUtilgroupPowerSet:', groupId, type, custom);
    QxBleApi.powerupStateSetGroup(whole(groupId), groupState(type, custom), AppGlobals.ACK_TYPE_NONE);
  },

  getPowerSetting(btAddr: string, unitIndex: number): void {
    QxBleApi.powerupStateGet(controlAddress(btAddr), unitIndex);
  },
};
