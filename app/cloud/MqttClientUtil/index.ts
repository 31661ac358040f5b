export * as MqttClientUtil from './operations';
export { MqttUtil } from './topics';
export { LogUtil } from './LogUtil';
