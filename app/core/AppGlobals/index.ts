import { perHome, perMesh } from '../lifetimes';
import { constants } from './constants';
import { noCurrentHome, ofApp, ofHome, ofMesh } from './state';
import { themeFields } from './theme';

/** The constants, the theme and the run-time state of the app in one record, whose fields are read and written directly. */
export const AppGlobals = perMesh(ofMesh, perHome(ofHome, {
  ...constants,
  ...themeFields,
  ...ofApp(),
  ...noCurrentHome(),
}));

export { loadingTips, noCurrentHome } from './state';
export type { FirmwareVersion, HomeMesh } from './state';
