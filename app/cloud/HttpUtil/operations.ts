export * from './retrying';
export * from './plain';
export * from './gateway';
export * from './home';
export * from './gatewayBinding';
export * from './catalogue';
