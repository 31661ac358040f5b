import { removeGroups, removeStarts } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { stillHere } from '../../core/conditions';
import { storedText } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';
import type { NumberOfHome } from '../../core/types/home';
import { within } from '../../core/within';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { mayMatchScenes } from '../scenes/matchGatewayScenes';
import { deleteScene } from '../scenes/sceneStoring';
import { devicesIn, endJoining, membersOf, stillFree } from './numbers';
import { noteAbsent, tellListed, tellSoon } from './tellListed';

/**
 * The server gives the number of a deleted scene or group to the next one. Whoever still knew the former one would
 * belong to the new. So all are told when it is deleted, and again before its number is used; and a device that has
 * missed it is told by itself once it is there.
 */

/** Nobody waits longer to make a scene. Later a key or a timer that names it may be meant to begin it. */
const KEYS_MS = 5000;
/** Less than a person needs to make a timer for it. */
const TIMERS_MS = 15_000;

const { isWelmora, isLumenoMusicControler } = DeviceFunctionByPidCidUtil;

const leaveGroup = (groupId: number): void => QxBleApi.delGroupsAll(storedText('using'), AppGlobals.UNIT_MASK_ALL, groupId);

function forAWhile(longestMs = KEYS_MS): () => boolean {
  const isHere = stillHere();
  const latest = Date.now() + longestMs;
  return () => isHere() && Date.now() < latest;
}

/** Few homes have a device that begins scenes by its timers or with its music: the first load goes without their code. */
function endStarts(sceneId: number, goesOn: () => boolean): void {
  const devices = readHome('homeDevice')?.devices ?? [];
  if (devices.some(({ pid, cid }) => isWelmora(pid, cid))) void import('../scenes/endTimers').then(({ endTimers }) => endTimers(sceneId, goesOn), () => {});
  if (devices.some(({ pid, cid }) => isLumenoMusicControler(pid, cid))) void import('../scenes/endMusic').then(({ endMusic }) => endMusic(sceneId, goesOn), () => {});
}

/** Before anybody keeps a part of a new scene. It ends when no key is to begin it any more. Nobody waits for timers and music, which are asked for longer. */
export async function beginScene(sceneId: number): Promise<void> {
  endJoining(AppGlobals.UUID, { sceneId });
  noteAbsent({ sceneId });
  deleteScene(sceneId);
  tidyGateway(document => removeStarts(document, sceneId));
  endStarts(sceneId, forAWhile(TIMERS_MS));
  await within(KEYS_MS, letGo([{ sceneId }], forAWhile()));
}

function tidyGateway(edit: Parameters<typeof gatewayScenes.change>[0]): void {
  if (mayMatchScenes()) void gatewayScenes.change(edit, { isQuiet: true });
}

/** Keys and sensors do something else from now on, or nothing. */
async function letGo(numbers: readonly NumberOfHome[], goesOn: () => boolean): Promise<void> {
  const home = AppGlobals.UUID;
  const former = await import('./tellKeys').catch(() => undefined);
  const records = await former?.readKeys();
  if (!records || !goesOn()) return;
  const { keys, recorded } = former!.freeKeys(numbers, records);
  // Until then their records name the former one, as if a person had meant the new.
  tellSoon(home, keys, recorded);
}

/** Before anybody joins a new group, or a new room with all its faces. */
export function beginGroups(...groupIds: number[]): void {
  for (const groupId of groupIds) {
    endJoining(AppGlobals.UUID, { groupId });
    noteAbsent({ groupId });
    leaveGroup(groupId);
  }
  tidyGateway(document => removeGroups(document, groupIds));
  void letGo(groupIds.map(groupId => ({ groupId })), forAWhile());
}

/** The server has deleted it. Its keys, sensors and timers begin nothing any more. */
export async function endScene(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const home = AppGlobals.UUID;
  endJoining(home, { sceneId });
  tellSoon(home, devicesIn(items, membersOf).map(bdAddr => ({ bdAddr, sceneId })));
  deleteScene(sceneId);
  tidyGateway(document => removeStarts(document, sceneId));
  endStarts(sceneId, stillFree({ sceneId }));
  await endKeys([{ sceneId }]);
}

/** The server has deleted it. `members`: who belonged to it until then. */
export function emptyGroup(home: string, groupId: number, members: readonly string[]): void {
  const isHere = AppGlobals.UUID === home;
  endJoining(home, { groupId });
  // Of a home that is no longer the account's nothing is kept.
  if (isHere || readHome('homeGroup', home)) tellSoon(home, members.map(bdAddr => ({ bdAddr, groupId })));
  if (isHere) leaveGroup(groupId);
}

/** The server has deleted them: all faces of a room, or one group. Keys, sensors, timers and dynamic scenes switch them no more. */
export async function endGroups(groupIds: readonly number[]): Promise<void> {
  tidyGateway(document => removeGroups(document, groupIds));
  await endKeys(groupIds.map(groupId => ({ groupId })));
}

/** These scenes and groups are gone. */
export async function endKeys(numbers: readonly NumberOfHome[]): Promise<void> {
  const free = numbers.map(stillFree);
  await letGo(numbers, () => free.every(isFree => isFree()));
  await tellListed();
}
