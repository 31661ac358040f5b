import { builtInCatalogue } from '../catalogue';
import { ConfigStore } from '../ConfigStore';
import { MessageCatalog } from '../MessageCatalog';
import type { HomeSummary, ProductInfo, SceneRecord } from '../types/cloud';
import type { VisitorAirSystem, VisitorQuick } from '../types/home';
import type { BridgeDevice, DeviceUnitRecord } from '../types/mesh';

export interface FirmwareVersion {
  appId: number;
  versionMajor: number;
  versionMinor: number;
}

/** A mesh of the current home. */
export interface HomeMesh {
  meshId: string;
  pwd: string;
  name: string;
  uid: string;
}

/** The run-time fields of `AppGlobals`. Whoever changes one that others watch also emits its event. */
export interface AppState {
  // session and account
  /** Session token, enciphered. */
  SKYFERN_ID: string;
  /** 0 not logged in, 1 in use without an account, 2 logged in. */
  LOGIN_STATUS: number;
  /** Role in the current home; 0 while none is known. */
  AUTHORITY: string | 0;
  /** 1 while the cloud does not answer. */
  NETWORK_ERROR: number;
  HOME_LIST: HomeSummary[];
  IS_HOME_LOCK: boolean;
  LOCK_UID: string;
  PHONE_IMEI: string;

  // current home and mesh
  /** Uid of the current home; "1111" is the demo home. */
  UUID: string;
  MESH_ID: string | 0;
  MESH_PWD: string;
  MESH_UID: string;
  USING_HOME_NAME: string;
  USING_NAME: string;
  USING_PWD: string;
  USING_NET: string;
  HOME_MESH_LIST: HomeMesh[];
  NET_INDEX: number;
  /** 1 while joined, directly or through a gateway. */
  JOIN_MESH: number;
  /** 1 in the virtual experience. */
  MESH_DEMO: number;
  DEMO_NET_NAME: string;
  LATITUDE: number;
  LONGITUDE: number;

  // what a share code carried for a visitor
  VISITER_ROOMS: { roomId: number; name: string }[];
  VISITER_GROUPS: { groupId: number; name: string }[];
  VISITER_SCENES: SceneRecord[];
  VISITER_QUICK: VisitorQuick[];
  VISITER_AIR_SYSTEM: VisitorAirSystem[];

  // devices of the joined mesh
  ALL_DEVICES: BridgeDevice[];
  ALL_DEVICES_UNITS: DeviceUnitRecord[];
  ALL_DEVICES_NUM: number;
  OTA_DATA: FirmwareVersion[];
  BRIDGE_OTA_DATA: FirmwareVersion[];
  IS_OTA: boolean;
  APPERANCE: ProductInfo[];
  IS_SET_TIME_SWITCH: boolean;

  // busy state and long operations
  /** Overlay kind last announced; -1 none. */
  LOADING_TYPE: number;
  LOADING_TIME: number;
  LOADING_TIPS: string[];
  DELETE_ALL_TIME: number;
  IS_SCAN_DEVICE: boolean;
  IS_TEMP_SCAN: boolean;
  IS_ADD_SINGLE_DEVICE: boolean;
  ADD_SINGLE_BTADDR: string;
  /** Room of a running add-all pass; -1 none. */
  ADD_ALL_ROOM_ID: number;
  ADD_ALL_ROOM_NAME: string;
  ADD_ALL_DEVICE_NO_NUM: number;
  DELETE_BTADDR: string;
  DELETE_ALL_BTADDR: string[];
  REPLACE_BTADDR: string;

  // home gateway
  HOMEKIT_IP: string;
  HOMEKIT_BTADDR: string;
  WIFI_GATE_WAY_BTADDR: string;
  IS_FIRST_JOIN_SYNC_GATEWAY: boolean;

  // gestures, addressing, hand-over between screens
  SLIDER_IS_MOVE: boolean;
  LAST_TOUCH_TIME: number;
  IS_CONTROL_BTADDR: boolean;
  SELECT_TYPE: string;
  LIGHT_ROOM_ID: number;
  NEXT_APP_STATE: string;
  LOG_TOPIC: string;
  VERSION: number;
  PRE_CONFIG: string;
}

/** The busy overlay's texts by index, in the current language. */
export function loadingTips(): string[] {
  return ([
    'modal_txt11', 'loading_tip1', 'loading_tip2', 'loading_tip3', 'loading_tip4', 'loading_tip5', 'loading_tip6',
    'add_single_device_tips1', 'gonfiguration_migration_tips', 'scan_device_by_qr_tips6', 'lamp_found_tips2',
  ] as const).map(key => MessageCatalog.t(key));
}

export function initialState(): AppState {
  return {
    SKYFERN_ID: ConfigStore.getValue('token') || '',
    LOGIN_STATUS: 0,
    AUTHORITY: ConfigStore.getValue('customer'),
    NETWORK_ERROR: 0,
    HOME_LIST: [],
    IS_HOME_LOCK: true,
    LOCK_UID: '',
    PHONE_IMEI: '',

    UUID: '',
    MESH_ID: '',
    MESH_PWD: '',
    MESH_UID: '',
    USING_HOME_NAME: '',
    USING_NAME: '',
    USING_PWD: '',
    USING_NET: '',
    HOME_MESH_LIST: [],
    NET_INDEX: 0,
    JOIN_MESH: 0,
    MESH_DEMO: 0,
    DEMO_NET_NAME: MessageCatalog.t('vr_demo'),
    LATITUDE: 0,
    LONGITUDE: 0,

    VISITER_ROOMS: [],
    VISITER_GROUPS: [],
    VISITER_SCENES: [],
    VISITER_QUICK: [],
    VISITER_AIR_SYSTEM: [],

    ALL_DEVICES: [],
    ALL_DEVICES_UNITS: [],
    ALL_DEVICES_NUM: 0,
    OTA_DATA: [],
    BRIDGE_OTA_DATA: [],
    IS_OTA: false,
    APPERANCE: builtInCatalogue(),
    IS_SET_TIME_SWITCH: false,

    LOADING_TYPE: 0,
    LOADING_TIME: 5000,
    LOADING_TIPS: loadingTips(),
    DELETE_ALL_TIME: 5000,
    IS_SCAN_DEVICE: false,
    IS_TEMP_SCAN: false,
    IS_ADD_SINGLE_DEVICE: false,
    ADD_SINGLE_BTADDR: '',
    ADD_ALL_ROOM_ID: -1,
    ADD_ALL_ROOM_NAME: '',
    ADD_ALL_DEVICE_NO_NUM: 0,
    DELETE_BTADDR: '',
    DELETE_ALL_BTADDR: [],
    REPLACE_BTADDR: '',

    HOMEKIT_IP: '',
    HOMEKIT_BTADDR: '',
    WIFI_GATE_WAY_BTADDR: '',
    IS_FIRST_JOIN_SYNC_GATEWAY: false,

    SLIDER_IS_MOVE: false,
    LAST_TOUCH_TIME: 0,
    IS_CONTROL_BTADDR: true,
    SELECT_TYPE: 'light',
    LIGHT_ROOM_ID: 0,
    NEXT_APP_STATE: '',
    LOG_TOPIC: 'app2manager/debugLog/',
    VERSION: 0,
    PRE_CONFIG: '',
  };
}
