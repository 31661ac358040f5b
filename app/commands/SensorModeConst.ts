/** The modes of a motion sensor. */
const modes = {
  /** "Exit" means "exists": on presence the lamps go on, and later off again. */
  SENSOR_MODE_EXIT: 1,
  /** On absence the lamps go off. */
  SENSOR_MODE_NO_ONE: 2,
  SENSOR_MODE_CONSTANT_ILLUMINATION: 3,
  /** Separate actions for presence and for absence. */
  SENSOR_MODE_NORMAL: 4,
} as const;

/** On the server the names of modes 3 and 4 are swapped. */
const serverModes = {
  SENSOR_MODE_EXIT_SERVER: 'exists',
  SENSOR_MODE_NO_ONE_SERVER: 'nobody',
  SENSOR_MODE_CONSTANT_ILLUMINATION_SERVER: 'normal',
  SENSOR_MODE_NORMAL_SERVER: 'constantIllumination',
} as const;

export const SensorModeConst = { ...modes, ...serverModes };
