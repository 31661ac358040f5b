export * as BleUtil from './operations';
