import { type Frame, frame, list, u8, u16 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';
import { readWhole } from './fields';

/** What a unit does when its power returns. */

const functionFrame = (functionId: number) => [functionId, 0];

export const powerUpFrames = {
  previous: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_INVALID), { unused: u8 }),
  onOff: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_ONOFF), { onOff: u8 }),
  level: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_LEVEL), { level: u16 }),
  ctl: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_CTL), { level: u16, temperature: u16, deltaUv: u16 }),
  hsl: frame(functionFrame(Profile.QX_PROFILE_FUNCTION_ID_HSL), { level: u16, hue: u16, saturation: u16 }),
};

export const PowerUpType = { PREVIOUS: 1, OFF: 2, ON: 3, CUSTOM: 4 } as const;

/** Mesh values; missing if the unit was not given any. */
interface PowerUpState {
  type: number;
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
}

/** Every state is one of these, whatever its function: three bytes that end with on or off, or a level and further values. */
const anySwitch = frame([], { functionId: u16, onOff: u8 });
const anyLevel = frame([], { functionId: u16, level: u16, others: list(u16) });

/** Undefined if the data is not a power-up state. */
export function readPowerUpState(data: readonly number[]): PowerUpState | undefined {
  const whole = <Value>(declared: Frame<Value>) => readWhole(declared, data);
  if (whole(powerUpFrames.previous)) return { type: PowerUpType.PREVIOUS };
  const switched = whole(anySwitch);
  if (switched) return { type: switched.onOff === 1 ? PowerUpType.ON : PowerUpType.OFF };
  const level = anyLevel.read(data)?.level;
  if (level === undefined) return undefined;
  // Groups use level 0 for off.
  if (level === 0) return { type: PowerUpType.OFF };
  return { type: PowerUpType.CUSTOM, level, ...(whole(powerUpFrames.ctl) ?? whole(powerUpFrames.hsl)) };
}
