import { ALL_INDOOR_UNITS } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, isVisitor } from '../../core/conditions';
import { traitsOf } from '../../core/deviceKinds';
import { events } from '../../core/events';
import type { HomeDocuments } from '../../core/homeDocuments';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnit } from '../../core/types/cloud';
import type { AirUnitView, DeviceUnitRecord, ListedUnit } from '../../core/types/mesh';
import { BleUtil } from '../../mesh/BleUtil';
import { publishDemoLists } from '../../mesh/demo/demoLists';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { airUnitView, unitView } from '../../mesh/devices/unitViews';
import { indoorUnitNames } from '../climate/panelUnits';
import { cachedCloudUnits, indexCloudUnits, recordOfUnit, type CloudUnits } from '../data/cloudUnits';
import { loadMissingUnits } from '../data/ServerUtil/unitGroups';
import { groupsInfo } from './groupsAndRooms';

/** Publishes the lists that screens show. They are always complete. */

const LAST = Number.MAX_SAFE_INTEGER;

const airTypes = [1, 2, 3];

const isGateway = ({ apperanceType }: DeviceUnitRecord): boolean => !!traitsOf(apperanceType).isGateway;
const isControlled = ({ apperanceType }: DeviceUnitRecord): boolean => !!traitsOf(apperanceType).isControlled;
const isAirPanel = ({ apperanceType }: DeviceUnitRecord): boolean => apperanceType === AppGlobals.AIR_HVAC_TYPE;

function publish(units: readonly DeviceUnitRecord[], shownUnits: ListedUnit[], devices: ListedUnit[]): void {
  const gateways: DeviceUnitRecord[] = [];
  const paldrixGateways: DeviceUnitRecord[] = [];
  const airPanels: DeviceUnitRecord[] = [];
  for (const unit of units) {
    if (isAirPanel(unit)) airPanels.push(unit);
    else if (isGateway(unit)) (unit.apperanceType === AppGlobals.GATE_WAY ? gateways : paldrixGateways).push(unit);
  }
  if (shownUnits.length) events.emit('all_devices', shownUnits);
  if (devices.length) events.emit('devices', devices);
  events.emit('gateWays', gateways);
  events.emit('gateWays_paldrix', paldrixGateways);
  events.emit('air_hvac', airPanels);
  groupsInfo(units);
}

/** A visitor has no cloud records: names and groups are the mesh's own. */
function publishForVisitor(units: readonly DeviceUnitRecord[]): void {
  const shownUnits = units.flatMap((unit): ListedUnit[] => {
    const { name, group, rssi } = unit;
    if (isAirPanel(unit)) return airTypes.map(airType => airUnitView(unit, { name, group, index: 0, airType }));
    return isControlled(unit) ? [unitView(unit, { name, group, rssi, isLine: 1 })] : [];
  });
  const devices = units.map(unit => {
    const { name, group, rssi, unitCount, index } = unit;
    return unitView(unit, { name, group, rssi, airIndex: index, unitCount, visible: true });
  });
  publish(units, shownUnits, devices);
}

/** The air systems of one panel, one for each record that the cloud has of it. */
function airUnits(panel: DeviceUnitRecord, records: readonly DeviceUnit[], unitCount?: number): AirUnitView[] {
  const nameOf = indoorUnitNames(records);
  return records.flatMap(record => {
    const { unit, group = [], visible, pid, cid } = record;
    const isIracc = DeviceFunctionByPidCidUtil.isAirIracc(pid, cid);
    if (!visible && !isIracc) return [];
    const isWhole = isIracc && unit === ALL_INDOOR_UNITS;
    const name = isIracc ? nameOf(record) : record.name;
    return [airUnitView(panel, {
      name: isWhole ? `${name}(${MessageCatalog.t('page2_txt1')})` : name,
      group: [...group],
      index: unit,
      airIndex: unit,
      airType: isIracc ? 1 : unit + 1,
      sort: unit,
      visible: !isIracc || isWhole,
      unitCount,
    })];
  });
}

function publishForMember(units: readonly DeviceUnitRecord[], { ofDevice, lastSort = LAST }: CloudUnits): void {
  const shownUnits: ListedUnit[] = [];
  const devices: ListedUnit[] = [];
  for (const unit of units) {
    const records = ofDevice.get(unit.controlId);
    if (isAirPanel(unit)) {
      if (records) shownUnits.push(...airUnits(unit, records));
      if (records) devices.push(...airUnits(unit, records, unit.unitCount));
      continue;
    }
    const record = recordOfUnit(records, unit.index);
    // Other kinds are sorted after these.
    const sort = isControlled(unit) ? (record?.sort ?? lastSort) : LAST;
    if (record?.visible ? isControlled(unit) : !record && !isGateway(unit)) {
      shownUnits.push(unitView(unit, { name: record?.name ?? unit.name, group: unit.group, sort, isLine: 1, airType: 0 }));
    }
    if (record?.visible) {
      devices.push(unitView(unit, { name: record.name, group: [...(record.group ?? [])], sort, airIndex: unit.index, unitCount: unit.unitCount, visible: true }));
    }
  }
  publish(units, shownUnits.sort(BleUtil.dataSort), devices);
}

/** Publishes the units with the names, groups and order that the home's users have given them. */
export function publishNamedUnits(units: readonly DeviceUnitRecord[], { deviceUnits }: HomeDocuments['homeDeviceUnitGroups']): void {
  publishForMember(units, indexCloudUnits(deviceUnits));
}

/** Publishes these units to the screens. Without the cloud's records they go out once those have come. */
export function allDevices(units: readonly DeviceUnitRecord[]): void {
  log('MeshUtilallDevices:', units.length);
  if (isVisitor()) return publishForVisitor(units);
  const cloudUnits = cachedCloudUnits();
  if (cloudUnits) publishForMember(units, cloudUnits);
  else void loadMissingUnits();
}

/** Publishes the unit list again, for a screen that has just opened. */
export function publishUnits(): void {
  if (isDemo()) publishDemoLists();
  else allDevices([...AppGlobals.ALL_DEVICES_UNITS]);
}
