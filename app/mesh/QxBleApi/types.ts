export type { BridgeEvents, BridgeEventName, FoundNode, HomekitAccessory, HomekitHome, ActiveLimit, ScheduleEntry, StepSetting } from './events';

/** Four bytes of a virtual address, or six of a Bluetooth address in reverse order. */
export type Address = readonly number[];
type Bytes = readonly number[];
type Flag = boolean | number;

/** Sunrise and sunset on 1 January, 21 June and 21 December, in minutes after midnight. */
export type SunTimesOfYear = [number, number, number, number, number, number];

/** Group ids, each followed by the group's new state. */
type GroupStates = readonly number[];

/**
 * Calls that send a frame into the mesh. Levels, hues and temperatures are 16-bit, -1 meaning full;
 * times are in milliseconds; the last argument is usually the acknowledgement type (`ACK_TYPE_…`).
 */
export interface MeshCalls extends ControlCalls, SceneCalls, ConfigurationCalls, SensorCalls, DayCalls, LinkCalls {
  pingDelay(address: Address, kind: number, delayMs: number): void;
  pingGroup(groupId: number): void;
  pingLowPower(address: Address): void;
  pingLowPowerAll(): void;
  phoneInMesh(address: Address, unit: number, seconds: number): void;
  apiGetFingerPrint(): void;
  storagePingCheck(): void;

  addSingleDevice(btAddr: string): void;
  addSingleDeviceLevel(btAddr: string, level: number): void;
  addAllDevice(): void;
  addAllDeviceStop(): void;
  deleteDevice(address: Address, unit: number, ack: number): void;
  exitDevice(address: Address): void;
  exitDeviceTouch(address: Address): void;
  resetDevice(address: Address): void;

  apiMeshSwitchPrepareRandom(): void;
  apiMeshSwitchPrepare(address: Address, meshId: string | number, password: string): void;
  apiMeshSwitchStart(address: Address, count: number, rssi: number): void;

  vendorSend(address: Address, unit: number, operation: number, data: Bytes): void;
  vendorSendGroup(groupId: number, operation: number, data: Bytes): void;
  vendorSendGroupsWithMac(groupIds: readonly number[], operation: number, data: Bytes): void;
}

interface ControlCalls {
  onoffSet(address: Address, unit: number, onOff: Flag, transition: number, delay: number, ack: number): void;
  onoffSetWithAuto(address: Address, unit: number, onOff: Flag, transition: number, delay: number, ack: number): void;
  onoffSetWithAutoGroup(groupId: number, onOff: Flag, transition: number, delay: number, ack: number): void;
  onoffSetWithGroups(address: Address, unit: number, onOff: Flag, transition: number, delay: number, ack: number, auto: boolean, groups: GroupStates): void;
  onoffSetGroupWithGroups(groupId: number, onOff: Flag, transition: number, delay: number, ack: number, auto: boolean, groups: GroupStates): void;
  levelSet(address: Address, unit: number, level: number, transition: number, delay: number, ack: number): void;
  levelSetGroup(groupId: number, level: number, transition: number, delay: number, ack: number): void;
  levelSetWithGroups(address: Address, unit: number, level: number, transition: number, delay: number, ack: number, groups: GroupStates): void;
  levelSetGroupWithGroups(groupId: number, level: number, transition: number, delay: number, ack: number, groups: GroupStates): void;
  ctlSet(address: Address, unit: number, level: number, temperature: number, deltaUv: number, transition: number, delay: number, ack: number): void;
  ctlSetGroup(groupId: number, level: number, temperature: number, deltaUv: number, transition: number, delay: number, ack: number): void;
  ctlTemperatureSetGroup(groupId: number, temperature: number, transition: number, delay: number, ack: number): void;
  hslSet(address: Address, unit: number, level: number, hue: number, saturation: number, ack: number): void;
  hslSetGroup(groupId: number, level: number, hue: number, saturation: number, ack: number): void;
  discoverableControl(address: Address, operation: number, data: Bytes | number): void;
}

interface SceneCalls {
  sceneAdd(address: Address, unit: number, sceneId: number, transition: number, delayTenths: number, ack: number): void;
  sceneAddGroup(groupId: number, sceneId: number, transition: number, delayTenths: number): void;
  sceneAddWithParameter(address: Address, unit: number, sceneId: number, functionId: number, parameter: Bytes, transition: number, delayTenths: number, ack: number): void;
  sceneAddWithParameterGroup(groupId: number, sceneId: number, functionId: number, parameter: Bytes, transition: number, delayTenths: number, ack: number): void;
  sceneDel(address: Address, unit: number, sceneId: number, ack: number): void;
  sceneDelGroup(sceneId: number, groupId: number): void;
  sceneRecall(address: Address, unit: number, sceneId: number, transition: number, delay: number, ack: number): void;
  sceneRecallAuto(address: Address, unit: number, sceneId: number, transition: number, delay: number, ack: number): void;
  sceneRecallWithGroups(address: Address, unit: number, sceneId: number, transition: number, delay: number, ack: number, auto: boolean, groups: GroupStates): void;
  sceneToggle(address: Address, unit: number, sceneId: number, transition: number, delay: number, ack: number): void;
  sceneRegGet(address: Address, unit: number): void;
  setSceneName(type: number, sceneId: number, name: string): void;
  advancedSceneGet(address: Address): void;
  advancedSceneGetChanged(address: Address): void;
  advancedSceneControl(address: Address, data: Bytes): void;
}

interface ConfigurationCalls {
  setGroups(address: Address, unit: number, groupIds: readonly number[]): void;
  addGroups(address: Address, unit: number, groupId: number): void;
  delGroups(address: Address, unit: number, groupId: number): void;
  delGroupsAll(meshId: string, unit: number, groupId: number): void;
  groupNameSetAll(groupId: number, version: number, name: string): void;
  meshNameSetAll(name: string): void;
  deviceNameSet(address: Address, name: string): void;
  getLumenoSwConfig(address: Address): void;
  sendDeviceConfigChanged(address: Address): void;
  setReconfigKeepSetting(address: Address): void;
  set3rdBtaddr(address: Address, oldAddress: Bytes, mode: number): void;
  setMeshRssi(address: Address, dBm: number): void;
  getMeshRssi(address: Address): void;

  // names stored in the mesh for all phones
  storeDeviceName(address: Address, btAddr: string, name: string): void;
  storeUnitName(address: Address, btAddr: string, unit: number, name: string): void;
  storeSwitchGroup(address: Address, btAddr: string, groupIds: readonly number[]): void;
  storeSwitchBtnName(address: Address, btAddr: string, button: number, name: string): void;
  setGroupName(type: number, groupId: number, name: string): void;
  setLowpowerDevice(type: number, btAddr: string, appId: number, major: number, minor: number, cid: number, pid: number, groupId: number, name: string): void;
  clearStoreDevice(btAddr: string): void;

  lightLevelRangeSet(address: Address, unit: number, min: number, max: number, ack: number): void;
  lightLevelRangeGet(address: Address, unit: number): void;
  lightDefaultTransitionTimeSet(address: Address, unit: number, time: number, ack: number): void;
  lightDefaultTransitionTimeSetGroup(groupId: number, time: number, ack: number): void;
  lightDefaultTransitionTimeGet(address: Address, unit: number): void;
  powerupStateSet(address: Address, unit: number, state: Bytes, ack: number): void;
  powerupStateSetGroup(groupId: number, state: Bytes, ack: number): void;
  powerupStateGet(address: Address, unit: number): void;
  lightModeControl(address: Address, type: number, modeId: number, ack: number): void;
  lightModeControlGroup(groupId: number, type: number, modeId: number, ack: number): void;
  lightModeStatusGet(address: Address): void;
  lightModeConfigSet(address: Address, index: number, start: number, steps: readonly string[], ack: number): void;
  lightModeConfigMixSet(address: Address, start: number, count: number, configurations: Bytes, ack: number): void;
  getStatusChangeHistory(address: Address): void;

  getIpInfo(address: Address): void;
  getIpSetting(address: Address): void;
  setIpDHCP(address: Address, mode: number): void;
  setIpStatic(address: Address, numbers: readonly number[], mode: number): void;
  getBattery(address: Address): void;
  lowPowerGoSleep(address: Address, seconds: number): void;
}

interface SensorCalls {
  sensorSettingGet(address: Address, unit: number, property: number): void;
  sensorSettingSensitivitySet(address: Address, unit: number, property: number, sensitivity: number, ack: number): void;
  sensorSettingOnoffSet(address: Address, unit: number, property: number, onOff: number, ack: number): void;
  sensorDataGet(address: Address, unit: number, property: number): void;
  sensorMotionStepSettingGet(address: Address, unit: number): void;
  sensorMotionStepSettingGetGroup(groupId: number): void;
  sensorMotionStepSettingSet(address: Address, unit: number, mode: number, step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number, step2Time: number, step2Level: number, finalLevel: number, offDuration: number, ack: number): void;
  sensorMotionStepSettingSetGroup(groupId: number, mode: number, step1Time: number, func: number, step1Level: number, step1Para1: number, step1Para2: number, step2Time: number, step2Level: number, finalLevel: number, offDuration: number, ack: number): void;
  sensorMotionActiveLimitGet(address: Address, unit: number): void;
  sensorMotionActiveLimitAdd(address: Address, unit: number, type: number, luxLimit: number, sensor: Address, startHour: number, startMinute: number, endHour: number, endMinute: number, ack: number): void;
  sensorMotionActiveLimitAddGroup(groupId: number, type: number, luxLimit: number, sensor: Address, startHour: number, startMinute: number, endHour: number, endMinute: number, ack: number): void;
  sensorMotionActiveLimitDel(address: Address, unit: number, sensor: Address, limitId: number, ack: number): void;
  sensorMotionActiveLimitDelGroup(groupId: number, sensor: Address, limitId: number, ack: number): void;
  clientControlTargetGet(address: Address, unit: number): void;
  clientControlTargetSet(address: Address, unit: number, type: number, target: Bytes, ack: number): void;
}

/** Clocks, timers and daylight. */
interface DayCalls {
  timeSet(address: Address, unit: number, year: number, month: number, day: number, hour: number, minute: number, second: number, weekday: number, zoneHours: number, ack: number): void;
  timeGet(address: Address, unit: number): void;
  scheduleGet(address: Address, unit: number): void;
  scheduleSet(address: Address, unit: number, id: number, enabled: number, type: number, weekdays: number, hour: number, minute: number, targetType: number, target: Bytes, control: number, para: number, transition: number, ack: number): void;
  scheduleDel(address: Address, unit: number, id: number, ack: number): void;
  scheduleOnoff(address: Address, unit: number, id: number, enabled: number, ack: number): void;
  dynamicSet(address: Address, unit: number, isOff: boolean, isOpen: number, clock: number, ...times: [...SunTimesOfYear, ack: number]): void;
  dynamicSetGroup(groupId: number, isOff: boolean, isOpen: number, clock: number, ...times: [...SunTimesOfYear, ack: number]): void;
  dynamicGet(address: Address, unit: number): void;
  dynamicFastSet(address: Address, unit: number, on: number, ack: number): void;
  dynamicFastSetGroup(groupId: number, on: number, ack: number): void;
  dynamicDayNightSet(address: Address, unit: number, ...times: [...SunTimesOfYear, ack: number]): void;
  dynamicDayNightSetGroup(groupId: number, ...times: [...SunTimesOfYear, ack: number]): void;
  /** `points` are JSON strings. */
  astroRegSet(address: Address, unit: number, points: readonly string[], ack: number): void;
  astroRegSetGroup(groupId: number, points: readonly string[], ack: number): void;
  astroRegGet(address: Address, unit: number, index: number): void;
}

/** Firmware, and the direct link to one device. */
interface LinkCalls {
  otaUpdate(folder: string, file: string, deviceCount: number): void;
  connect(address: string | Bytes, tag: string): void;
  /** Returns 0 if the write was accepted. */
  sendPacket(packet: Bytes, offset: number, withResponse: boolean, service: string, characteristic: string): number;
  readChar(service: string, characteristic: string): void;
}

/** Calls that send no frame into a mesh: the phone's own stack, the bridge's cache, its scans, and bus gateways. */
export interface PhoneCalls extends StackCalls, CacheCalls, PlatformCalls, BusCalls {}

/** Bus systems belong to no home, so they also work in the virtual experience. */
interface BusCalls {
  startSocket(address: string, port: number): void;
  /** Sends to the gateway named in the frame. */
  send(frame: Bytes): void;
  closeSocket(): void;
}

interface StackCalls {
  qxBleInit(): void;
  qxRCTReady(): void;
  setlibClearList(isOn: boolean): void;
  attrbutesManagementEnable(isOn: boolean): void;
  storageEnable(homeUid: string, isOn: boolean): void;
  API_register_mesh_data_channel(channel: number): void;

  switchNet(meshId: string, password: string, name: string, byBluetooth: boolean): void;
  exitNet(): void;
  joinNet(): void;
  /** Selects a mesh without joining it. */
  API_set_mesh_info(meshId: string, password: string, name: string, isOn: boolean): void;
  setMultiGatewayMeshID(meshIds: readonly string[]): void;
  setDataTransmitByBLE(byBluetooth: boolean): void;
  setDataTransmitMeshID(meshId: string): void;
  setPhoneVAddr(address: Address): void;
  setDeviceNum(count: number): void;
  appLayerRecvData(frame: Bytes): void;
  appLayerRecvDataMeshId(frame: Bytes, meshId: string): void;
  setFingerEnable(isOn: number): void;
  useSyncCmd(isOn: boolean): void;
  setRealMtu(mtu: number): void;
  setOtaPreRetransmitSeq(sequence: number): void;

  scanDevice(): void;
  scanStopDevice(): void;
  API_scan_discoverable_dev(isOn: boolean): void;
  scanNet(): void;
  /** `reason`: 1 when the app is about to switch homes, else 0. */
  stopScanNet(reason: number): void;
  scanMeshDevies(isOn: number): void;
  stopAdvertise(): void;
  disconnect(btAddr: string): void;
  requestConnectionPriority(level: number): void;
  setTouchAddr(btAddr: string): void;
}

interface CacheCalls {
  allDevices(): void;
  allDevicesStatus(): void;
  allDevicesGroup(): void;
  API_clear_list(): void;
  removeDevice(btAddrs: readonly string[]): void;
  setDeviceHsl(btAddr: string, unit: number, level: number, hue: number, saturation: number): void;
  setDeviceCtl(btAddr: string, unit: number, level: number, temperature: number, deltaUv: number): void;
  setDeviceLevel(btAddr: string, unit: number, level: number): void;
  setDeviceOnOff(btAddr: string, unit: number, onOff: number): void;
  setDeviceSceneToggle(btAddr: string, unit: number, sceneId: number): void;
  getDeviceSceneToggle(btAddr: string, unit: number): number;
  setGroupOnoff(groupId: number, onOff: number): void;
  getVirtualAddr(btAddr: string): number[];
  /** The device's record as JSON; empty if the bridge has none. */
  getDeviceBean(btAddr: string): string;

  groupNameManagementGet(meshId: string): void;
  initMeshGroupNameInfo(meshId: string, groups: readonly { groupId: number; version: number; name: string }[]): void;
  clearMeshGroupNameInfo(meshId: string): void;
  clearFingerPrint(meshId: string): void;
  startGroupNameUpdate(): void;
  getCurrentGroupNameVersion(groupId: number): number;
  getNextGroupNameVersion(groupId: number): number;
}

interface PlatformCalls {
  getVersion(): void;
  goToMarket(url: string, platform: string): void;
  saveJoinMethod(method: number): void;
  logLocal(isLocal: boolean): void;
  qxTest(tag: string, line: string): void;
  uploadLog(): void;
  startDefaultScanMode(): void;
  isAvilible(...values: unknown[]): boolean;
  getPhoneMac(): string;
  /** Usage statistics, only after the user's consent. */
  initAnalytics(): void;
  /** Opens the app's page in the phone's settings. */
  toAppSetting(): void;

  startSTNFC(): boolean;
  readCurrent(isOn: boolean): void;
  writeCurrent(isOn: boolean, dutyCycle: number): void;

  /** 0 if the user has granted access. */
  homekitAuth(): number;
  allHomes(isOn: boolean): void;
  allRooms(home: string, isOn: boolean): void;
  openHomeApp(): void;
  addAccessory(home: string): void;
  renameAccessory(home: string, room: string, name: string, uuid: string): void;
  assignAccessory(home: string, room: string, name: string, uuid: string): void;
  removeAccessory(home: string, room: string, name: string, uuid: string): void;
}

export interface BridgeCalls extends MeshCalls, PhoneCalls {}

export type CallName = keyof BridgeCalls;

/** Implementation behind `QxBleApi`: the native module, the link to the simulated installation, or a stub. */
export interface Bridge {
  call(name: CallName, values: readonly unknown[]): unknown;
  /** Subscribes to this event. */
  hear?(name: string): void;
}

/** The bridge passes its events to `deliver`. */
export type MakeBridge = (deliver: (event: string, payload?: unknown) => void) => Bridge;
