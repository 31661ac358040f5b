/** What a motion sensor is there for. */
const modes = {
  /** Somebody is there: lamps go on, and off again later. */
  SENSOR_MODE_EXIT: 1,
  /** Nobody is there any more: lamps go off. */
  SENSOR_MODE_NO_ONE: 2,
  SENSOR_MODE_CONSTANT_ILLUMINATION: 3,
  /** Two actions of their own, for somebody and for nobody. */
  SENSOR_MODE_NORMAL: 4,
} as const;

/** Modes 3 and 4 bear each other's names on the server. */
const serverModes = {
  SENSOR_MODE_EXIT_SERVER: 'exists',
  SENSOR_MODE_NO_ONE_SERVER: 'nobody',
  SENSOR_MODE_CONSTANT_ILLUMINATION_SERVER: 'normal',
  SENSOR_MODE_NORMAL_SERVER: 'constantIllumination',
} as const;

export const SensorModeConst = { ...modes, ...serverModes };
