import { AppGlobals } from '../core/AppGlobals';
import { log } from '../core/log';
import { areGiven, controlAddress, whole } from '../mesh/control/addressing';
import { sceneDelay } from '../mesh/control/scenePart';
import { getvAddr } from '../mesh/devices/lookups';
import { VENDOR_OP_LUMENO } from '../mesh/frames/operations';
import { korrantSceneMode } from '../mesh/frames/partnerDevices';
import { MeshProfileConst as Profile } from '../mesh/profile';
import { QxBleApi } from '../mesh/QxBleApi';

/** The Korrant lamp's own scenes 7 to 9, which are its modes 1 to 3. */

/** Lower functions are plain colour temperatures. */
const FIRST_MODE_FUNCTION = Profile.QX_PROFILE_FUNCTION_ID_KORRANT_SCENE7;

/** The lamp accepts modes at its virtual address only. */
function setSceneMode(isGroup: boolean, controlId: number | string, unitIndex: number, mode: number): void {
  log('KorrantUtilsetSceneMode:', isGroup, controlId, unitIndex, mode);
  if (!areGiven(controlId)) return;
  const frame = korrantSceneMode.make({ mode });
  if (isGroup) QxBleApi.vendorSendGroup(whole(controlId), VENDOR_OP_LUMENO, frame);
  else QxBleApi.vendorSend(getvAddr(String(controlId)), unitIndex, VENDOR_OP_LUMENO, frame);
}

/** Stores a mode as a unit's or a group's part of a scene. */
function sceneAddModeKorrant(
  isGroup: boolean, btAddr: string, unitIndex: number, groupId: number, functionId: number, sceneId: number,
  transitionTime?: number, delayTime?: number,
): void {
  log('KorrantUtilsceneAddModeKorrant:', isGroup, btAddr, unitIndex, groupId, functionId, sceneId, transitionTime, delayTime);
  const parameters = [functionId - FIRST_MODE_FUNCTION + 1, 0, 0, 0, 0, 0];
  const mode = [sceneId, Profile.QX_PROFILE_FUNCTION_ID_VENDOR_START, parameters, transitionTime ?? 0, sceneDelay(delayTime)] as const;
  if (isGroup) QxBleApi.sceneAddWithParameterGroup(groupId, ...mode, AppGlobals.ACK_TYPE_NONE);
  else QxBleApi.sceneAddWithParameter(controlAddress(btAddr), unitIndex, ...mode, AppGlobals.ACK_TYPE_REMOTE);
}

export const KorrantUtil = { setSceneMode, sceneAddModeKorrant };
