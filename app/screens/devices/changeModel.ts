import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { saveLight } from '../../home/data/lightRecord';
import { SaveLocalUtil } from '../../home/data/SaveLocalUtil';
import { MeshUtil } from '../../home/MeshUtil';

const { SAVE_TRANSITION_TIME } = AppGlobals;

/** A driver that runs as another product begins with the fade time of a new lamp. */
export const resetFade = (btAddr: string, unit: number): void => MeshUtil.lightnessTimeSet(btAddr, unit, SAVE_TRANSITION_TIME);

/** Keeps the home's records of the driver up to date until they are created anew. */
export async function saveModel(bdAddr: string, unit: number, pid: number): Promise<void> {
  await DeviceUtil.updateDevice(bdAddr, { pid });
  SaveLocalUtil.saveDevicePid({ bdAddr, pid });
  await saveLight(bdAddr, unit, { transitionTime: SAVE_TRANSITION_TIME });
}
