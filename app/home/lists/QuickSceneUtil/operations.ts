export * from './quickList';
export * from './sceneTiles';
export * from './groupOn';
export * from './deviceLocation';
export * from './lightRooms';
