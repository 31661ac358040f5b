import { builtInCatalogue } from '../catalogue';
import { ConfigStore, storedText } from '../ConfigStore';
import { MessageCatalog } from '../MessageCatalog';
import type { HomeSummary, SceneRecord } from '../types/cloud';
import type { VisitorAirSystem, VisitorQuick } from '../types/home';
import type { BridgeDevice, DeviceUnitRecord } from '../types/mesh';

/**
 * The run-time fields of `AppGlobals`, grouped by lifetime. Code that changes a field with an event of its own must also emit
 * that event.
 */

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
  /** Its place among the areas of the home. */
  sort?: number;
}

/** The busy overlay's texts by index, in the current language. */
export function loadingTips(): string[] {
  return ([
    'modal_txt11', 'loading_tip1', 'loading_tip2', 'loading_tip3', 'loading_tip4', 'loading_tip5', 'loading_tip6',
    'add_single_device_tips1', 'gonfiguration_migration_tips', 'scan_device_by_qr_tips6', 'lamp_found_tips2',
  ] as const).map(key => MessageCatalog.t(key));
}

/** Fields that keep their values until the app closes. */
export const ofApp = () => ({
  // session and account
  /** Session token, encrypted. */
  SKYFERN_ID: storedText('token'),
  /** 0 not logged in, 1 in use without an account, 2 logged in. */
  LOGIN_STATUS: 0,
  /** Role in the current home; 0 while none is known. */
  AUTHORITY: ConfigStore.getValue('customer') as string | 0,
  /** 1 while the cloud does not answer. */
  NETWORK_ERROR: 0,
  HOME_LIST: [] as HomeSummary[],
  /** Name of the home that the user was removed from by someone else, until the home tab has shown it. */
  LOST_HOME: '',
  IS_HOME_LOCK: true,
  LOCK_UID: '',
  PHONE_IMEI: '',

  /** 1 in the virtual experience. */
  MESH_DEMO: 0,
  DEMO_NET_NAME: MessageCatalog.t('vr_demo'),
  /** Place of the current home in the local document of homes. */
  NET_INDEX: 0,
  APPERANCE: builtInCatalogue(),

  // busy state
  /** Overlay kind last announced; -1 none. */
  LOADING_TYPE: 0,
  LOADING_TIME: 5000,
  LOADING_TIPS: loadingTips(),
  /** A scan for networks runs. */
  IS_TEMP_SCAN: false,

  // gestures, addressing, hand-over between screens
  SLIDER_IS_MOVE: false,
  LAST_TOUCH_TIME: 0,
  IS_CONTROL_BTADDR: true,
  SELECT_TYPE: 'light',
  /** Light room that the tabs of lights and curtains show; 0 for all devices, and before the first choice. */
  LIGHT_ROOM_ID: 0,
  NEXT_APP_STATE: '',
  LOG_TOPIC: 'app2manager/debugLog/',
  VERSION: 0,
});

/** The current home and mesh. Set them first on entering one, before anything that is learnt about it. */
export const noCurrentHome = () => ({
  /** Uid of the current home; `DEMO_HOME_UID` in the virtual experience. */
  UUID: '',
  MESH_ID: '' as string | 0,
  MESH_PWD: '',
  MESH_UID: '',
  USING_HOME_NAME: '',
  USING_NAME: '',
  USING_PWD: '',
  USING_NET: '',
  HOME_MESH_LIST: [] as HomeMesh[],
  /** 1 while joined, directly or through a gateway. */
  JOIN_MESH: 0,
  /** The gateways that are bound to the home. */
  HOMEKIT_BTADDR: '',
  WIFI_GATE_WAY_BTADDR: '',

  // what a share code carried for a visitor
  VISITER_ROOMS: [] as { roomId: number; name: string }[],
  VISITER_GROUPS: [] as { groupId: number; name: string }[],
  VISITER_SCENES: [] as SceneRecord[],
  VISITER_QUICK: [] as VisitorQuick[],
  VISITER_AIR_SYSTEM: [] as VisitorAirSystem[],
});

export const ofHome = () => ({
  /** Coordinates of the home; 0 while unknown. */
  LATITUDE: 0,
  LONGITUDE: 0,
  /** The gateway's address on the LAN. */
  HOMEKIT_IP: '',
  /** The gateway's address is still to be learnt. */
  IS_FIRST_JOIN_SYNC_GATEWAY: false,
  /** The home's document as the server sent it, with the meshes' passwords. */
  PRE_CONFIG: '',
});

export const ofMesh = () => ({
  ALL_DEVICES: [] as BridgeDevice[],
  /** Records are replaced, never changed. */
  ALL_DEVICES_UNITS: [] as Readonly<DeviceUnitRecord>[],
  /** Number of devices at the last count of the mesh. */
  ALL_DEVICES_NUM: 0,
  OTA_DATA: [] as FirmwareVersion[],
  BRIDGE_OTA_DATA: [] as FirmwareVersion[],
  /** There is newer firmware for a device. */
  IS_OTA: false,
  /** A device has a clock. */
  IS_SET_TIME_SWITCH: false,

  // devices that are just being added, deleted or replaced
  IS_SCAN_DEVICE: false,
  IS_ADD_SINGLE_DEVICE: false,
  ADD_SINGLE_BTADDR: '',
  /** Room of a running add-all pass; -1 none. */
  ADD_ALL_ROOM_ID: -1,
  ADD_ALL_ROOM_NAME: '',
  ADD_ALL_DEVICE_NO_NUM: 0,
  DELETE_BTADDR: '',
  DELETE_ALL_BTADDR: [] as string[],
  DELETE_ALL_TIME: 5000,
  REPLACE_BTADDR: '',
});
