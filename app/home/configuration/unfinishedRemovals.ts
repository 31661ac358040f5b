import { DeviceUtil } from '../../cloud/services/DeviceUtil';
import { removeKeyRules } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, readJson } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { readHome } from '../../core/homeDocuments';
import type { Removal } from '../../core/types/home';
import { btAddr2Str } from '../../mesh/BleUtil/addresses';
import { openWork } from '../data/openWork';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { isDevice, isGroup, isUnit, removeFromScenes } from '../scenes/sceneCleaning';

/** What has left the home, but not yet all of the server's records. It is noted before the first request, and tried again until it is done. */

const nameOf = (home: string, { bdAddr, unit, groupId }: Removal): string => [home, bdAddr, unit, groupId].join();

const { read, settle, note } = openWork('unfinishedRemovals', removal => nameOf('', removal));
export { settle, note };

/** A key that is gone starts no scene of the gateway. True once the gateway knows it. */
export async function removeRules(home: string, bdAddr: string): Promise<boolean> {
  const mac = btAddr2Str(bdAddr);
  if (!readJson(homeKey(home, 'meshAdvanceSceneDetail'))?.devices?.some(rule => rule.mac === mac)) return true;
  return AppGlobals.UUID === home && !!(await gatewayScenes.change(document => removeKeyRules(document, bdAddr), { isQuiet: true }));
}

/** Takes it out of the scenes, and is done with it once the server has them all, and the gateway none of its keys. */
export async function cleanScenes(home: string, removal: Removal): Promise<void> {
  const { bdAddr = '', unit, groupId } = removal;
  note(home, { ...removal, hasRecord: false });
  const isGone = groupId !== undefined ? isGroup(groupId) : unit !== undefined ? isUnit(bdAddr, unit) : isDevice(bdAddr);
  const isClean = await removeFromScenes(home, isGone);
  const hasNoRules = groupId !== undefined || unit !== undefined || (await removeRules(home, bdAddr));
  if (isClean && hasNoRules) settle(home, removal);
}

/** What a request deals with already: the server would refuse a second one, which no longer finds the device. */
const underWay = new Set<string>();

export async function dealWith<Answer>(home: string, removals: Removal | readonly Removal[], work: () => Promise<Answer>): Promise<Answer> {
  const names = [removals].flat().map(removal => nameOf(home, removal));
  for (const name of names) underWay.add(name);
  try {
    return await work();
  } finally {
    for (const name of names) underWay.delete(name);
  }
}

/** Added anew, shown again, or another group under the same number: whatever names it now means it. */
function isBack(home: string, { bdAddr, unit, groupId }: Removal): boolean {
  if (groupId !== undefined) return !!readHome('homeGroup', home)?.groups.some(group => Number(group.groupId) === groupId);
  if (unit === undefined) return AppGlobals.ALL_DEVICES.some(({ btAddrStr }) => btAddrStr === bdAddr);
  return !!readHome('homeDeviceUnitGroups', home)?.deviceUnits.some(record => record.bdAddr === bdAddr && Number(record.unit) === unit && record.visible);
}

/**
 * To be called with every list of the mesh's devices, since one that is back may be switched off later.
 * Only a list that names all of them tells which ones are gone.
 */
export async function finishRemovals(isComplete: boolean): Promise<void> {
  const home = AppGlobals.UUID;
  if (!home) return;
  const isFree = (removal: Removal) => !underWay.has(nameOf(home, removal));
  const back = read(home).filter(removal => isFree(removal) && isBack(home, removal));
  for (const removal of back) settle(home, removal);
  if (!isComplete) return;
  for (const removal of read(home)) {
    // Each may have been dealt with while the ones before it were waited for.
    if (AppGlobals.UUID !== home) return;
    const isOpen = isFree(removal) && read(home).some(other => nameOf(home, other) === nameOf(home, removal));
    if (isOpen) await dealWith(home, removal, () => finish(home, removal));
  }
}

async function finish(home: string, removal: Removal): Promise<void> {
  const { bdAddr, hasRecord } = removal;
  if (bdAddr && hasRecord) {
    // The request before may have been obeyed, and only its answer lost.
    const { error, devices } = await DeviceUtil.getDevices();
    if (error || AppGlobals.UUID !== home || isBack(home, removal)) return;
    if (devices?.some(device => device.bdAddr === bdAddr) && (await DeviceUtil.deleteDevice(bdAddr)).error) return;
    if (AppGlobals.UUID === home) {
      SaveLocalUtil.deleteDevice(bdAddr);
      events.emit('sync_server_data', 1);
    }
  }
  await cleanScenes(home, removal);
}
