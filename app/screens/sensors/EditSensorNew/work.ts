import { SensorModeConst } from '../../../commands/SensorModeConst';
import { initSensorConstantIllumination } from '../../../commands/SensorUtil/constantIllumination';
import type { SensorSettingData } from '../../../commands/SensorUtil/linkReading';
import { AppGlobals } from '../../../core/AppGlobals';
import type { SensorTarget } from '../../../core/types/vendor';

const { SENSOR_MODE_EXIT, SENSOR_MODE_CONSTANT_ILLUMINATION, SENSOR_MODE_NORMAL } = SensorModeConst;
const NORMAL_LINK = 3;

/** What a sensor has told of itself, piece by piece and in any order. What it has none of is empty. */
export interface Told {
  link?: { mode: number; sceneId: number };
  /** Whom it drives when somebody comes. */
  links?: SensorSettingData;
  /** Bytes of its setting. */
  illumination?: readonly number[];
  /** The lamps that it keeps at a brightness. */
  lamps?: SensorSettingData;
  /** Whom it has called with older firmware, which newer firmware still does. */
  called?: readonly SensorTarget[];
}

export interface Work {
  /** One of `SensorModeConst`. Undefined until the sensor has told all that it depends on. */
  mode?: number;
  /** Undefined until the sensor has told them. */
  targets?: readonly SensorTarget[];
}

export function workOf({ link, links, illumination, lamps, called }: Told): Work {
  if (!link || !illumination) return {};
  if (link.mode === NORMAL_LINK) return { mode: SENSOR_MODE_NORMAL };
  if (initSensorConstantIllumination([...illumination]).targetLux > 0) return { mode: SENSOR_MODE_CONSTANT_ILLUMINATION, targets: lamps?.controlData };
  const mode = SENSOR_MODE_EXIT;
  // A sensor that an older app has set to act when nobody is there: no page shows whom it drives, and none may forget them unseen.
  if (links?.controlData.length) return { mode, targets: links.mode === mode ? links.controlData : undefined };
  if (link.mode) return { mode, targets: [{ controlId: link.sceneId, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE, step1Time: 0 }] };
  return { mode, targets: links && called };
}
