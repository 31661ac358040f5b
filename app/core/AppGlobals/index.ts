import { perHome, perMesh } from '../lifetimes';
import { constants } from './constants';
import { nowhere, ofApp, ofHome, ofMesh } from './state';
import { themeFields } from './theme';

/**
 * The one record of constants, theme and run-time state, made when it is first needed and read and
 * written directly by name.
 */
export const AppGlobals = perMesh(ofMesh, perHome(ofHome, {
  ...constants,
  ...themeFields,
  ...ofApp(),
  ...nowhere(),
}));

export { loadingTips, nowhere } from './state';
export type { FirmwareVersion, HomeMesh } from './state';
