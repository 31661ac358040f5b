import { constants } from './constants';
import { initialState, type AppState } from './state';
import { themeFields } from './theme';

/**
 * The one record of constants, theme and run-time state, made when it is first needed and read and
 * written directly by name.
 */
export const AppGlobals: typeof constants & typeof themeFields & AppState = {
  ...constants,
  ...themeFields,
  ...initialState(),
};

export { loadingTips } from './state';
export type { AppState, FirmwareVersion, HomeMesh } from './state';
