export { LOW_POWER_OPERATING_STATUS_CLEAR, LOW_POWER_OPERATING_STATUS_GET, LOW_POWER_OPERATING_STATUS_RET } from '../../../mesh/frames/lowPower';

export * from './defaultButtons';
export * from './sleep';
