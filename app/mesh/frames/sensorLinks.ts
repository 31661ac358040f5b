import { block, type Field, frame, list, u8, u16 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';

/** The command that a sensor's link sends to its targets. */

/** Values that a sensor sends to a target; which are present depends on the function. */
export interface SensorAction {
  func: number;
  level?: number;
  temperature?: number;
  deltaUv?: number;
  hue?: number;
  saturation?: number;
  onOff?: number;
  sceneId?: number;
}

const onOff = block({ onOff: u8 });
const valuesOf: Record<number, Field<unknown>> = {
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_HSL]: block({ level: u16, hue: u16, saturation: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_CTL]: block({ level: u16, temperature: u16, deltaUv: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_LEVEL]: block({ level: u16 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE]: block({ sceneId: u8 }),
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_NONE]: block({}),
};

const action: Field<SensorAction> = {
  write(out, value) {
    u16.write(out, value.func);
    (valuesOf[value.func] ?? onOff).write(out, value as never);
  },
  read(input) {
    const func = u16.read(input);
    return { func, ...(valuesOf[func] ?? onOff).read(input) as object };
  },
};

/** Follows the target's address. `secondStep`: time and level; missing in links that only switch off. */
export const linkAction = frame([], { action, step1Time: u16, secondStep: list(u16) });

/** Replaces a link's targets, so that the sensor controls nothing. */
export const clearedLink = (): number[] => [0, 255, 0];
