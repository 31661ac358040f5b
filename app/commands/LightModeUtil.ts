import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { areGiven, controlAddress, whole } from '../mesh/control/addressing';
import { lightModeIds } from '../mesh/frames/lightModes';
import { QxBleApi } from '../mesh/QxBleApi';

/** Starts the light modes that are built into lamps. Callers pass type 1. */

function lightModeControl(btAddr: string, type: number, modeId: number): void {
  log('LightModeUtillightModeControl:', btAddr, type, modeId);
  if (areGiven(modeId)) QxBleApi.lightModeControl(controlAddress(btAddr), type, modeId, AppGlobals.ACK_TYPE_NONE);
}

function lightModeGroupControl(groupId: number | string, type: number, modeId: number): void {
  log('LightModeUtillightModeGroupControl:', groupId, type, modeId);
  if (!areGiven(groupId, modeId)) return;
  QxBleApi.lightModeControlGroup(whole(groupId), type, modeId, AppGlobals.ACK_TYPE_NONE);
}

/** The running mode comes back as the bridge's `onLightModeRunningStatus`. */
function getLightMode(btAddr: string): void {
  QxBleApi.lightModeStatusGet(controlAddress(btAddr));
}

export const LightModeUtil = { ...lightModeIds, lightModeControl, lightModeGroupControl, getLightMode };
