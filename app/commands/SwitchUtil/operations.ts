export * from '../../mesh/frames/panelOperations';

export * from './buttonNames';
export * from './panelSettings';
export * from './touchPanel';
