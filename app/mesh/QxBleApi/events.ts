import type { BridgeDevice, StatusMap } from '../../core/types/mesh';
import type { ReplySource, VendorReply } from '../../core/types/vendor';

/** What the bridge reports, each event once with its payload as handlers get it. */
export interface BridgeEvents extends MeshNetworkEvents, DeviceEvents, SettingEvents, LinkEvents, PhoneEvents, HomekitEvents {}

/** 0 done, any other value an error. */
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
  /** iOS: what a connection names the device by. */
  uuid?: string;
}

export interface FoundDevice {
  productId: number;
  companyId: number;
  btAddr: string;
  /** How to add it: 2 through `addSingleDeviceLevel`. */
  level: number;
  rssi: number;
}

interface MeshNetworkEvents {
  /** A `MeshState`. */
  onMeshStatus: number;
  deviceNum: number;
  /** Devices that have answered the running ping. */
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
  /** A frame that the app is to carry, while the bridge does not send by Bluetooth itself. */
  onDataGenerated: { uuid: string; data: number[] };
  onServiceConnected: undefined;
  /** "on" or "off": the Bluetooth adapter of a simulated phone; real ones have a service of their own for it. */
  bluetoothState: string;
  /** 1: the way to the home gateway is to be found again. */
  remote_relogin: number;
  /** Another home was chosen outside the app's own screens. */
  switch_home: { uuid: string; netId: string; pwd: string; name: string; netName: string };
  /** A new scene is wished for, outside the app's own screens. */
  add_scene: unknown;
}

interface DeviceEvents {
  onDeviceAddStatus: Done & { addr: string };
  onDeviceExited: ReplySource;
  onDeviceDeleted: ReplySource & Done;
  onDeviceNameChanged: ReplySource & Done;
  /** Reversed address bytes of the device. */
  onDeviceConfigChanged: number[];
  onLowPowerDeviceFound: { btAddr: string; appid: number; verMajor: number; verMinor: number };
  onBatteryStatus: ReplySource & { batteryPercent: number };
  onOnoffStatus: UnitStatus;
  onLevelStatus: UnitStatus;
  onCTLStatus: UnitStatus;
  onHSLStatus: UnitStatus;
  /** Entry i of `unitInfoList` is unit i. */
  onGroupStatus: Done & { groupId: number; deviceBean?: { btAddrStr: string; unitInfoList: { groupList: number[] }[] } };
  onAutoOn: { countrolType: number; target: number[] };
  onAutoOnCheckDynamic: { countrolType: number; target: number[] };
  onSceneRecallStatus: ReplySource & { sceneId: number; unitIndex?: number };
  onSceneToggleStatus: { sceneId: number };
  onSceneOff: ReplySource & { sceneId: number };
  onSceneRegStatus: UnitSource & { sceneList: number[] };
  onSceneRegStoreStatus: UnitSource & Done;
  onSceneRegDeleteStatus: UnitSource & Done;
  /** Ids of the running dynamic scenes, four bytes each, low byte first. */
  onAdvancedSceneStatus: ReplySource & { data: number[] };
  onAdvancedSceneChanged: unknown;
  onVendorDataReceived: VendorReply;
}

export interface StepSetting {
  enable: number;
  /** Seconds, as is `offDuration`. */
  step1Time: number;
  step1Level: number;
  step1Para1: number;
  step1Para2: number;
  /** Light function; the bridge spells it so. */
  funcion: number;
  finalLevel: number;
  offDuration: number;
}

export interface ActiveLimit {
  /** Reversed address of the sensor. */
  mac: number[];
  /** Sensor unit in the high four bits, time type in the low four. */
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
  /** 1 enabled. */
  onoff: number;
  /** Bit d for weekday d, 0 being Sunday. */
  dayOfWeek: number;
  hour: number;
  minute: number;
  actionPara: number;
  actionTransitionTime: number;
}

interface SettingEvents {
  /** Carries no sender. */
  onSensorSettingChanged: { sensorProperty: number; onoff: number; sensitivity: number };
  onSensorDataReceived: ReplySource & { sensorProperty: number; data: number[] };
  onSensorMotionStepSettingChanged: UnitSource & StepSetting;
  /** Entries follow when the low byte of `status` is 254; so does the target below. */
  onSensorMotionActiveLimit: ReplySource & { status: number; limits: ActiveLimit[] };
  onClientControlTargetStatus: ReplySource & { status: number; controlType: number; controlTarget: number[] };
  onTimeStatus: { year: number; month: number; day: number; hour: number; minute: number; runningSecond: number };
  /** `status` is 0 after a write; after a question its low byte is 254. */
  onDynamicStatus: UnitSource & Done & { enable: number };
  onAstroRegStatus: UnitSource & Done & { astroList: { offsetMinute: number; funcPara: number[] }[] };
  /** Part 0 holds the slots 0 to 9, part 1 those from 10 up. */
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
  /** Address text of the bus gateway; `onSocket` holds the received bytes as hexadecimal text. */
  onSocketSuccess: string;
  onSocketFail: string;
  onSocket: string;
}

interface PhoneEvents {
  version: string;
  permissions: unknown;
  permissionFail: unknown;
  /** 1 sent. */
  uploadLog: number;
  dowanloadApk: { state: number; progress: number };
  /** Scanned text; "stopScan" is no code. */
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
