import { readHome, type HomeDocuments } from '../../cloud/sync/homeCache';
import { ServerUtil } from '../../cloud/sync/ServerUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnit } from '../../core/types/cloud';
import type { AirUnitView, DeviceUnitRecord, ListedUnit } from '../../core/types/mesh';
import { BleUtil } from '../BleUtil';
import { DeviceFunctionByPidCidUtil } from '../DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../QxBleApi';
import { publishDemoLists } from './demoLists';
import { groupsInfo } from './groupsAndRooms';

/** The lists that screens show. They always arrive whole. */

const LAST = Number.MAX_SAFE_INTEGER;

/** Of an air panel that speaks for all indoor units of a gateway, the unit that stands for them together. */
const ALL_INDOOR_UNITS = 255;

const airTypes = [1, 2, 3];

const isGateway = ({ apperanceType }: DeviceUnitRecord): boolean =>
  apperanceType === AppGlobals.GATE_WAY || apperanceType === AppGlobals.GATE_WAY_PALDRIX;
/** Panels, sensors and gateways are no units that a person switches. */
const isConfiguredOnly = (unit: DeviceUnitRecord): boolean =>
  unit.apperanceType === AppGlobals.SWITCH_TYPE || unit.apperanceType === AppGlobals.SENSOR_TYPE || isGateway(unit);
const isAirPanel = ({ apperanceType }: DeviceUnitRecord): boolean => apperanceType === AppGlobals.AIR_HVAC_TYPE;

/** What both lists show of a unit. */
const shown = (unit: DeviceUnitRecord, { name, group }: { name: string; group: number[] }) => ({
  controlId: unit.controlId,
  name,
  group,
  type: 0 as const,
  isGroup: false as const,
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
});

/** One air system behind the panel, as it stands until the panel has reported. */
const airUnit = ({ controlId, version, appId, pid, cid, bright, motionOnOff }: DeviceUnitRecord, own: Pick<AirUnitView, 'name' | 'group' | 'index' | 'airType'>) => ({
  controlId,
  id: controlId,
  ...own,
  systemType: 'HVAC' as const,
  type: 'HVAC' as const,
  apperanceType: 'HVAC' as const,
  onOff: false,
  windSpeed: 1,
  mode: 8,
  settingTemperature: 16,
  environmentTemperature: 26,
  isLine: true as const,
  roomId: AppGlobals.CURTAIN_GROUP_NUM,
  isChecked: false,
  isGroup: false as const,
  airTypeData: [],
  version,
  appId,
  pid,
  cid,
  bright,
  motionOnOff,
});

function publish(units: readonly DeviceUnitRecord[], shownUnits: ListedUnit[], devices: ListedUnit[]): void {
  const ofKind = (kind: string) => units.filter(({ apperanceType }) => apperanceType === kind);
  if (shownUnits.length) events.emit('all_devices', shownUnits);
  if (devices.length) events.emit('devices', devices);
  events.emit('gateWays', ofKind(AppGlobals.GATE_WAY));
  events.emit('gateWays_paldrix', ofKind(AppGlobals.GATE_WAY_PALDRIX));
  events.emit('air_hvac', ofKind(AppGlobals.AIR_HVAC_TYPE));
  groupsInfo(units);
}

/** A visitor has no cloud records: names and groups are the mesh's own. */
function publishForVisitor(units: readonly DeviceUnitRecord[]): void {
  const shownUnits: ListedUnit[] = [];
  const devices: ListedUnit[] = [];
  for (const unit of units) {
    const { name, group, rssi, unitCount, index } = unit;
    const view = { ...shown(unit, unit), rssi };
    if (isAirPanel(unit)) shownUnits.push(...airTypes.map(airType => airUnit(unit, { name, group, index: 0, airType })));
    else if (!isConfiguredOnly(unit)) shownUnits.push({ ...view, isLine: 1 });
    devices.push({ ...view, airIndex: index, unitCount, visible: true });
  }
  publish(units, shownUnits, devices);
}

/** The air systems of one panel, one for each record that the cloud has of it. */
function airUnits(panel: DeviceUnitRecord, records: readonly DeviceUnit[]): AirUnitView[] {
  return records.flatMap(({ unit, name, group = [], visible, pid, cid }) => {
    const isIracc = DeviceFunctionByPidCidUtil.isAirIracc(pid, cid);
    if (!visible && !isIracc) return [];
    const isWhole = isIracc && unit === ALL_INDOOR_UNITS;
    const own = {
      name: isWhole ? `${name}(${MessageCatalog.t('page2_txt1')})` : name,
      group,
      index: unit,
      airType: isIracc ? 1 : unit + 1,
    };
    return [{ ...airUnit(panel, own), airIndex: unit, sort: unit, visible: !isIracc || isWhole }];
  });
}

const unitKey = (btAddr: string, unit: number): string => `${btAddr} ${unit}`;

/** The cloud's records by unit; of several for one unit, the first that is visible. */
function byUnit(records: readonly DeviceUnit[]): Map<string, DeviceUnit> {
  const known = new Map<string, DeviceUnit>();
  for (const record of records) {
    const key = unitKey(record.bdAddr, record.unit);
    if (!known.get(key)?.visible) known.set(key, record);
  }
  return known;
}

/** Publishes the units by the names, groups and order that the home's people have given them. */
export function initDeviceUnit(units: readonly DeviceUnitRecord[], { deviceUnits: records }: HomeDocuments['homeDeviceUnitGroups']): void {
  const recordOf = byUnit(records);
  const panelRecords = new Map(units.filter(isAirPanel).map(({ controlId }) => [controlId, [] as DeviceUnit[]]));
  for (const record of records) panelRecords.get(record.bdAddr)?.push(record);
  const lastSort = records[records.length - 1]?.sort ?? LAST;

  const shownUnits: ListedUnit[] = [];
  const devices: ListedUnit[] = [];
  for (const unit of units) {
    const { unitCount, index } = unit;
    if (isAirPanel(unit)) {
      const systems = airUnits(unit, panelRecords.get(unit.controlId)!);
      shownUnits.push(...systems);
      devices.push(...systems.map(system => ({ ...system, unitCount })));
      continue;
    }
    const record = recordOf.get(unitKey(unit.controlId, index));
    const isSorted = unit.apperanceType === AppGlobals.LIGHT_TYPE || unit.apperanceType === AppGlobals.CURTAIN_TYPE;
    const sort = isSorted ? record?.sort ?? lastSort : LAST;
    if (record?.visible) {
      const view = shown(unit, { name: record.name, group: unit.group });
      if (!isConfiguredOnly(unit)) shownUnits.push({ ...view, isLine: 1, sort, airType: 0 });
      devices.push({ ...view, group: record.group ?? [], sort, airIndex: index, unitCount, visible: true });
    } else if (!record && !isGateway(unit)) {
      shownUnits.push({ ...shown(unit, unit), isLine: 1, sort, airType: 0 });
    }
  }
  publish(units, shownUnits.sort(BleUtil.dataSort), devices);
}

/** Publishes these units to the screens. Without the cloud's records they go out once those have come. */
export function allDevices(units: readonly DeviceUnitRecord[]): void {
  if (AppGlobals.AUTHORITY === AppGlobals.VISITER) return publishForVisitor(units);
  const cached = readHome('homeDeviceUnitGroups');
  if (cached) initDeviceUnit(units, cached);
  else void ServerUtil.initHomeDeviceUnitGroups({ action: 'update' });
}

/** Asks for the device lists anew. The bridge answers with an event; the demo home's lists go out at once. */
export function getAllDevices(caller: string): void {
  log('MeshUtilgetAllDevices:', caller);
  if (AppGlobals.MESH_DEMO === 1) publishDemoLists();
  else QxBleApi.allDevices();
}
