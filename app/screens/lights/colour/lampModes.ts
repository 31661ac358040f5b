import { TesmireUtil } from '../../../commands/TesmireUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';

interface LampModes {
  /** The index of a name is the number of its mode. */
  names: readonly string[];
  get(btAddr: string, unitIndex: number): void;
  set(btAddr: string, unitIndex: number, mode: number): void;
  setGroup(groupId: number | string, mode: number): void;
}

/** Undefined for a lamp without modes. */
export function lampModes({ pid, cid }: { pid: number; cid: number }): LampModes | undefined {
  if (DeviceFunctionByPidCidUtil.isTesMireTemp(cid, pid)) {
    const { TESMIRE_MODE: names, tesmireModeGet: get, tesmireModeSet: set, tesmireModeGroupSet: setGroup } = TesmireUtil;
    return { names, get, set, setGroup };
  }
  if (DeviceFunctionByPidCidUtil.isTemRhythmic(pid, cid)) {
    const { TEMP_RHYTHMIC_MODE: names, tempRhythmicModeGet: get, tempRhythmicModeSet: set, tempRhythmicModeGroupSet: setGroup } = TesmireUtil;
    return { names, get, set, setGroup };
  }
  return undefined;
}
