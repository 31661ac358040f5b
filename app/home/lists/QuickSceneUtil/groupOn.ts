import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit } from '../../../core/types/cloud';
import { setGroupOnOff } from '../../../mesh/control/groups';
import { syncRhythm } from '../../../mesh/day/rhythm';
import { indexUnits } from '../../../mesh/devices/unitIndex';
import { FreshUIUtil } from '../../data/FreshUIUtil';
import { loadHomeGroups, loadHomeRhythms } from '../../data/ServerUtil/lists';
import { loadMissingUnits } from '../../data/ServerUtil/unitGroups';
import { showUnitsOn } from '../../data/unitRhythm';

/** The members that the app still shows as off. If the links aren't known, loads them and returns undefined. */
function membersOff(groupId: number): DeviceUnit[] | undefined {
  const records = readHome('homeDeviceUnitGroups')?.deviceUnits;
  if (!records) {
    void loadMissingUnits();
    return undefined;
  }
  const live = indexUnits(AppGlobals.ALL_DEVICES_UNITS);
  return records.filter(({ bdAddr, unit, group }) => group?.includes(groupId) && !live.unit(bdAddr, unit)?.onOff);
}

/** Call this when a sensor or switch has turned on the group. Shows its lamps in the present state of their rhythm. */
export function showGroupOn(id: number | string, longitude: number, latitude: number): void {
  const groupId = Number(id);
  const groups = readHome('homeGroup')?.groups;
  if (!groups) return void loadHomeGroups();
  const group = groups.find(record => Number(record.groupId) === groupId);
  if (!group) return;

  if (group.rhythmEffective) {
    const rhythms = readHome('homeRhythm')?.rhythms;
    if (!rhythms) return void loadHomeRhythms();
    const points = rhythms.filter(point => point.destType === 'group' && Number(point.groupId) === groupId);
    const members = points.length ? membersOff(groupId) : undefined;
    if (!members) return;
    for (const { bdAddr, unit } of members) syncRhythm(longitude, latitude, bdAddr, unit, points);
  } else {
    const members = membersOff(groupId);
    if (!members) return;
    showUnitsOn(members, longitude, latitude);
    setGroupOnOff(groupId, 1);
  }
  FreshUIUtil.getAllDevicesStatus();
}
