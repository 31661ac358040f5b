import type { DeviceKind } from '../deviceKinds';

/** Vendor messages of the mesh and what the app makes of them. Types only. */

/** A vendor message as the mesh bridge reports it. */
export interface VendorReply {
  /** Signed 16-bit. */
  opcode: number;
  data: number[];
  /** Six address bytes, least significant first, when `srcType` is 2; else a virtual address. */
  addr: number[];
  srcType: number;
}

/** The sender of a decoded reply. */
export type ReplySource = Pick<VendorReply, 'addr' | 'srcType'>;

/** A unit or a group that a button or sensor drives. */
export interface ButtonDeviceTarget {
  /** Address text of a unit, or the group id. */
  controlId: string | number;
  /** Unit number; 0 for a group. */
  index: number;
  isGroup: boolean;
  /** Empty on targets that a device reported, until they are matched with the home's. */
  apperanceType?: DeviceKind | 'scene';
  name?: string;
  pid?: number;
  cid?: number;
  appId?: number;
  /** Groups of the unit. */
  group?: number[];

  // what a custom button does with this target
  isHsl?: boolean;
  isCtl?: boolean;
  isLevel?: boolean;
  onOff?: boolean;
  /** Percent. */
  level?: number;
  /** 16-bit, as are the next three; -1 when the colour counts. */
  temperature?: number;
  hue?: number;
  saturation?: number;
  deltaUv?: number;
}

/** What a sensor drives. A scene has `apperanceType` "scene", its id in `controlId` and no light values. */
export interface SensorTarget extends ButtonDeviceTarget {
  /** Seconds until the sensor switches off. */
  step1Time?: number;
}

/** A scene that a custom button recalls. */
export interface ButtonSceneTarget {
  apperanceType: 'scene';
  sceneId: number;
  name: string;
  /** Milliseconds before the scene is recalled. */
  delayTime: number;
  /** 0 for the first scene of the pair, 1 for the second. */
  sort: number;
  roomId?: number;
}

/** One target of a button, a sensor action or an RS-485 event. */
export type ButtonTargetItem = ButtonDeviceTarget | ButtonSceneTarget;

/** One button's configuration as a panel reports it. */
export interface ButtonSetting {
  key: number;
  /** The button's number; -1 when it is unset. */
  btn: number;
  /** One of the `BTN_FUNC_…` numbers. */
  func: number;
  scene: number;
  per: number;
  opcode?: number;
  controlData?: ButtonTargetItem[];
  sceneAuto?: boolean;
  isClick?: boolean;
  isLongClick?: boolean;

  // only in the old table, where a button has one target
  isAck?: boolean;
  addrType?: number;
  addr?: string | number;
  index?: number;
}

type DecodedReply<Value> = ReplySource & Pick<VendorReply, 'opcode'> & Value;

/**
 * App events that carry what devices answered, whoever has asked. Most have no listener, and only complete the app's interface: pages
 * read settings with `ask`, which waits for one device.
 */
export interface VendorEvents {
  /** Every reply with the maker's own operation, after its specific event. */
  vendor_data_received: VendorReply;

  // buttons
  /** One button, or all of an old panel's. */
  get_button_setting: ReplySource & { buttonSetting: ButtonSetting[] };
  get_button_settings: ReplySource & { buttonSettings: ButtonSetting[] };
  /** One byte for each button; 255 without a configuration. */
  get_button_config: ReplySource & { config: number[] };
  /** Whether a device has accepted a button or sensor link. `isOwn`: this phone has written it. */
  button_setting_status: ReplySource & { status: number; isOwn: boolean };
  get_sensor_setting: VendorReply;

  // decoded settings
  /** Percent. */
  bg_normal_level: DecodedReply<{ level: number }>;
  /** Seconds. */
  motion_duration: DecodedReply<{ duration: number }>;
  switch_vibrate: DecodedReply<{ vibration: number }>;
  bg_time: DecodedReply<{ startHour: number; startMinute: number; endHour: number; endMinute: number }>;
  get_pwm_pid: DecodedReply<{ pid: number }>;
  get_current: DecodedReply<{ current: number }>;
  get_link_scene: DecodedReply<{ status: number; mode: number; sceneId: number }>;
  get_indicator_led: DecodedReply<{ status: number; onOff: number }>;
  aircondition_change: number;

  // passed on undecoded
  gate_way_setting: VendorReply;
  air_hvac_setting: VendorReply;
  welmora_setting: VendorReply;
  light_power_setting: VendorReply;
  ble_module_485: VendorReply;
  tesmire_mode_status: VendorReply;
  hard_fault: VendorReply;
  switch_lock_state: VendorReply;
  switch_lock_time: VendorReply;
  sw_led_color: VendorReply;
  light_pin_status: VendorReply;
  get_baud: VendorReply;
  get_light_freq: VendorReply;
  switch_bg_rgb: VendorReply;
  ruveriz_korrant_lux: VendorReply;
  music_scene: VendorReply;
  music_play_status: VendorReply;
  music_volume: VendorReply;
  music_controller_info: VendorReply;
  septum_sensor_setting: VendorReply;
  ambrel24g_sensor_setting: VendorReply;
  switch_vq_rgb: VendorReply;
  sensor_constant_illumination_mode: VendorReply;
  low_power_operating_status: VendorReply;
  roller_shutter_with_angle_calibration_value: VendorReply;
  sensor_record: VendorReply;
  kestova_info: VendorReply;
}
