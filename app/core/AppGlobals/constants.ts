import { appearances } from '../appearances';
import { MessageCatalog } from '../MessageCatalog';
import { settings } from '../settings';
import { AppSizes } from '../size';
import { gatt } from './gatt';
import { profileNumbers, vendorNumbers } from './protocol';

const roles = {
  OWNER: 'owner',
  ADMIN: 'manage',
  USER: 'user',
  OTHER: 'other',
  SERVER: 'server',
  /** Came in by a share code; has no cloud access. */
  VISITER: 'visiter',
  /** Account types that manage other people's homes. */
  PROVIDER: ['Lumeno', 'serviceProvider', 'dealer'],
};

const kinds = {
  LIGHT_TYPE: 'light' as const,
  CURTAIN_TYPE: 'curtain' as const,
  SWITCH_TYPE: 'switch' as const,
  SENSOR_TYPE: 'sensor' as const,
  LOWER_POWER: 'lower',
  GATE_WAY: 'gateway' as const,
  MODULE485: 'module485' as const,
  BRIDGE_TYPE: 'bridge',
  GATE_WAY_PALDRIX: 'gatewayPaldrix' as const,
  SCENE_TYPE: 'scene' as const,
  AIR_HVAC_TYPE: 'HVAC' as const,

  // systems behind the gateway or the cloud
  SYSTEM_AIR: 'air',
  SYSTEM_IRACC: 'iracc',
  SYSTEM_NEW_AIR: 'newAir',
  SYSTEM_ORVANE: 'orvane',
  SYSTEM_MUSIC_BRISELL: 'brisell',

  ...appearances,
};

const rooms = {
  GROUP_TYPE_LIGHT: 'lightGroupType' as const,
  GROUP_TYPE_CURTAIN: 'curtainGroupType' as const,
  GROUP_TYPE_SENSOR: 'sensorGroupType' as const,
  GROUP_TYPE_GROUP: 'groupGroupType' as const,
  /**
   * A room has three group ids: n for its lights, n + 32 for its curtains and n + 64 for its sensors. Each constant ends the ids of its
   * kind, and is thereby the group of all devices of the next one: `CURTAIN_GROUP_NUM` that of all sensors.
   */
  LIGHT_GROUP_NUM: 32,
  CURTAIN_GROUP_NUM: 64,
  SENSOR_GROUP_NUM: 96,
  /** Ids from here on are the user's own groups, lower ones are rooms. */
  GROUP_START_ID: 160,

  // longest names, in bytes of UTF-8
  GROUP_NAME_LENGTH: 30,
  DEVICE_NAME_LENGTH: 29,
  SCENE_NAME_LENGTH: 30,

  SCENE_ALL_ON: 256,
  SCENE_ALL_OFF: 257,
  SAVE_BUTTON_NAME: ['1', '2', '3', '4', '5', '6', '7', '8', '9', '10'],
  /** The scenes that every new home starts with, named in the language of the moment. */
  SAVE_SCENE: [
    { sceneId: 256, get name() { return MessageCatalog.t('scene_on'); }, icon: 12, sort: 0, quick: true, groupId: 0 },
    { sceneId: 257, get name() { return MessageCatalog.t('scene_off'); }, icon: 13, sort: 1, quick: true, groupId: 0 },
  ],
  /** Devices of a local network that is made under the demo home's name. */
  SAVE_DEVICES: [] as object[],
};

const meshCommands = {
  ...profileNumbers,
  /** Second form of HSL; means the same. */
  QX_PROFILE_FUNCTION_ID_HSL1: 14,
  QX_PROFILE_FUNCTION_ID_THEME_MODE: 15,

  // milliseconds
  TRANSITION_TIME: 0,
  TRANSITION_TIME_PROCESS: 800,
  TRANSITION_TIME_STOP: 0,
  SAVE_TRANSITION_TIME: 3000,
  DELAY: 0,

  DELTA_UV: 0,
  /** 0x8000FFFF as a signed number. */
  UNIT_MASK_ALL: -2147418113,
  UNIT_MASK_UNITS_MODE: 1073741824,
  BROADCAST_ADDR: [-1, -1, -1, -1],
  BROADCAST_BTADDR: [-1, -1, -1, -1, -1, -1],
  SOURCE_ADDRESS_GROUP: 5,
  JOIN_METHOD_PERIPHERAL: 1,
  JOIN_METHOD_CENTRAL: 2,
};

const buttons = {
  BTN_FUNC_ON: 1,
  BTN_FUNC_OFF: 2,
  BTN_FUNC_ONOFF_TOGGLE: 3,
  BTN_FUNC_CUSTOM: 4,
  BTN_FUNC_LEVEL_TOGGLE: 5,
  BTN_FUNC_SCENE: 6,
  BTN_FUNC_CURTAIN_STOP: 7,
  BTN_FUNC_TEMPERATURE_TOGGLE: 8,
  BTN_FUNC_KEY_ACTION: 9,
  BTN_FUNC_HUE_TOGGLE: 10,
  BTN_FUNC_LEVEL: 11,
  BTN_FUNC_TEMPERATURE: 12,
  BTN_FUNC_NO_USE: 13,
  BTN_FUNC_CONTROL_MUSIC: 14,
  BTN_FUNC_CURTAIN_ANGLE: 15,
  BTN_FUNC_RHYTHM_DEMO: 16,
  BTN_FUNC_RHYTHM_MODE: 17,
  BTN_FUNC_SCENE_TOGGLE: 18,

  BTN_FUNC_ACTION_PLAY: 0,
  BTN_FUNC_ACTION_PLAY_PAUSE: 1,
  BTN_FUNC_ACTION_PAUSE: 2,
  BTN_FUNC_ACTION_PREVIOUS_PIECE: 3,
  BTN_FUNC_ACTION_NEXT_TRACK: 4,
  BTN_FUNC_ACTION_VOLUME_UP: 5,
  BTN_FUNC_ACTION_VOLUME_DOWN: 6,

  BTN_TYPE_CLOSED: 0,
  BTN_TYPE_PULSED: 1,
};

const noIds = (): number[] => [];

/** Product and company ids by use. A new catalogue empties and refills most of them. */
const products = {
  CURTAIN1_PID: noIds(), CURTAIN1_CID: noIds(),
  CURTAIN2_PID: noIds(), CURTAIN2_CID: noIds(),
  BUTTON_SETTING_LOAD_PID: [16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 50], BUTTON_SETTING_LOAD_CID: noIds(),
  BUTTON_SETTING_PID: noIds(), BUTTON_SETTING_CID: noIds(),
  BUTTON_SETTING_2LOAD_PID: [16, 17, 21, 23, 25, 26, 27, 50], BUTTON_SETTING_2LOAD_CID: noIds(),
  BUTTON_SETTING_3LOAD_PID: noIds(), BUTTON_SETTING_3LOAD_CID: noIds(),
  BUTTON_SETTING_4LOAD_PID: [18, 19, 20, 22, 24], BUTTON_SETTING_4LOAD_CID: noIds(),
  SENSOR_AMBREL_PID: [6, 163, 164], SENSOR_AMBREL_CID: [32771],
  SENSOR_SWITCH_PID: [26, 68], SENSOR_SWITCH_CID: noIds(),
  /** Low-power products: the `_PID` lists match the application ids in `POWER_SENSOR` and `POWER_SWITCH` by index. */
  POWER_SENSOR_PID: [15, 14, 58], POWER_SENSOR_CID: [32771], POWER_SENSOR: [61710, 61730, 61754],
  POWER_SWITCH_PID: [11, 44, 28], POWER_SWITCH_CID: noIds(), POWER_SWITCH: [61725, 61749, 61750],
  APP_ID_LUMENO_BUTTON_SETTING: 61699,
  GATE_WAY_LAN_PID: [36], GATE_WAY_LAN_CID: [32771],
  GATE_WAY_DOMIRA_PID: [48], GATE_WAY_DOMIRA_CID: noIds(),
  GATE_WAY_WIFI_PID: [100],
  GATE_WAY_APPID: [61961, 61753],
  BRIDGE_APPID: [61882],

  BUTTON1_SETTING_PID: [20, 21], BUTTON1_SETTING_CID: [20, 21],
  BUTTON2_SETTING_PID: [22, 23, 26, 44], BUTTON2_SETTING_CID: noIds(),
  BUTTON3_SETTING_PID: [24, 25, 28], BUTTON3_SETTING_CID: noIds(),
  BUTTON4_SETTING_PID: [16, 18, 27, 11], BUTTON4_SETTING_CID: noIds(),
  BUTTON6_SETTING_PID: [17, 19, 50], BUTTON6_SETTING_CID: [17, 19, 50],
  BUTTON8_SETTING_PID: noIds(), BUTTON8_SETTING_CID: noIds(),
  BUTTON10_SETTING_PID: noIds(), BUTTON10_SETTING_CID: noIds(),
  BUTTON_SETTING_D8_PID: [16, 17, 18, 19, 27, 50], BUTTON_SETTING_D8_CID: noIds(),
  BUTTON_SETTING_BACKGROUND_BRIGHTNESS_PID: [16, 17, 18, 19, 27], BUTTON_SETTING_BACKGROUND_BRIGHTNESS_CID: noIds(),
  BUTTON_SETTING_TIME_PID: [16, 17, 18, 19, 23, 25, 27, 50], BUTTON_SETTING_TIME_CID: noIds(),
  PWM5_PID: [45, 63, 64, 65], PWM5_CID: noIds(),
  BUTTON_SETTING_SWITCH_PID: [27, 66], BUTTON_SETTING_SWITCH_CID: noIds(),
  SENSOR_PID: [6], SENSOR_CID: noIds(),
  LOOP_CTL_PID: noIds(), LOOP_CTL_CID: noIds(),
  LOOP_HSL_CTL_PID: noIds(), LOOP_HSL_CTL_CID: noIds(),
  LOOP_RGB_PID: noIds(), LOOP_RGB_CID: noIds(),
  LOOP_RGB2_PID: noIds(), LOOP_RGB2_CID: noIds(),
  CURRENT_SWITCH_PID: noIds(), CURRENT_SWITCH_CID: noIds(),
};

const gateway = {
  HOMEKIT_PORT: '9090',
  HOMEKIT_AIR_PORT: '9090',
  HOMEKIT_MUSIC_PORT: '9090',
  HOMEKIT_PORT_GATE_WAY: '8098',
  HOMEKIT_UPDATE_PORT: '8096',
  HOMEKIT_PORT_LOG: '8100',
  GET_MUSIC_BRISELL: '/3rd/harluneMusic/status',
  SET_MUSIC_BRISELL: '/3rd/harluneMusic/setIP',
  SET_MUSIC_BRISELL_PLAYLIST: '/3rd/harluneMusic/selectList',
  SET_MUSIC_BRISELL_PLAY: '/3rd/harluneMusic/play',
};

const { baseUrl, catalogueUrl, helpUrl, geocodingUrl, geocodingKeys } = settings;

const addresses = {
  BASE_URL: baseUrl,
  POST_HOME: `${baseUrl}api/home/v1`,
  GET_HOME_LIST: `${baseUrl}api/home/v1`,
  /** Followed by the home's uid. */
  GET_HOME_DETAILS: `${baseUrl}api/home/v1/detail/`,
  HOME_LOCK: `${baseUrl}api/homeLock/v1`,
  HOME_LOCK_EXTEND: `${baseUrl}api/homeLock/v1/extend`,
  DELETE_HOME_LOCK: `${baseUrl}api/homeLock/v1/homeUid/`,
  MOVE_HOME: `${baseUrl}api/homeUser/v1/move`,
  OWNER_MOVE_HOME: `${baseUrl}api/homeUser/v1/owner/move`,
  GET_USER_HOME_AUTHORITY: `${baseUrl}api/homeUser/v1`,
  GET_SHARE: `${baseUrl}v3/homeShareConfig/uid/`,
  BIND_GATEWAY: `${baseUrl}v3/gwHome`,
  UNBIND_GATEWAY: `${baseUrl}api/iot/v1/gw/unbind`,
  DEVICE_LOCATION: `${baseUrl}api/deviceLocation/v1`,
  DELETE_DEVICE: `${baseUrl}api/skyfern/device/v1/btAddress/`,
  HOME_SCENE_URL: `${baseUrl}v3/homeScene`,
  HOME_GROUP_URL: `${baseUrl}v3/homeGroup`,
  HOME_DEVICE_URL: `${baseUrl}v3/homeDevice`,
  HOME_DEVICE_UNIT_URL: `${baseUrl}v3/homeDeviceUnit`,
  HOME_DEVICE_UNIT_GROUP_URL: `${baseUrl}v3/homeDeviceUnitGroup`,
  HOME_DEVICE_BUTTON_URL: `${baseUrl}v3/homeDeviceButton`,
  HOME_LOCK_SECOND: 17,

  PID_CID_URL: `${catalogueUrl}/v3/productInfos`,
  DEVICE_FUNCTION_URL: `${catalogueUrl}/v3/deviceFunction`,
  APP_INFO: `${catalogueUrl}/v3/appInfo`,
  /** Followed by one `appId` for each firmware. */
  GET_OTA: `${catalogueUrl}/firmwareOta/v1/firmwareOtas?`,
  GET_OTA_VERSION: `${catalogueUrl}/api-metadata/v1/firmwareOta?`,
  OTA_STATUS_OK: 0,
  OTA_STATUS_PROGRESS: 16,

  TIANMAO_URL: `${helpUrl}skyfernhelp/tianmao.html`,
  XIAOMI_URL: `${helpUrl}skyfernhelp/xiaomi.html`,
  XIAODU_URL: `${helpUrl}skyfernhelp/xiaodu.html`,
  YINSI_URL: `${helpUrl}skyfernhelp/yinsi.html`,
  USER_URL: `${helpUrl}skyfernhelp/user.html`,
  HELP_URL: `${helpUrl}skyfernhelp/index.html`,
  HOMEKIT_URL: settings.homekitHelpUrl,
  SEARCH_URL: `${geocodingUrl}/v3/geocode/geo?`,
  GET_LOCATION: `${geocodingUrl}/v3/geocode/regeo?`,
  WEB_KEY: geocodingKeys.web,
  IOS_KEY: geocodingKeys.ios,
  ANDROID_KEY: geocodingKeys.android,
};

const { width } = AppSizes.screen;

const sizesAndTimes = {
  APP_NAME: 'Lumeno',
  ANDROID_SAVE_FILE_BASE_URI: `/storage/emulated/0/Android/data/${settings.applicationId}`,
  /** 1 adds the log lines of a few list builders. */
  IS_LOG: 0,
  DELAY_SEND_DATA: 200,
  GET_JSON_DATA_TIME: 3000,
  THUMB_SIZE: 20,
  SLIDER_BORDER_RADIUS: 2,
  SLIDER_HEIGHT: 4,
  SLIDER_WIDTH: width - 130,
  CONTROL_LEVEL_SLIDER_WIDTH: width - 100,
  SLIDER_CURTAIN_WIDTH: width - 50,
  DELETE_SLIDER_WIDTH: width - 150,
  /** Heights of the phones with a notch. */
  IOS_PLUS: [812, 844, 852, 874, 896, 926, 932, 956],
};

const rhythm = (times: string[], flags: boolean[]) =>
  ([[50, 0], [100, 100], [50, 0], [30, 0], [5, 0], [5, 0]] as const).map(([level, temp], key) => ({ key, level, temp, time: times[key], flag: flags[key] }));

const firstOnly = [true, false, false, false, false, false];

const rhythms = {
  SAVE_RHYTHM_DATA: rhythm(['', '', '', '22:00', '', ''], firstOnly),
  SAVE_RHYTHM_OPEN: false,
  DEFAULT_SCENE_RHYTHM_DATA: rhythm(['6:00', '12:00', '18:00', '22:58', '23:00', '5:58'], firstOnly),
};

/** All constants of `AppGlobals`. */
export const constants = {
  ...roles, ...kinds, ...rooms, ...meshCommands, ...vendorNumbers, ...buttons, ...products, ...gatt, ...gateway, ...addresses,
  ...sizesAndTimes, ...rhythms,
};
