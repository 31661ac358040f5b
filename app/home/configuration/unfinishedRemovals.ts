import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, readJson, writeJson } from '../../core/ConfigStore';
import type { Removal } from '../../core/types/home';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { isDevice, isGroup, isUnit, removeFromScenes } from '../scenes/sceneCleaning';

/** What has left the home, but not yet all of the server's records. It is noted before the first request, and tried again until it is done. */

const isSame = (one: Removal, other: Removal): boolean => one.bdAddr === other.bdAddr && one.unit === other.unit && one.groupId === other.groupId;

const read = (home: string): Removal[] => readJson(homeKey(home, 'unfinishedRemovals')) ?? [];

export function settle(home: string, removal: Removal): void {
  const others = read(home).filter(other => !isSame(other, removal));
  writeJson(homeKey(home, 'unfinishedRemovals'), others);
}

export function note(home: string, removal: Removal): void {
  settle(home, removal);
  writeJson(homeKey(home, 'unfinishedRemovals'), [...read(home), removal]);
}

/** Takes it out of the scenes, and is done with it once the server has them all. */
export async function cleanScenes(home: string, removal: Removal): Promise<void> {
  const { bdAddr = '', unit, groupId } = removal;
  note(home, { ...removal, hasRecord: false });
  const isGone = groupId !== undefined ? isGroup(groupId) : unit !== undefined ? isUnit(bdAddr, unit) : isDevice(bdAddr);
  if (await removeFromScenes(home, isGone)) settle(home, removal);
}

let isUnderWay = false;

/** To be called when every device has had its chance to answer: one that is back in the mesh was not removed for good. */
export async function finishRemovals(): Promise<void> {
  const home = AppGlobals.UUID;
  if (isUnderWay || !home) return;
  isUnderWay = true;
  for (const removal of read(home)) {
    if (AppGlobals.UUID !== home) break;
    await finish(home, removal);
  }
  isUnderWay = false;
}

async function finish(home: string, removal: Removal): Promise<void> {
  const { bdAddr, unit, hasRecord } = removal;
  const isWhole = bdAddr !== undefined && unit === undefined;
  if (isWhole && AppGlobals.ALL_DEVICES.some(({ btAddrStr }) => btAddrStr === bdAddr)) return settle(home, removal);
  if (isWhole && hasRecord) {
    const { error } = await DeviceUtil.deleteDevice(bdAddr);
    if (error || AppGlobals.UUID !== home) return;
    SaveLocalUtil.deleteDevice(bdAddr);
  }
  await cleanScenes(home, removal);
}
