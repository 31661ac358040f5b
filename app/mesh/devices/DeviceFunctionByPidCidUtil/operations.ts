// Each line joins one subject of the facade.
export * from './kinds';
export * from './functions';
export * from './lights';
export * from './fixedProducts';
