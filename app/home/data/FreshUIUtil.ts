import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { AppGlobals } from '../../core/AppGlobals';
import { events } from '../../core/events';
import { unitKey } from '../../core/homeDocuments';
import { atEndOf } from '../../core/lifetimes';
import type { DeviceUnit } from '../../core/types/cloud';
import type { DeviceUnitRecord, StatusMap } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsNow } from '../../mesh/devices/units';
import { reportUnits } from '../../mesh/devices/unitStates';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { isAtHome } from '../../mesh/transport/transport';
import { leftGroups } from '../deletions/pendingDeletions';
import { publishUnits } from '../lists/deviceLists';
import { SaveLocalUtil } from './SaveLocalUtil';
import { showRhythm, showUnitsOn } from './unitRhythm';

const isSameList = (one: readonly number[], other: readonly number[]): boolean =>
  one.length === other.length && one.every((id, i) => id === other[i]);

const { isAirIracc, isPower, isPowerSensor, isSwitchSensorChangePid } = DeviceFunctionByPidCidUtil;

/**
 * The mesh doesn't know the groups that the user chose: a battery sensor isn't sent them, a convertible one reports those of its
 * switch, and an air gateway its own instead of those of its indoor units.
 */
const hasGroupsInCloudOnly = ({ apperanceType, pid, cid }: DeviceUnitRecord): boolean =>
  isAirIracc(pid, cid) || (apperanceType === AppGlobals.SENSOR_TYPE && (isPowerSensor(pid, cid) || isSwitchSensorChangePid(pid, cid)));

type Membership = Required<Pick<DeviceUnit, 'bdAddr' | 'unit' | 'group'>>;

/** Units whose groups the cloud hasn't answered for. */
const unsaved = new Map<string, Pick<Membership, 'bdAddr' | 'unit'>>();
atEndOf('mesh', () => unsaved.clear());

/** Saves the groups of units on the phone and in the cloud. */
export function saveMembership(units: Membership[]): void {
  SaveLocalUtil.saveGroupsOfUnits(units);
  for (const one of units) {
    void DeviceUnitService.updateDeviceUnitGroups(one.bdAddr, one.unit, one.group).then(reply => {
      if (reply.error && (reply.failure === 'timeout' || reply.failure === 'unreachable')) unsaved.set(unitKey(one), one);
      else unsaved.delete(unitKey(one));
    });
  }
}

/**
 * Call this when the cloud answers. Saves the groups that the units have now, as another phone may have moved them. Units without power
 * follow once they are back, and all of them once the phone is at home.
 */
export function saveMissedMembership(): void {
  if (!unsaved.size || !isAtHome() || !PingUtil.isListFinal()) return;
  const hasLeft = leftGroups();
  const missed = [...unsaved.values()].flatMap(({ bdAddr, unit }) => {
    const group = unitsNow().unit(bdAddr, unit)?.group.filter(id => !hasLeft(bdAddr, id));
    return group?.length ? [{ bdAddr, unit, group }] : [];
  });
  for (const one of missed) unsaved.delete(unitKey(one));
  saveMembership(missed);
}

/** Applies the mesh's bulk reports to the app's units. */
export const FreshUIUtil = {
  freshUIByDevicesStatus(report: StatusMap): void {
    reportUnits(report);
    events.emit('devices_change', report);
    publishUnits();
  },

  /** The groups that the mesh reports take precedence, so differences are saved to the cache and the cloud. */
  freshUIByGroupChange(report: Record<string, { unit: number; groups: number[] }[]>): void {
    const hasLeft = leftGroups();
    const changed = AppGlobals.ALL_DEVICES_UNITS.flatMap(unit => {
      const group = report[unit.controlId]?.find(entry => entry.unit === unit.index)
        ?.groups?.filter(id => unit.group.includes(id) || !hasLeft(unit.controlId, id));
      // A replacement device doesn't have the groups yet that it will take over.
      if (unit.controlId === AppGlobals.REPLACE_BTADDR) return [];
      // A new remote is only sent its room when its settings are saved.
      const isUntold = !group?.length && isPower(unit.pid, unit.cid);
      if (!group || isUntold || isSameList(unit.group, group) || hasGroupsInCloudOnly(unit)) return [];
      return [{ bdAddr: unit.controlId, unit: unit.index, group }];
    });
    saveMembership(changed);
  },

  /** The bridge answers with a status report. */
  getAllDevicesStatus(): void {
    QxBleApi.allDevicesStatus();
  },

  syncRhythm(address: string, unit: number, longitude: number, latitude: number): void {
    showUnitsOn([{ bdAddr: address, unit }], longitude, latitude);
  },

  getDeviceUnitRhythmData(longitude: number, latitude: number, address: string, unit: number): void {
    showRhythm({ bdAddr: address, unit }, longitude, latitude);
  },
};
