import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { keyOfUnit } from '../../mesh/devices/unitIndex';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { recordOfUnit, type CloudUnits } from '../data/cloudUnits';
import { carriesOldSwitch } from '../data/ServerUtil/unitGroups';
import { leftGroups } from '../deletions/pendingDeletions';

/** Where the cloud's record of a unit differs from what the mesh reports. */
export interface RecordGap {
  unit: DeviceUnitRecord;
  /** `kind`: the product can be a switch or a sensor, and is the other one now. */
  what: 'record' | 'kind' | 'groups';
  /** Only for the buttons of a panel. Other units have the groups that the mesh reports. */
  groups?: number[];
}

export const keyOfGap = ({ what, unit }: RecordGap): string => `${what} ${keyOfUnit(unit)}`;

const isSameSet = (one: readonly number[], other: readonly number[]): boolean => {
  const [ids, others] = [new Set(one), new Set(other)];
  return ids.size === others.size && [...ids].every(id => others.has(id));
};

const { isPowerSensor, isSwitchSensorChangePid, isSwitchWithLoad } = DeviceFunctionByPidCidUtil;

/** The buttons of a device that also drives loads. The mesh knows no groups of theirs. */
const isPanelRecord = ({ index, unitCount, appId, pid, cid }: DeviceUnitRecord): boolean =>
  index === unitCount && (appId === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING || isSwitchSensorChangePid(pid, cid) || isSwitchWithLoad(pid, cid));

/** Kinds that can change into each other. Others come from a newer app. */
const convertible: readonly string[] = [AppGlobals.LIGHT_TYPE, AppGlobals.SWITCH_TYPE, AppGlobals.SENSOR_TYPE];

/** In a batch the buttons go into the room with their loads. */
function panelGroups(known: readonly number[]): number[] | undefined {
  const groups = [...new Set([0, AppGlobals.ADD_ALL_ROOM_ID])];
  return isAddingAll() && known.length < 2 && !isSameSet(groups, known) ? groups : undefined;
}

/** Addresses of devices that are being added, replaced, deleted or changed to another product. Other code takes care of them. */
export function addressesAtWork(): ReadonlySet<string> {
  const { REPLACE_BTADDR, ADD_SINGLE_BTADDR, DELETE_BTADDR, DELETE_ALL_BTADDR } = AppGlobals;
  return new Set([REPLACE_BTADDR, ADD_SINGLE_BTADDR, DELETE_BTADDR, ...DELETE_ALL_BTADDR, ...PingUtil.CHANGE_PID_MAC.map(({ btAddr }) => btAddr)]);
}

/** The unit's groups on the mesh, without deleted ones that it still reports as it had no power then. Their ids may be in use again. */
export const presentGroups = ({ controlId, group }: DeviceUnitRecord, known: readonly number[] = [], hasLeft = leftGroups()): number[] =>
  group.filter(id => known.includes(id) || !hasLeft(controlId, id));

function gapOf(unit: DeviceUnitRecord, { ofDevice }: CloudUnits, hasLeft: ReturnType<typeof leftGroups>): RecordGap | undefined {
  const { controlId, index, apperanceType: kind, pid, cid } = unit;
  const device = ofDevice.get(controlId);
  // Air gateways are recorded under unit numbers of their own.
  if (kind === AppGlobals.AIR_HVAC_TYPE) return device ? undefined : { unit, what: 'record' };
  const record = recordOfUnit(device, index);
  if (!record) return { unit, what: 'record', groups: isPanelRecord(unit) ? panelGroups([]) : undefined };
  if (kind === AppGlobals.GATE_WAY || !record.group) return undefined;

  if (isPanelRecord(unit)) {
    const groups = panelGroups(record.group);
    return groups && { unit, what: 'groups', groups };
  }
  if (isSwitchSensorChangePid(pid, cid)) {
    // An old switch first moves to its new unit, with all its settings.
    if (carriesOldSwitch(record)) return undefined;
    if (record.appearanceType !== kind && convertible.includes(record.appearanceType)) return { unit, what: 'kind' };
    if (kind === AppGlobals.SENSOR_TYPE) return undefined;
  }
  // Battery sensors aren't sent their groups.
  if (isPowerSensor(pid, cid)) return undefined;
  // Without groups, the unit is new or has not reported them yet.
  return !unit.group.length || isSameSet(presentGroups(unit, record.group, hasLeft), record.group) ? undefined : { unit, what: 'groups' };
}

export function recordGaps(units: readonly DeviceUnitRecord[], cloud: CloudUnits): RecordGap[] {
  const atWork = addressesAtWork();
  const hasLeft = leftGroups();
  return units.flatMap(unit => (atWork.has(unit.controlId) ? [] : gapOf(unit, cloud, hasLeft) ?? []));
}
