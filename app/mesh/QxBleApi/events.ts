import type { BridgeDevice, StatusMap } from '../../core/types/mesh';
import type { ReplySource, VendorReply } from '../../core/types/vendor';

/** Events that the mesh bridge reports, with the payloads that handlers receive. */
export interface BridgeEvents extends MeshNetworkEvents, DeviceEvents, SettingEvents, LinkEvents, PhoneEvents, HomekitEvents {}

/** 0 means success, any other value an error. */
interface Done {
  status: number;
}

interface UnitSource extends ReplySource {
  unitIndex: number;
}

/** Raw mesh values. */
interface UnitStatus extends UnitSource {
  onoff: number;
  level: number;
  temperature: number;
  hue: number;
  saturation: number;
}

export interface FoundNode {
  btAddr: string;
  homeid: string;
  meshNum: number;
  rssi: number;
  name: string;
  linkDownFlag: number;
  rebootFlag: number;
  /** iOS only: identifies the device when connecting. */
  uuid?: string;
}

export interface FoundDevice {
  productId: number;
  companyId: number;
  btAddr: string;
  /** How to add the device: 2 means with `addSingleDeviceLevel`. */
  level: number;
  rssi: number;
}

interface MeshNetworkEvents {
  /** A `MeshState`. */
  onMeshStatus: number;
  deviceNum: number;
  /** Number of devices that have answered the current ping. */
  pingNum: number;
  /** Phase of the ping of all devices. */
  load: number;
  onFingerPrintStatus: string;
  allDevices: BridgeDevice[];
  allDevicesStatus: StatusMap;
  allDevicesGroup: Record<string, { unit: number; groups: number[] }[]>;
  /** JSON text of `{groupList: [{groupId, name}]}`, or "null". */
  groupNameManagementGet: string;
  onGroupManagementStatusChanged: number;
  onMeshSwitchResult: Done & { addr: string };
  onMeshNameChanged: Done & { name: string };
  /** The mesh ids are decimal and may lack leading zeros. */
  onHomeidFound: { homeid: string; name: string; centralAddr?: string }[];
  onHomeidDeviceFound: { btAddr: string; rssi: number };
  onMeshDeviceFound: FoundNode[];
  onDiscoverableDeviceFound: FoundDevice;
  onSettingRssiGot: { mac: string; setting_rssi: number };
  /** A frame for the app to forward, while the bridge doesn't send over Bluetooth itself. */
  onDataGenerated: { uuid: string; data: number[] };
  onServiceConnected: undefined;
  /** "on" or "off": Bluetooth state of a simulated phone. Real phones report it through a separate service. */
  bluetoothState: string;
  /** 1: the app must find a route to the home gateway again. */
  remote_relogin: number;
  /** Another home was selected outside the app's own screens. */
  switch_home: { uuid: string; netId: string; pwd: string; name: string; netName: string };
  /** A new scene was requested outside the app's own screens. */
  add_scene: unknown;
}

interface DeviceEvents {
  onDeviceAddStatus: Done & { addr: string };
  onDeviceExited: ReplySource;
  onDeviceDeleted: ReplySource & Done;
  onDeviceNameChanged: ReplySource & Done;
  /** Address bytes of the device, reversed. */
  onDeviceConfigChanged: number[];
  onLowPowerDeviceFound: { btAddr: string; appid: number; verMajor: number; verMinor: number };
  onBatteryStatus: ReplySource & { batteryPercent: number };
  onOnoffStatus: UnitStatus;
  onLevelStatus: UnitStatus;
  onCTLStatus: UnitStatus;
  onHSLStatus: UnitStatus;
  /** `unitInfoList[i]` describes unit i. */
  onGroupStatus: Done & { groupId: number; deviceBean?: { btAddrStr: string; unitInfoList: { groupList: number[] }[] } };
  onAutoOn: { countrolType: number; target: number[] };
  onAutoOnCheckDynamic: { countrolType: number; target: number[] };
  onSceneRecallStatus: ReplySource & { sceneId: number; unitIndex?: number };
  onSceneToggleStatus: { sceneId: number };
  onSceneOff: ReplySource & { sceneId: number };
  onSceneRegStatus: UnitSource & { sceneList: number[] };
  onSceneRegStoreStatus: UnitSource & Done;
  onSceneRegDeleteStatus: UnitSource & Done;
  /** Ids of the running dynamic scenes, four bytes each, little-endian. */
  onAdvancedSceneStatus: ReplySource & { data: number[] };
  onAdvancedSceneChanged: unknown;
  onVendorDataReceived: VendorReply;
}

export interface StepSetting {
  enable: number;
  /** In seconds, like `offDuration`. */
  step1Time: number;
  step1Level: number;
  step1Para1: number;
  step1Para2: number;
  /** Light function id; the misspelling is the bridge's. */
  funcion: number;
  finalLevel: number;
  offDuration: number;
}

export interface ActiveLimit {
  /** Address bytes of the sensor, reversed. */
  mac: number[];
  /** High four bits: sensor unit. Low four bits: time type. */
  type: number;
  luxLimit: number;
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
}

export interface ScheduleEntry {
  /** 0 for an empty slot. */
  scheduleType: number;
  controlTargetType: number;
  controlTarget: number[];
  action: number;
  /** 1 if enabled. */
  onoff: number;
  /** Bit d stands for weekday d, 0 being Sunday. */
  dayOfWeek: number;
  hour: number;
  minute: number;
  actionPara: number;
  actionTransitionTime: number;
}

interface SettingEvents {
  /** Doesn't say which device sent it. */
  onSensorSettingChanged: { sensorProperty: number; onoff: number; sensitivity: number };
  onSensorDataReceived: ReplySource & { sensorProperty: number; data: number[] };
  onSensorMotionStepSettingChanged: UnitSource & StepSetting;
  /** Entries are present only if the low byte of `status` is 254. The same holds for `controlTarget` below. */
  onSensorMotionActiveLimit: ReplySource & { status: number; limits: ActiveLimit[] };
  onClientControlTargetStatus: ReplySource & { status: number; controlType: number; controlTarget: number[] };
  onTimeStatus: { year: number; month: number; day: number; hour: number; minute: number; runningSecond: number };
  /** `status` is 0 after a write; after a read its low byte is 254. */
  onDynamicStatus: UnitSource & Done & { enable: number };
  onAstroRegStatus: UnitSource & Done & { astroList: { offsetMinute: number; funcPara: number[] }[] };
  /** `part` 0 holds slots 0 to 9, `part` 1 those from 10 up. */
  onScheduleList: { part: number; scheduleList: ScheduleEntry[] };
  onLightnessRangeChanged: ReplySource & { min: number; max: number };
  onLightDefaultTransitionTimeChanged: ReplySource & Done & { time: number };
  onPowerupStateChanged: ReplySource & { data: number[] };
  onLightModeRunningStatus: { running: number; index: number };
  onStatusChangeHistory: { changeHistory: { addr: number[]; utcTime: number; opcode: number; value: number }[] };
  onIpCurrentGet: ReplySource & { ip: number[] };
  onIpSettingGet: ReplySource & { ip: number[] };
  onIpSetStatus: ReplySource & Done;
  on3rdBtAddrStatus: unknown;
  onReconfigKeepSettingStatus: ReplySource;
}

/** Firmware channels and the direct link to one device. */
interface LinkEvents {
  onOtaStatus: Done & { percent: number };
  onChannelDataReceived: { channel: number; [other: string]: unknown };
  onDeviceStatusChanged: Done & { addr?: string; vBtAddr?: string; [other: string]: unknown };
  onTouchStatus: Done & Record<string, unknown>;
  onMtuChanged: number;
  onCharFound: { read: string[]; write: string[] };
  onCharRead: { uuid: string; data: number[] };
  onDataReceived: { uuid: string; data: number[] };
  onDataSent: { uuid: string; data: number[] };
  /** Address of the bus gateway; `onSocket` carries the received bytes as a hex string. */
  onSocketSuccess: string;
  onSocketFail: string;
  onSocket: string;
}

interface PhoneEvents {
  version: string;
  permissions: unknown;
  permissionFail: unknown;
  /** 1 if the log was sent. */
  uploadLog: number;
  dowanloadApk: { state: number; progress: number };
  /** The scanned text, except "stopScan", which is not a code. */
  onScanData: string;
  onQxLogData: string;
  onTagDiscoveryCompleted: Done & { error: string };
  onReadCurrentPwmConfiguration: Done & { pwm1DutyCycle: number };
  onWritePwmConfiguration: Done;
}

export interface HomekitHome {
  uuid: string;
  name: string;
  primary: boolean;
  rooms: { name: string }[];
}

export interface HomekitAccessory {
  name: string;
  /** False for the gateway itself. */
  bridged: boolean;
  btAddr: string;
  serialNum?: string;
  uuid: string;
  reachable: boolean;
  [other: string]: unknown;
}

interface HomekitEvents {
  onHomekitAllHomes: HomekitHome[];
  onHomekitAllRooms: { rooms: { name: string; accessories: HomekitAccessory[] }[] };
  onHomekitAddHome: Done;
  onHomekitRemoveHome: Done;
  onHomekitHomeNameChanaged: Done;
  onHomekitAddRoom: Done;
  onHomekitRemoveRoom: Done;
  onHomekitRoomNameChanged: Done;
  onHomekitAddAccessory: Done & { bridged: boolean; btAddr: string };
  onHomekitRemoveAccessory: Done;
  onHomekitAccessoryStatusChanged: Done;
  onHomekitAccessoryRoomChanged: Done;
  onHomekitAccessoryNameChanged: Done;
}

export type BridgeEventName = keyof BridgeEvents;
