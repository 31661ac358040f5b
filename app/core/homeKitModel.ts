/** True while a HomeKit home is controlled without an account. */
export const HomeKitModel = { IS_HOME_KIT_MODEL: false };
