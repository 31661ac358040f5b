import { AppGlobals } from '../../core/AppGlobals';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { SensorTarget } from '../../core/types/vendor';
import { reversedAddress } from '../../mesh/control/addressing';
import { sendButton, writeButton } from '../../mesh/control/buttonWriting';
import { SensorModeConst } from '../SensorModeConst';
import {
  multiCmdDevicesGroup, multiCmdDevicesGroupNormal, oneCmdDevicesGroups, oneCmdDevicesGroupsNormal, oneCmdScene, oneCmdSceneNormal,
} from './linkFrames';

/** Store in a sensor what it controls. Each function returns false if nothing was sent; the user has then seen what to change. */

export function sensorLinkSceneNew(btAddr: string, sceneId: number, pid: number, cid: number, step1Time: number): boolean {
  log('SensorUtilsensorLinkSceneNew:', btAddr, sceneId, pid, cid, step1Time);
  if (sceneId > 255) {
    toastShort(MessageCatalog.t('binding_current_scene_not_supported'));
    return false;
  }
  return sendButton(reversedAddress(btAddr), oneCmdScene(sceneId, step1Time));
}

const ILLUMINATION_SLOT = 1;

export function sensorLinkDeviceNew(
  btAddr: string, targets: SensorTarget[], mode: number, pid: number, cid: number, step1Time: number, step2Time: number, step2Level: number,
): boolean {
  log('SensorUtilsensorLinkDeviceNew:', btAddr, targets, mode, pid, cid, step1Time, step2Time, step2Level);
  const drivesEach = mode === SensorModeConst.SENSOR_MODE_EXIT || mode === SensorModeConst.SENSOR_MODE_NO_ONE;
  const frame = drivesEach
    ? multiCmdDevicesGroup(targets, mode, step1Time, step2Time, step2Level)
    : oneCmdDevicesGroups(ILLUMINATION_SLOT, targets);
  return sendButton(reversedAddress(btAddr), frame);
}

/** Stands for "no scene" where a frame wants one. */
const NO_SCENE = 100000;

function normalFrame(btnIndex: number, btnFunc: number, targets: SensorTarget[]): number[] {
  const { BTN_FUNC_SCENE, BTN_FUNC_NO_USE, BTN_FUNC_CUSTOM } = AppGlobals;
  if (!targets.length || btnFunc === BTN_FUNC_NO_USE) return oneCmdSceneNormal(NO_SCENE, btnIndex);
  if (btnFunc === BTN_FUNC_SCENE) return oneCmdSceneNormal(Number(targets[0].controlId), btnIndex);
  if (btnFunc === BTN_FUNC_CUSTOM) return multiCmdDevicesGroupNormal(btnIndex, targets);
  return oneCmdDevicesGroupsNormal(btnIndex, targets, btnFunc);
}

/** Normal mode: slot 0 acts on absence, slot 1 on presence. */
export function sensorNormalLinkDevice(btAddr: string, btnIndex: number, btnFunc: number, targets: SensorTarget[]): boolean {
  log('SensorUtilsensorNormalLinkDevice:', btAddr, btnIndex, btnFunc, targets);
  return writeButton(reversedAddress(btAddr), normalFrame(btnIndex, btnFunc, targets));
}
