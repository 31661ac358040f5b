import type { SensorTarget } from '../../core/types/vendor';

/** What the pages of a motion sensor are opened with, and what they hand back. */

interface SensorUnit {
  btAddr: string;
  /** As the mesh counts it: `recordedIndex` tells where the home's records have it. */
  unitIndex: number;
  pid: number;
  cid: number;
  /** Its room, by its sensor face. */
  roomId?: number;
  /** "61730 2.4" */
  version: string;
}

/** What a mode's own page is opened with. */
export interface SensorModeParams extends SensorUnit {
  /** What the sensor drives. Undefined while it has not told that: then nothing may be saved that the person has not chosen. */
  data?: readonly SensorTarget[];
  /** The mode is new: `data` belongs to the one before, is reset when this one is saved, and the page begins empty. */
  isNewMode?: boolean;
  /** Its setting for constant illumination; empty where it has none. */
  constantIllumination: readonly number[];
  /** It can have the normal mode. */
  isNormalMode: boolean;
  /** Once the mode has been saved. Its constant illumination goes out as `change_sensor_constant_illumination`. */
  callback: (mode: number, targets: readonly SensorTarget[]) => void;
}

/** What a number of a sensor stands for. */
export const SensorTime = { DURATION: 1, OFF: 2, LUX_LIMIT: 3, TARGET_LUX: 4, LUX_INTERVAL: 5 } as const;

interface SensorPageParams {
  btAddr: string;
  /** As the home's lists count it. */
  unitIndex: number;
  name: string;
  isLine: number;
  version: string;
  /** Who opens it. */
  tag?: string;
  /** The page closes. */
  callback?: () => void;
}

declare module '../../core/routes' {
  interface RouteParams {
    EditSensorNew: SensorPageParams;
    /** For firmware that takes one target after the other. */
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
