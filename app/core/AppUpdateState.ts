/** The app's own version and the newer one that is offered. */
export const AppUpdateState = {
  APP_CURRENT_VERSION: '',
  APP_UPDATE_PATH: '',
  APP_UPDATE_FORCE: false,
  APP_UPDATE_VERSION: '',
  APP_UPDATE_TIPS: '',
};
