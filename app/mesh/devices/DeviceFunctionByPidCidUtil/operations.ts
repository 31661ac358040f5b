// Each line adds one topic to the facade.
export * from './kinds';
export * from './functions';
export * from './lights';
export * from './fixedProducts';
