/** Motion and light sensors: their steps, their links to lamps and scenes, and their own settings. */
export * as SensorUtil from './operations';
