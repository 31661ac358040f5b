import { removeDevice } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { homeKey, storedText } from '../../core/ConfigStore';
import type { Removal } from '../../core/types/home';
import { btAddr2Str } from '../../mesh/BleUtil/addresses';
import { loadHome } from '../data/loadHome';
import { pendingList } from '../data/pendingList';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { isDevice, isGroup, isUnit, removeFromScenes } from '../scenes/sceneCleaning';

/**
 * Deleted devices, units and groups that scenes and the gateway's rules may still contain. Each is noted before the
 * first request, and until all of these are updated.
 */

const nameOf = (home: string, { bdAddr, unit, groupId }: Removal): string => [home, bdAddr, unit, groupId].join();

const { read, settle, note } = pendingList('unfinishedRemovals', removal => nameOf('', removal));
export { note };

const isWhole = ({ unit, groupId }: Removal): boolean => unit === undefined && groupId === undefined;

/** Removes devices from the gateway's keys, timers and dynamic scenes, in one change, as each one may time out. True on success. */
async function leaveGateway(home: string, addresses: readonly string[]): Promise<boolean> {
  const known = storedText(homeKey(home, 'meshAdvanceSceneDetail'));
  const named = addresses.filter(address => known.includes(btAddr2Str(address)!));
  if (!named.length) return true;
  return AppGlobals.UUID === home && !!(await gatewayScenes.change(document => named.reduce(removeDevice, document), { isQuiet: true }));
}

const itemsOf = ({ bdAddr = '', unit, groupId }: Removal) =>
  (groupId !== undefined ? isGroup(groupId) : unit !== undefined ? isUnit(bdAddr, unit) : isDevice(bdAddr));

/** Removes devices, units or groups from the scenes. They are settled once the server and the gateway have saved all changes. */
export async function cleanScenes(home: string, ...removals: Removal[]): Promise<void> {
  note(home, ...removals);
  const gone = removals.map(itemsOf);
  const isClean = await removeFromScenes(home, item => gone.some(isGone => isGone(item)));
  const haveLeft = await leaveGateway(home, removals.filter(isWhole).map(({ bdAddr = '' }) => bdAddr));
  if (isClean) settle(home, ...removals.filter(removal => haveLeft || !isWhole(removal)));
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

/** Call this when the mesh reports its devices, as after each start. */
export async function finishRemovals(): Promise<void> {
  const home = AppGlobals.UUID;
  const open = home ? read(home).filter(removal => !underWay.has(nameOf(home, removal))) : [];
  if (open.length) await dealWith(home, open, () => finish(home, open));
}

async function finish(home: string, removals: readonly Removal[]): Promise<void> {
  const groups = removals.some(({ groupId }) => groupId !== undefined) ? (await loadHome('homeGroup'))?.groups : undefined;
  const devices = removals.some(isWhole) ? (await loadHome('homeDevice'))?.devices : undefined;
  const units = removals.some(({ unit }) => unit !== undefined) ? (await loadHome('homeDeviceUnit'))?.deviceUnits : undefined;
  // The lists may be those of another home by now.
  if (AppGlobals.UUID !== home) return;
  /** Undefined while the server doesn't answer. */
  const isThere = ({ bdAddr, unit, groupId }: Removal): boolean | undefined => {
    if (groupId !== undefined) return groups?.some(group => Number(group.groupId) === groupId);
    if (unit === undefined) return devices?.some(device => device.bdAddr === bdAddr);
    return units?.some(record => record.bdAddr === bdAddr && Number(record.unit) === unit && record.visible);
  };
  // Still there: the request never arrived, the device was added again, or a new group has the id. Only the user may delete that.
  settle(home, ...removals.filter(isThere));
  const gone = removals.filter(removal => isThere(removal) === false);
  if (gone.length) await cleanScenes(home, ...gone);
}
