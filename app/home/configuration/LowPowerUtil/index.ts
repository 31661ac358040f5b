/** Battery-powered switches and sensors, which sleep most of the time. */
export * as LowPowerUtil from './operations';
