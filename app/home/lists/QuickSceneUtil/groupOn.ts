import { AppGlobals } from '../../../core/AppGlobals';
import { readHome } from '../../../core/homeDocuments';
import type { DeviceUnit } from '../../../core/types/cloud';
import { setGroupOnOff } from '../../../mesh/control/groups';
import { syncRhythm } from '../../../mesh/day/rhythm';
import { indexUnits } from '../../../mesh/devices/unitIndex';
import { FreshUIUtil } from '../../data/FreshUIUtil';
import { loadHomeGroups, loadHomeRhythms } from '../../data/ServerUtil/lists';
import { loadHomeUnits } from '../../data/ServerUtil/unitGroups';
import { showUnitsOn } from '../../data/unitRhythm';

/** The members that the app still takes for off. Undefined while the links are not known; they are asked for. */
function membersOff(groupId: number): DeviceUnit[] | undefined {
  const records = readHome('homeDeviceUnitGroups')?.deviceUnits;
  if (!records) {
    void loadHomeUnits();
    return undefined;
  }
  const live = indexUnits(AppGlobals.ALL_DEVICES_UNITS);
  return records.filter(({ bdAddr, unit, group }) => group?.includes(groupId) && !live.unit(bdAddr, unit)?.onOff);
}

/** A sensor or switch turned the group on: its lamps show as their rhythm has them now. */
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
