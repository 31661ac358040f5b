import { GroupService } from '../../cloud/services/GroupService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { AppGlobals } from '../../core/AppGlobals';
import type { RhythmPoint, UnitAttrLightImpl } from '../../core/types/cloud';
import { saveLight } from './lightRecord';

type RhythmNode = Pick<RhythmPoint, 'key' | 'level' | 'temp' | 'time' | 'flag'>;
type Owner = { destType: 'unit'; bdAddr: string; unit: number } | { destType: 'group'; groupId: number };

/** Each point goes into the record that its owner has for it. False when these cannot be read. */
async function savePoints(owner: Owner, nodes: readonly RhythmNode[]): Promise<boolean> {
  const homeUid = AppGlobals.UUID;
  const { error, rhythms = [] } = await RhythmService.getRhythmList({ homeUid, ...owner });
  if (error || AppGlobals.UUID !== homeUid) return false;
  for (const { key, level, temp, time, flag } of nodes) {
    const known = rhythms.find(point => point.key === key);
    void (known ? RhythmService.updateRhythm(known.uid, { level, temp, time }) : RhythmService.createRhythm({ ...owner, key, level, temp, time, flag }));
  }
  return true;
}

/** Without `isOn` the light keeps its points for another time. False when its records cannot be read. */
export async function saveDeviceRhythm(
  bdAddr: string, unit: number, nodes: readonly RhythmNode[], isOn: boolean, others: UnitAttrLightImpl = {},
): Promise<boolean> {
  const isKnown = !isOn || (await savePoints({ destType: 'unit', bdAddr, unit }, nodes));
  return !!(await saveLight(bdAddr, 0, { ...others, rhythmEffective: isOn })) && isKnown;
}

export async function saveGroupRhythm(groupId: number, nodes: readonly RhythmNode[], isOn: boolean): Promise<void> {
  if (isOn) await savePoints({ destType: 'group', groupId }, nodes);
  await GroupService.updateGroup(groupId, { rhythmEffective: isOn });
}
