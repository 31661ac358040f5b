import { removeDevice } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, storedText } from '../../core/ConfigStore';
import type { Removal } from '../../core/types/home';
import { btAddr2Str } from '../../mesh/BleUtil/addresses';
import { loadHome } from '../data/loadHome';
import { openWork } from '../data/openWork';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { isDevice, isGroup, isUnit, removeFromScenes } from '../scenes/sceneCleaning';

/** What has left the home, while scenes and the gateway's rules may still name it. It is noted before the first request, and tried again until they don't. */

const nameOf = (home: string, { bdAddr, unit, groupId }: Removal): string => [home, bdAddr, unit, groupId].join();

const { read, settle, note } = openWork('unfinishedRemovals', removal => nameOf('', removal));
export { settle, note };

/** Takes it out of the gateway's keys, timers and dynamic scenes. True once the gateway knows it. */
export async function leaveGateway(home: string, bdAddr: string): Promise<boolean> {
  if (!storedText(homeKey(home, 'meshAdvanceSceneDetail')).includes(btAddr2Str(bdAddr)!)) return true;
  return AppGlobals.UUID === home && !!(await gatewayScenes.change(document => removeDevice(document, bdAddr), { isQuiet: true }));
}

/** Takes it out of the scenes, and is done with it once the server has them all, and the gateway names it no more. */
export async function cleanScenes(home: string, removal: Removal): Promise<void> {
  const { bdAddr = '', unit, groupId } = removal;
  note(home, removal);
  const isGone = groupId !== undefined ? isGroup(groupId) : unit !== undefined ? isUnit(bdAddr, unit) : isDevice(bdAddr);
  const isClean = await removeFromScenes(home, isGone);
  const hasLeft = groupId !== undefined || unit !== undefined || (await leaveGateway(home, bdAddr));
  if (isClean && hasLeft) settle(home, removal);
}

/** What a request deals with already. */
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

/** Undefined while the server does not tell. */
async function isThere({ bdAddr, unit, groupId }: Removal): Promise<boolean | undefined> {
  if (groupId !== undefined) return (await loadHome('homeGroup'))?.groups.some(group => Number(group.groupId) === groupId);
  if (unit === undefined) return (await loadHome('homeDevice'))?.devices.some(device => device.bdAddr === bdAddr);
  return (await loadHome('homeDeviceUnit'))?.deviceUnits.some(record => record.bdAddr === bdAddr && Number(record.unit) === unit && record.visible);
}

/** To be called when the mesh tells its devices, as at each start. */
export async function finishRemovals(): Promise<void> {
  const home = AppGlobals.UUID;
  if (!home) return;
  for (const removal of read(home)) {
    // Each may have been dealt with while the ones before it were waited for.
    if (AppGlobals.UUID !== home) return;
    const name = nameOf(home, removal);
    const isOpen = !underWay.has(name) && read(home).some(other => nameOf(home, other) === name);
    if (isOpen) await dealWith(home, removal, () => finish(home, removal));
  }
}

async function finish(home: string, removal: Removal): Promise<void> {
  const isStillThere = await isThere(removal);
  // The request never arrived, or somebody has added it again since, or another group under its number: only a person may delete that.
  if (isStillThere) settle(home, removal);
  else if (isStillThere === false) await cleanScenes(home, removal);
}
