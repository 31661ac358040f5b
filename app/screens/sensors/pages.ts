import type { SensorTarget } from '../../core/types/vendor';

/** Parameters and results of the pages for a motion sensor. */

interface SensorUnit {
  btAddr: string;
  /** The unit's number on the mesh; `recordedIndex` converts it to that in the home's records. */
  unitIndex: number;
  pid: number;
  cid: number;
  /** The sensor's room, as its group for sensors. */
  roomId?: number;
  /** "61730 2.4" */
  version: string;
}

/** What a mode's own page is opened with. */
export interface SensorModeParams extends SensorUnit {
  /** The sensor's targets. Undefined until it has reported them; until then, only targets chosen by the user may be saved. */
  data?: readonly SensorTarget[];
  /** The mode is new, and its page starts empty. `data` belongs to the previous mode, and is reset when this one is saved. */
  isNewMode?: boolean;
  /** Its setting for constant illumination; empty where it has none. */
  constantIllumination: readonly number[];
  /** It can have the normal mode. */
  isNormalMode: boolean;
  /** Called when the mode has been saved. Its constant illumination is emitted as `change_sensor_constant_illumination`. */
  callback: (mode: number, targets: readonly SensorTarget[]) => void;
}

/** The values that the page `EditSensorTime` can set. */
export const SensorTime = { DURATION: 1, OFF: 2, LUX_LIMIT: 3, TARGET_LUX: 4, LUX_INTERVAL: 5 } as const;

interface SensorPageParams {
  btAddr: string;
  /** As the home's lists count it. */
  unitIndex: number;
  name: string;
  isLine: number;
  version: string;
  /** The page that opened this one. */
  tag?: string;
  /** The page closes. */
  callback?: () => void;
}

declare module '../../core/routes' {
  interface RouteParams {
    EditSensorNew: SensorPageParams;
    /** For firmware that accepts one target per command. */
    EditSensor: SensorPageParams;
    EditSensorMode: SensorModeParams & { mode: number };
    EditSensorExist: SensorModeParams;
    EditSensorNone: SensorModeParams;
    EditSensorConstantIlluminance: SensorModeParams;
    EditSensorNormal: SensorModeParams;
    EditSensorTime: {
      /** One of `SensorTime`. */
      router: number;
      /** Seconds or lux. */
      time: number;
      pid: number;
      cid: number;
      callback: (time: number) => void;
    };
  }
}
