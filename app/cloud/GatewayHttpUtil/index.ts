export * as GatewayHttpUtil from './operations';
