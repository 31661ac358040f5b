import { AppGlobals } from '../../core/AppGlobals';
import { isAddingAll } from '../../core/conditions';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { PingUtil } from '../../mesh/road/PingUtil';
import { recordOfUnit, type CloudUnits } from '../data/cloudUnits';

/** Where the cloud's record of a unit differs from what the mesh reports. */
export type UnitNeed = { unit: DeviceUnitRecord } & (
  | { what: 'record' }
  /** The product can be a switch or a sensor, and is the other one now. */
  | { what: 'kind' }
  | { what: 'groups'; groups: number[] }
);

export const isSameSet = (one: readonly number[], other: readonly number[]): boolean => {
  const [ids, others] = [new Set(one), new Set(other)];
  return ids.size === others.size && [...ids].every(id => others.has(id));
};

const { isSwitchSensorChangePid, isSwitchWithLoad } = DeviceFunctionByPidCidUtil;

/** The buttons of a device that also drives loads. The mesh knows no groups of theirs. */
const isPanelRecord = ({ index, unitCount, appId, pid, cid }: DeviceUnitRecord): boolean =>
  index === unitCount && (appId === AppGlobals.APP_ID_LUMENO_BUTTON_SETTING || isSwitchSensorChangePid(pid, cid) || isSwitchWithLoad(pid, cid));

/** In a batch the buttons go into the room with their loads. */
function panelGroups(known: readonly number[]): readonly number[] {
  return isAddingAll() && known.length < 2 ? [...new Set([0, AppGlobals.ADD_ALL_ROOM_ID])] : known;
}

/** Devices that are just being added, replaced, deleted or made anew are somebody else's work. */
function addressesAtWork(): ReadonlySet<string> {
  const { REPLACE_BTADDR, ADD_SINGLE_BTADDR, DELETE_BTADDR, DELETE_ALL_BTADDR } = AppGlobals;
  return new Set([REPLACE_BTADDR, ADD_SINGLE_BTADDR, DELETE_BTADDR, ...DELETE_ALL_BTADDR, ...PingUtil.CHANGE_PID_MAC.map(({ btAddr }) => btAddr)]);
}

function needOf(unit: DeviceUnitRecord, { ofDevice }: CloudUnits): UnitNeed | undefined {
  const { controlId, index, apperanceType: kind, pid, cid } = unit;
  const device = ofDevice.get(controlId);
  // An air gateway is kept under numbers of its own.
  if (kind === AppGlobals.AIR_HVAC_TYPE) return device ? undefined : { unit, what: 'record' };
  const record = recordOfUnit(device, index);
  if (!record) return { unit, what: 'record' };
  if (kind === AppGlobals.GATE_WAY || !record.group) return undefined;

  const isPanel = isPanelRecord(unit);
  if (!isPanel && isSwitchSensorChangePid(pid, cid)) {
    if (record.appearanceType !== kind) return { unit, what: 'kind' };
    if (kind === AppGlobals.SENSOR_TYPE) return undefined;
  }
  const groups = isPanel ? panelGroups(record.group) : unit.group;
  return isSameSet(groups, record.group) ? undefined : { unit, what: 'groups', groups: [...groups] };
}

export function unitNeeds(units: readonly DeviceUnitRecord[], cloud: CloudUnits): UnitNeed[] {
  const atWork = addressesAtWork();
  return units.flatMap(unit => (atWork.has(unit.controlId) ? [] : needOf(unit, cloud) ?? []));
}
