import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import type { DeviceUnit, GroupRecord, SortItem } from '../../core/types/cloud';
import { SortSyncService } from '../services/SortSyncService';

interface Placed {
  isGroup: boolean;
  controlId: string | number;
  index: number;
}

/** Writes the tiles' places to the server and then to the cache. Answers the server's refusal, if any. */
export async function saveOrder(tiles: Placed[]): Promise<string | undefined> {
  const uid = AppGlobals.UUID;
  const sorts = tiles.map(({ isGroup, controlId, index }, sort): SortItem =>
    isGroup ? { resourceType: 'group', sort, groupId: Number(controlId) } : { resourceType: 'unit', sort, bdAddr: String(controlId), unit: index });
  const reply = await SortSyncService.deviceGroupSceneSort({ sorts });
  if (reply.error) return reply.error;

  const groups = new Map(sorts.flatMap(item => (item.resourceType === 'group' ? [[item.groupId, item.sort]] : [])));
  const units = new Map(sorts.flatMap(item => (item.resourceType === 'unit' ? [[`${item.bdAddr}${item.unit}`, item.sort] as const] : [])));
  const groupList = readJson<{ groups: GroupRecord[] }>(homeKey(uid, 'homeGroup'));
  if (groupList) {
    for (const group of groupList.groups) group.sort = groups.get(group.groupId) ?? group.sort;
    writeJson(homeKey(uid, 'homeGroup'), groupList);
  }
  const unitList = readJson<{ deviceUnits: DeviceUnit[] }>(homeKey(uid, 'homeDeviceUnitGroups'));
  if (unitList) {
    for (const unit of unitList.deviceUnits) unit.sort = units.get(`${unit.bdAddr}${unit.unit}`) ?? unit.sort;
    writeJson(homeKey(uid, 'homeDeviceUnitGroups'), unitList);
  }
  return undefined;
}
