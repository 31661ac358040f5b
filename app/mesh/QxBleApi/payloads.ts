import { log } from '../../core/log';
import { anything, byName, fromJson, key, list, maybe, number, numberKey, numbers, listByIndex, record, text, type Shape } from '../../core/shape';
import type { BridgeDevice, UnitInfo, UnitReport } from '../../core/types/mesh';
import { str2BtAddr } from '../BleUtil/addresses';
import type { BridgeEventName, BridgeEvents } from './events';

const source = { addr: numbers, srcType: number };
const ofUnit = { ...source, unitIndex: number };
const status = record<{ status: number }>({ status: number });
const answer = record<BridgeEvents['onDeviceDeleted']>({ ...source, status: number });
const unitAnswer = record<BridgeEvents['onSceneRegStoreStatus']>({ ...ofUnit, status: number });
const unitStatus = record<BridgeEvents['onOnoffStatus']>({ ...ofUnit, onoff: number, level: number, temperature: number, hue: number, saturation: number });
const packet = record<BridgeEvents['onDataReceived']>({ uuid: text, data: numbers });
const turnedOn = record<BridgeEvents['onAutoOn']>({ countrolType: number, target: numbers });

/** Apple Home may report the address without colons. */
const btAddr: Shape<string> = {
  ...text,
  read(value) {
    const told = text.read(value)?.toUpperCase();
    return told?.includes(':') ? told : told && (str2BtAddr(told) ?? told);
  },
};

const hsl = record<UnitInfo['hsl']>({ hue: number, saturation: number, lightness: number });
const white = { temperature: number, lightness: number };
const device = record<BridgeDevice>({
  btAddrStr: key,
  vAddr: numbers,
  deviceName: maybe(text),
  appId: number,
  productId: number,
  companyId: number,
  versionMajor: number,
  versionMinor: number,
  ver: text,
  profileVer: number,
  rssi: number,
  child_rssi_list: maybe(list(anything)),
  vendorList: listByIndex(record({ data: text })),
  unitInfoList: listByIndex(record<UnitInfo>({
    onoff: number,
    groupList: list(number),
    functionId: number,
    level: number,
    restoreLevel: number,
    hsl,
    restoreHsl: hsl,
    ctl: record({ ...white, deltaUv: number }),
    restoreCtl: record(white),
  })),
});

const unitReport = record<UnitReport>({
  unit: numberKey, onoff: number, level: number, temperature: number, hue: number, saturation: number, functionId: number, deltaUv: number,
});

export const payloads: { [Name in BridgeEventName]: Shape<BridgeEvents[Name]> } = {
  // the mesh
  onMeshStatus: number,
  deviceNum: number,
  pingNum: number,
  load: number,
  onFingerPrintStatus: text,
  allDevices: list(device),
  allDevicesStatus: byName(list(unitReport)),
  allDevicesGroup: byName(list(record({ unit: numberKey, groups: list(number) }))),
  groupNameManagementGet: text,
  onGroupManagementStatusChanged: number,
  onMeshSwitchResult: record({ status: number, addr: text }),
  onMeshNameChanged: record({ status: number, name: text }),
  onHomeidFound: list(record({ homeid: key, name: text, centralAddr: maybe(text) })),
  onHomeidDeviceFound: record({ btAddr: key, rssi: number }),
  onMeshDeviceFound: list(record({
    btAddr: key, homeid: text, name: text, meshNum: number, rssi: number, linkDownFlag: number, rebootFlag: number, uuid: maybe(text),
  })),
  onDiscoverableDeviceFound: record({ btAddr: key, productId: number, companyId: number, level: number, rssi: number }),
  onSettingRssiGot: record({ mac: text, setting_rssi: number }),
  onDataGenerated: packet,
  onServiceConnected: anything,
  bluetoothState: text,
  remote_relogin: number,
  switch_home: record({ uuid: key, netId: key, pwd: text, name: text, netName: text }),
  add_scene: anything,

  // devices
  onDeviceAddStatus: record({ status: number, addr: text }),
  onDeviceExited: record(source),
  onDeviceDeleted: answer,
  onDeviceNameChanged: answer,
  onDeviceConfigChanged: numbers,
  onLowPowerDeviceFound: record({ btAddr: key, appid: number, verMajor: number, verMinor: number }),
  onBatteryStatus: record({ ...source, batteryPercent: number }),
  onOnoffStatus: unitStatus,
  onLevelStatus: unitStatus,
  onCTLStatus: unitStatus,
  onHSLStatus: unitStatus,
  onGroupStatus: record({
    status: number, groupId: number, deviceBean: maybe(record({ btAddrStr: key, unitInfoList: listByIndex(record({ groupList: list(number) })) })),
  }),
  onAutoOn: turnedOn,
  onAutoOnCheckDynamic: turnedOn,
  onSceneRecallStatus: record({ ...ofUnit, sceneId: number }),
  onSceneToggleStatus: record({ sceneId: number }),
  onSceneOff: record({ ...source, sceneId: number }),
  onSceneRegStatus: record({ ...ofUnit, sceneList: list(number) }),
  onSceneRegStoreStatus: unitAnswer,
  onSceneRegDeleteStatus: unitAnswer,
  onAdvancedSceneStatus: record({ ...source, data: numbers }),
  onAdvancedSceneChanged: anything,
  onVendorDataReceived: record({ ...source, opcode: number, data: numbers }),

  // settings
  onSensorSettingChanged: record({ sensorProperty: number, onoff: number, sensitivity: number }),
  onSensorDataReceived: record({ ...source, sensorProperty: number, data: numbers }),
  onSensorMotionStepSettingChanged: record({
    ...ofUnit, enable: number, step1Time: number, step1Level: number, step1Para1: number, step1Para2: number, funcion: number, finalLevel: number, offDuration: number,
  }),
  onSensorMotionActiveLimit: record({
    ...source,
    status: number,
    limits: list(record({ mac: numbers, type: number, luxLimit: number, startHour: number, startMinute: number, endHour: number, endMinute: number })),
  }),
  onClientControlTargetStatus: record({ ...source, status: number, controlType: number, controlTarget: numbers }),
  onTimeStatus: record({ year: number, month: number, day: number, hour: number, minute: number, runningSecond: number }),
  onDynamicStatus: record({ ...ofUnit, status: number, enable: number }),
  onAstroRegStatus: record({ ...ofUnit, status: number, astroList: listByIndex(record({ offsetMinute: number, funcPara: numbers })) }),
  onScheduleList: record({
    part: number,
    scheduleList: listByIndex(record({
      scheduleType: number, controlTargetType: number, controlTarget: numbers, action: number, onoff: number, dayOfWeek: number, hour: number, minute: number,
      actionPara: number, actionTransitionTime: number,
    })),
  }),
  onLightnessRangeChanged: record({ ...source, min: number, max: number }),
  onLightDefaultTransitionTimeChanged: record({ ...source, status: number, time: number }),
  onPowerupStateChanged: record({ ...source, data: numbers }),
  onLightModeRunningStatus: record({ running: number, index: number }),
  onStatusChangeHistory: record({ changeHistory: list(record({ addr: numbers, utcTime: number, opcode: number, value: number })) }),
  onIpCurrentGet: record({ ...source, ip: numbers }),
  onIpSettingGet: record({ ...source, ip: numbers }),
  onIpSetStatus: answer,
  on3rdBtAddrStatus: anything,
  onReconfigKeepSettingStatus: record(source),

  // firmware channels and the direct link
  onOtaStatus: record({ status: number, percent: number }),
  onChannelDataReceived: record({ channel: number }),
  onDeviceStatusChanged: record({ status: number, addr: maybe(text), vBtAddr: maybe(text) }),
  onTouchStatus: status,
  onMtuChanged: number,
  onCharFound: record({ read: list(text), write: list(text) }),
  onCharRead: packet,
  onDataReceived: packet,
  onDataSent: packet,
  onSocketSuccess: text,
  onSocketFail: text,
  onSocket: text,

  // the phone
  version: text,
  permissions: anything,
  permissionFail: anything,
  uploadLog: number,
  dowanloadApk: record({ state: number, progress: number }),
  onScanData: text,
  onQxLogData: text,
  onTagDiscoveryCompleted: record({ status: number, error: text }),
  onReadCurrentPwmConfiguration: record({ status: number, pwm1DutyCycle: number }),
  onWritePwmConfiguration: status,

  // HomeKit
  onHomekitAllHomes: list(record({ uuid: key, name: text, rooms: list(record({ name: text })) })),
  onHomekitAllRooms: record({
    rooms: list(record({ name: text, accessories: list(record({ uuid: key, name: text, btAddr, serialNum: maybe(text) })) })),
  }),
  onHomekitAddHome: status,
  onHomekitRemoveHome: status,
  onHomekitHomeNameChanaged: status,
  onHomekitAddRoom: status,
  onHomekitRemoveRoom: status,
  onHomekitRoomNameChanged: status,
  onHomekitAddAccessory: record({ status: number, btAddr }),
  onHomekitRemoveAccessory: status,
  onHomekitAccessoryStatusChanged: status,
  onHomekitAccessoryRoomChanged: status,
  onHomekitAccessoryNameChanged: status,
};

/** Undefined if the payload can't be used. */
export function readPayload(name: string, data: unknown): { payload: unknown } | undefined {
  const shape: Shape<unknown> | undefined = payloads[name as BridgeEventName];
  if (shape === anything) return { payload: data };
  // Records and numbers may arrive as JSON strings.
  const payload = shape && (typeof data === 'string' && shape !== text ? fromJson(shape, data) : shape.read(data));
  if (payload !== undefined) return { payload };
  log('QxBleApi not readable:', name);
  return undefined;
}
