import { block, type Field, frame, list, u8, u16 } from '../../core/frame';
import { MeshProfileConst as Profile } from '../profile';

/** What a sensor's link tells its targets. */

/** Light values that a sensor gives to a target, by function. */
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

/** Follows the target's address. `secondStep` is a time and a level; links that only switch off have none. */
export const linkAction = frame([], { action, step1Time: u16, secondStep: list(u16) });

/** Takes the place of a link's targets: the sensor drives nothing. */
export const clearedLink = (): number[] => [0, 255, 0];
