import { SensorModeConst } from '../../../commands/SensorModeConst';
import { initSensorConstantIllumination } from '../../../commands/SensorUtil/constantIllumination';
import type { SensorSettingData } from '../../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../../core/AppGlobals';
import type { SensorTarget } from '../../../core/types/vendor';

const { SENSOR_MODE_EXIT, SENSOR_MODE_CONSTANT_ILLUMINATION, SENSOR_MODE_NORMAL } = SensorModeConst;
const NORMAL_LINK = 3;

/** What a sensor has reported so far, in any order. Parts that it lacks are empty. */
export interface Told {
  link?: { mode: number; sceneId: number };
  /** The targets that it triggers when someone comes. */
  links?: SensorSettingData;
  /** Bytes of its setting for constant illumination. */
  illumination?: readonly number[];
  /** The lamps that it keeps at a constant brightness. */
  lamps?: SensorSettingData;
  /** Targets that were set with older firmware, and that newer firmware still triggers. */
  called?: readonly SensorTarget[];
}

export interface Work {
  /** One of `SensorModeConst`. Undefined until the sensor has reported everything that determines it. */
  mode?: number;
  /** Undefined until the sensor has reported them. */
  targets?: readonly SensorTarget[];
}

export function workOf({ link, links, illumination, lamps, called }: Told): Work {
  if (!link || !illumination) return {};
  if (link.mode === NORMAL_LINK) return { mode: SENSOR_MODE_NORMAL };
  if (initSensorConstantIllumination([...illumination]).targetLux > 0) return { mode: SENSOR_MODE_CONSTANT_ILLUMINATION, targets: lamps?.controlData };
  const mode = SENSOR_MODE_EXIT;
  // An older app version may have set the sensor to act when nobody is there. No page shows those targets, so none may delete them.
  if (links?.controlData.length) return { mode, targets: links.mode === mode ? links.controlData : undefined };
  if (link.mode) return { mode, targets: [{ controlId: link.sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE, step1Time: 0 }] };
  return { mode, targets: links && called };
}
