export * from '../../mesh/frames/sensorOperations';

export * from './constantIllumination';
export * from './linkFrames';
export * from './linkReading';
export * from './links';
export * from './settings';
export * from './steps';
