export * as MultiMqttClientUtil from './operations';
