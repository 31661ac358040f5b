import { AppGlobals } from '../../core/AppGlobals';
import { type Field, i32, u16, u8 } from '../../core/frame';
import type { ButtonDeviceTarget } from '../../core/types/vendor';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { ProfileVerUtil } from '../../mesh/devices/ProfileVerUtil';
import { RHYTHM_DEMONSTRATION } from '../../mesh/frames/lightModes';
import { MUSIC_PLAY_STATUS_SET } from '../../mesh/frames/musicOperations';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { command } from './blocks';

/** The mesh commands that a one-command button stores for holding and for releasing it. */

/** A tenth of the level range: what one step of a held button changes. */
const STEP = 6550;
const STEP_TIME_MS = 800;
const LOOP_TIME_MS = 3000;
/** Plain on/off; below it are the built-in loops, above it the light modes. */
const PLAIN = 3;

const ON = 1;
const TOGGLE = 2;

/** Operations that exist both unacknowledged and acknowledged. */
type Acknowledged =
  | 'ONOFF_SET' | 'ONOFF_TOGGLE' | 'ONOFF_SET_WITH_AUTO' | 'ONOFF_TOGGLE_WITH_AUTO' | 'LEVEL_TOGGLE' | 'LEVEL_DELTA_SET'
  | 'CTL_TEMPERATURE_DELTA_SET' | 'CTL_TEMPERATURE_TOGGLE_SET' | 'HSL_HUE_TOGGLE_SET' | 'DYNAMIC_SET';

interface ButtonJob {
  func: number;
  /** What the function needs: a level, a step, a loop or a track. */
  para: number;
  targets: readonly ButtonDeviceTarget[];
  /** The lamps then keep following their automatic rules. */
  withAuto: boolean;
}

/** What the choice of commands depends on. */
function commandContext({ targets }: ButtonJob) {
  const [first] = targets;
  // Groups never acknowledge.
  const ack = targets.some(target => target.isGroup) ? 'UNACK' : 'ACKALL';
  const op = (name: Acknowledged): number => Profile[`QX_PROFILE_CORE_OP_${name}_${ack}`];
  const isMusic = targets.length === 1 && DeviceFunctionByPidCidUtil.isLumenoMusicControler(first.pid ?? 0, first.cid ?? 0);
  return {
    op,
    levelStep: ProfileVerUtil.isSwitchBtnLevelNew(targets) ? Profile[`QX_PROFILE_CORE_OP_LEVEL_DELTA_SET_${ack}1`] : op('LEVEL_DELTA_SET'),
    isCurtain: first?.apperanceType === AppGlobals.CURTAIN_TYPE,
    isLight: first?.apperanceType === AppGlobals.LIGHT_TYPE,
    isMusic,
  };
}

/** How long a button is pressed before it counts as held. */
export function holdMs({ func, targets }: ButtonJob): number {
  if (targets[0]?.apperanceType !== AppGlobals.CURTAIN_TYPE) return 0;
  return func === AppGlobals.BTN_FUNC_CURTAIN_STOP ? 1000 : 2000;
}

export function holdCommand(job: ButtonJob): number[] {
  const { func, para } = job;
  const { op, levelStep, isCurtain, isMusic } = commandContext(job);
  const over = (operation: number, width: Field<number>) => command(operation, [width, para], [i32, STEP_TIME_MS], [u16, 0]);
  switch (func) {
    case AppGlobals.BTN_FUNC_ON:
      if (isCurtain) return command(Profile.VENDOR_CURTAIN_STOP, [i32, STEP]);
      return para === PLAIN ? command(levelStep, [i32, STEP]) : [];
    case AppGlobals.BTN_FUNC_OFF:
      if (isMusic) return [];
      return command(isCurtain ? Profile.VENDOR_CURTAIN_STOP : levelStep, [i32, -STEP]);
    case AppGlobals.BTN_FUNC_ONOFF_TOGGLE:
      if (isCurtain) return command(Profile.VENDOR_CURTAIN_STOP, [i32, STEP]);
      return para === PLAIN ? command(op('LEVEL_TOGGLE'), [i32, STEP]) : [];
    case AppGlobals.BTN_FUNC_CURTAIN_STOP:
      return command(Profile.VENDOR_CURTAIN_STOP);
    case AppGlobals.BTN_FUNC_LEVEL_TOGGLE:
    case AppGlobals.BTN_FUNC_CURTAIN_ANGLE:
      return over(op('LEVEL_TOGGLE'), u16);
    case AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE:
      return over(op('CTL_TEMPERATURE_TOGGLE_SET'), u16);
    case AppGlobals.BTN_FUNC_HUE_TOGGLE:
      return over(op('HSL_HUE_TOGGLE_SET'), u16);
    case AppGlobals.BTN_FUNC_LEVEL:
      return over(levelStep, i32);
    case AppGlobals.BTN_FUNC_TEMPERATURE:
      return over(op('CTL_TEMPERATURE_DELTA_SET'), i32);
    default:
      return [];
  }
}

/** Starts or toggles a loop (`para` below `PLAIN`) or a light mode (`para` above it). */
function programme(action: number, para: number): number[] {
  if (para > PLAIN) return command(Profile.QX_PROFILE_CORE_OP_LIGHT_MODE, [u8, action], [u8, para]);
  return command(Profile.QX_PROFILE_CORE_OP_VENDOR_LUMENO, [u8, Profile.QX_PROFILE_CORE_OP_LOOP], [u8, action], [u8, para], [u16, LOOP_TIME_MS]);
}

/** `track` -1 leaves the choice to the controller. */
function music(action: number, track: number): number[] {
  const start: [Field<number>, number][] = [[u8, MUSIC_PLAY_STATUS_SET], [u8, action]];
  return command(Profile.QX_PROFILE_CORE_OP_VENDOR_LUMENO, ...start, ...(track === -1 ? [] : [[u8, track] as [Field<number>, number]]));
}

export function releaseCommand(job: ButtonJob): number[] {
  const { func, para, withAuto } = job;
  const { op, levelStep, isCurtain, isLight, isMusic } = commandContext(job);
  switch (func) {
    case AppGlobals.BTN_FUNC_ON:
      if (isMusic) return music(1, para);
      if (!isCurtain && para !== PLAIN) return programme(ON, para);
      return command(op(isLight && withAuto ? 'ONOFF_SET_WITH_AUTO' : 'ONOFF_SET'), [u8, 1]);
    case AppGlobals.BTN_FUNC_OFF:
      if (isMusic) return music(0, para);
      return command(op(isLight ? 'ONOFF_SET_WITH_AUTO' : 'ONOFF_SET'), [u8, 0]);
    case AppGlobals.BTN_FUNC_ONOFF_TOGGLE:
      if (isMusic) return music(2, para);
      if (!isCurtain && para !== PLAIN) return programme(TOGGLE, para);
      return command(op(withAuto ? 'ONOFF_TOGGLE_WITH_AUTO' : 'ONOFF_TOGGLE'));
    case AppGlobals.BTN_FUNC_CURTAIN_STOP:
      return command(Profile.VENDOR_CURTAIN_STOP);
    case AppGlobals.BTN_FUNC_LEVEL_TOGGLE:
    case AppGlobals.BTN_FUNC_CURTAIN_ANGLE:
      return command(op('LEVEL_TOGGLE'), [i32, para]);
    case AppGlobals.BTN_FUNC_TEMPERATURE_TOGGLE:
      return command(op('CTL_TEMPERATURE_TOGGLE_SET'), [i32, para]);
    case AppGlobals.BTN_FUNC_HUE_TOGGLE:
      return command(op('HSL_HUE_TOGGLE_SET'), [i32, para]);
    case AppGlobals.BTN_FUNC_LEVEL:
      return command(levelStep, [i32, para]);
    case AppGlobals.BTN_FUNC_TEMPERATURE:
      return command(op('CTL_TEMPERATURE_DELTA_SET'), [i32, para]);
    case AppGlobals.BTN_FUNC_RHYTHM_DEMO:
      return command(Profile.QX_PROFILE_CORE_OP_LIGHT_MODE_SET_UNACK, [u8, ON], [u8, RHYTHM_DEMONSTRATION]);
    case AppGlobals.BTN_FUNC_RHYTHM_MODE:
      return command(op('DYNAMIC_SET'), [u8, 1]);
    default:
      return [];
  }
}
