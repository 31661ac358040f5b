import type { HomeMesh } from './AppGlobals';
import { emitter } from './emitter';
import type { AirUnit } from './types/air';
import type { GatewayScenes } from './types/gateway';
import type { HomeAirSystem, HomeNetItem, QuickOperationItem, SceneTile } from './types/home';
import type { DeviceUnitRecord, GroupView, ListedUnit, MeshGroupName, StatusMap, UnitView } from './types/mesh';
import type { GatewayHttpReply, HomeEventRecord } from './types/remote';
import type { ReplySource, VendorEvents } from './types/vendor';

/** Every app-wide event, declared once with its payload. */
export interface AppEvents extends VendorEvents {
  // busy state, reachability, session
  /** Busy overlay kind; -1 hides it. */
  loading: number;
  /** 0: the cloud answers; 1: it does not. */
  network_error: number;
  /** The cloud broker is not reachable; the account's services may still be. */
  broker_lost: unknown;
  /** The cloud broker is reachable again, and so is the internet. */
  broker_back: unknown;
  token_out_time: unknown;
  check_net: unknown;
  home_list: number;
  /** The local home document was replaced by the server's. */
  sync_server_data: number;
  /** The home gateway's answer that came through the cloud broker. */
  mqtt_server_data: GatewayHttpReply;
  /** Another client changed a record of the home on the server. */
  push_emitter: HomeEventRecord;
  /** The phone's Bluetooth is off, and there is no other transport to the mesh. */
  ble_modal: number;
  /** 1: a home gateway was added. */
  add_homeKit: number;
  /** Starts a new search for gateways on the LAN. */
  search_dnssd: unknown;
  /** 1: the mesh is reachable, by any transport; 0: it is not. */
  mesh_status: number;

  /** Bytes of the setting that was just sent to a sensor, starting with the sub-operation. */
  change_sensor_constant_illumination: number[];

  // frame and language
  setLanguage: number;
  /** Moves every slider on the screen to this share of its `max`. */
  changeProcess: number;
  /** Tab to select, 1 to 5. */
  tab: number;
  custom_tab_bar: number;
  is_ota: boolean;
  /** The app's own version. */
  app_version: string;
  /** 1: all permissions are given. */
  request_permissions: number;
  /** 1: the system is about to ask for permissions. */
  requst_permission: number;
  /** Re-renders an expandable list after a change that its data don't show, such as check marks. */
  fresh_expandable_list: number;

  /** Devices with a load fault, and the room on the lights tab that shows them. */
  hard_fault_info: { roomId: number; roomName: string; data: { btAddr: string; timeStamp: number; group: number[]; num: number }[] };

  /** The product catalogue lacks what a device reports, or was written by an older app. */
  catalogue_wanted: 1;
  /** The cloud may lack records of a device that was just added. */
  records_wanted: 1;

  // home and mesh
  /** What changed in the current home: a `HomeChange`. */
  create: number;
  get_gate_way_btAddr: number;
  /** A device has moved to another mesh (status 0), or has rejected that. */
  change_mesh_info: { status: number; addr: string };
  get_battery_status: ReplySource & { batteryPercent: number };
  /** 1: the device list was rebuilt; else the states that came in. */
  devices_change: 1 | StatusMap;
  /** A device that is in no mesh yet. */
  scan_data: FoundDeviceView;
  /** Phase of the ping of all devices: 0 while they answer, 1 at its end. */
  ping_load: number;
  /** Opens the tab that adds devices of this kind, in the room that was shown before. */
  add_device_room: { groupId: number; apperanceType: string };
  /** Begins to add a climate panel. */
  add_air_hvac: unknown;
  /** Address text of the device that was just added; "0" when that failed. */
  add_single_device: string;
  /** New firmware over the direct link: `OTA_STATUS_PROGRESS` while data flows, then `OTA_STATUS_OK` or the reason of a failure. */
  ota_progress: { status: number; percent: number };
  /** One device has answered while many are being deleted. */
  delete_all_device: ReplySource & { status: number };
  /** 1: a device restarts with new firmware, so its settings page closes. */
  gate_way_ota: number;
  /** 1: the driver whose settings are open now runs as another product, so its old power range is invalid. */
  reset_model_power: 1;
  device_name_changed: ReplySource & { status: number };
  /** The fade time that a lamp reported. */
  light_transition_time: ReplySource & { status: number; time: number };
  /** 1: devices are still being added, and the user may stop that. */
  show_add_all_devices_tips: number;
  /** 1: a mesh is being joined; 0: the list that led there is closed. */
  add_mesh: number;
  update_mesh_name: string;
  delete_home: unknown;
  /** Id of a mesh that was removed from the home. */
  delete_net: string | number;
  /** A member of a home was changed, added or removed. */
  update_member: unknown;
  /** A home was chosen: 0 from the list, where its owner is still to be looked up; 1 from its details. */
  home_manage_join: number;
  /** A provider opens a customer's home remotely; the payload names the screen that requests it. */
  remote_management: string;
  /** 1: the room or group was deleted; 0: it is still in use or could not be deleted. */
  delete_group: number;
  /** Ids of the scenes that the devices' present states match. */
  execute_scenes: number[];
  /** 0: tells a member without the necessary rights whom to ask. */
  show_modal_tips: number;

  // rooms and lists that the tabs show
  light_rooms: RoomTabList;
  /** Room that the scenes page shows. */
  change_room: number;
  change_light_room: RoomRef;
  change_curtain_room: RoomRef;
  /** The rooms were put in another order. */
  sort: number;
  /** Units of the demo home. */
  room_devices: UnitView[];
  groups_info: GroupView[];
  rooms_info: GroupView[];
  all_devices: ListedUnit[];
  /** Every device that the user has not hidden, gateways and panels included. */
  devices: ListedUnit[];
  gateWays: DeviceUnitRecord[];
  gateWays_paldrix: DeviceUnitRecord[];
  air_hvac: DeviceUnitRecord[];
  /** Names that the mesh keeps for rooms and groups. */
  group_names: MeshGroupName[];
  /** Address text of a device that has left the mesh or the home. */
  delete_device: string;
  /** The current home was removed elsewhere. */
  using_home_delete: number;

  // lists that were loaded again, after a change by another client or by this phone
  home_group: CloudChange;
  home_device: CloudChange;
  home_device_unit: CloudChange;
  home_device_unit_group: CloudChange;
  home_device_button: CloudChange;
  home_scene: CloudChange;
  home_air_system: HomeAirSystem[];
  home_air_system_devices: CloudChange;
  /** New states of air units, for the page above their list. */
  air_change: readonly AirUnit[];
  /** A unit has accepted the settings from its page. */
  update_air_setting: { unit: AirUnit; taken: Partial<AirUnit> };
  /** 1: a panel drives other air units now. */
  hvac_bind_iracc: 1;
  /** The phone's copy of the gateway's scenes was updated. */
  mesh_advance_scene_simple: string;
  mesh_advance_scene_detail: string;
  /** Id of a scene of the gateway that was changed or deleted here. */
  update_dynamic_scene: number;
  /** The gateway's scenes and timers after a change, or as they were if there was nothing to change. */
  gateway_scenes: GatewayScenes;
  /** The server has this phone's change of the gateway's scenes and timers. */
  update_timers: number;
  /** Id of a deleted scene whose timers were removed from the devices. */
  ended_timers: number;
  /** An air or bus gateway was saved. */
  update_gateway_info: unknown;
  /** A bus system was deleted. */
  delete_system: number;
  /** The areas of the home, as the server has them now. */
  home_mesh: { meshs: HomeMesh[] };

  // tiles of the home tab, and the picker of homes and networks
  quick_data: QuickOperationItem[];
  scene_data: SceneTile[];
  /** The same list for the scenes page, for a visitor. */
  scene_data_room: SceneTile[];
  home_data: HomeNetItem[];
  /** The home gateway's LAN address has become known. */
  gate_way_ip: number;
  /** The home gateway has stopped answering on the LAN. */
  gate_way_silent: string;
}

interface FoundDeviceView {
  /** Appearance number of its kind. */
  apperance: number;
  btAddr: string;
  cid: number;
  pid: number;
  level: number;
  rssi: number;
}

export interface RoomRef {
  groupId: number;
  name: string;
}

/** Three parallel lists; the all-devices room comes last. */
export interface RoomTabList {
  room: string[];
  ids: number[];
  data: RoomRef[];
}

export interface CloudChange {
  action?: string;
  resourceType?: string;
  bdAddr?: string;
  unit?: number;
  groupId?: number;
  [other: string]: unknown;
}

export type EventName = keyof AppEvents;

export const events = emitter<AppEvents>('event');
