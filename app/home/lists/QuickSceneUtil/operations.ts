export * from './quickList';
export * from './sceneTiles';
export * from './groupOn';
export * from './deviceLocation';
export * from './lightRooms';
// Aliases: fixed names of functions that are called otherwise in this app.
export { showShortcuts as initQuick, showWithGroups as initQuickGroup, showWithUnits as initQuickDevice } from './quickList';
export { showStoredScenes as initScene, showScenes as initHomeScene } from './sceneTiles';
export { showGroupOn as initOnAuto } from './groupOn';
export { lightRooms as initRoom } from './lightRooms';
