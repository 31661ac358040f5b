import { AppGlobals } from '../../core/AppGlobals';
import type { AirUnitView, DeviceUnitRecord, UnitView } from '../../core/types/mesh';

/** Entries of the screens' lists. Written out field by field: copying one of this size takes longer than creating it. */

type Own = Pick<UnitView, 'name' | 'group' | 'isLine' | 'sort' | 'airType' | 'airIndex' | 'unitCount' | 'visible' | 'rssi'>;

export const unitView = (unit: DeviceUnitRecord, own: Own): UnitView => ({
  controlId: unit.controlId,
  name: own.name,
  group: own.group,
  type: 0,
  isGroup: false,
  appId: unit.appId,
  pid: unit.pid,
  cid: unit.cid,
  apperanceType: unit.apperanceType,
  onOff: unit.onOff,
  isHsl: unit.isHsl,
  isCtl: unit.isCtl,
  isLevel: unit.isLevel,
  isSensor: unit.isSensor,
  isChecked: false,
  isSetting: 0,
  index: unit.index,
  level: unit.onOff && unit.isLevel ? unit.level : 0,
  temperature: unit.temperature,
  hue: unit.hue,
  saturation: unit.saturation,
  version: unit.version,
  deviceFunction: unit.deviceFunction,
  deltaUv: unit.deltaUv,
  angle: unit.angle,
  bright: unit.bright,
  motionOnOff: unit.motionOnOff,
  isLine: own.isLine,
  sort: own.sort,
  airType: own.airType,
  airIndex: own.airIndex,
  unitCount: own.unitCount,
  visible: own.visible,
  rssi: own.rssi,
});

type OwnAir = Pick<AirUnitView, 'name' | 'group' | 'index' | 'airType' | 'airIndex' | 'sort' | 'visible' | 'unitCount'>;

type AirPanel = Pick<DeviceUnitRecord, 'controlId' | 'version' | 'appId' | 'pid' | 'cid' | 'bright' | 'motionOnOff'>;

/** One air system behind the panel, with default values until the panel reports. */
export const airUnitView = (panel: AirPanel, own: OwnAir): AirUnitView => ({
  controlId: panel.controlId,
  id: panel.controlId,
  name: own.name,
  systemType: 'HVAC',
  type: 'HVAC',
  apperanceType: 'HVAC',
  airType: own.airType,
  airTypeData: [],
  onOff: false,
  windSpeed: 1,
  mode: 8,
  settingTemperature: 16,
  environmentTemperature: 26,
  isLine: true,
  roomId: AppGlobals.CURTAIN_GROUP_NUM,
  isChecked: false,
  group: own.group,
  index: own.index,
  airIndex: own.airIndex,
  isGroup: false,
  version: panel.version,
  appId: panel.appId,
  pid: panel.pid,
  cid: panel.cid,
  bright: panel.bright,
  motionOnOff: panel.motionOnOff,
  sort: own.sort,
  visible: own.visible,
  unitCount: own.unitCount,
});
