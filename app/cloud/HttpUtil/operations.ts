export * from './retrying';
export * from './plain';
export * from './gateway';
