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
 * The server reuses the id of a deleted scene or group for the next one, to which devices that still store the old one would
 * then belong. So the old one is deleted from all devices at once, and again before its id is reused. Devices that miss
 * this are told individually when they are back.
 */

/** Longest wait before a new scene is created. After that, keys and timers with its id may be meant for the new scene. */
const KEYS_MS = 5000;
/** Shorter than the user needs to create a timer for the new scene. */
const TIMERS_MS = 15_000;

const { isWelmora, isLumenoMusicControler } = DeviceFunctionByPidCidUtil;

const leaveGroup = (groupId: number): void => QxBleApi.delGroupsAll(storedText('using'), AppGlobals.UNIT_MASK_ALL, groupId);

function forAWhile(longestMs = KEYS_MS): () => boolean {
  const isHere = stillHere();
  const latest = Date.now() + longestMs;
  return () => isHere() && Date.now() < latest;
}

/** Deletes device timers and music that start the scene. Few homes have such devices, so the code is loaded on demand. */
function endStarts(sceneId: number, goesOn: () => boolean): void {
  const devices = readHome('homeDevice')?.devices ?? [];
  if (devices.some(({ pid, cid }) => isWelmora(pid, cid))) void import('../scenes/endTimers').then(({ endTimers }) => endTimers(sceneId, goesOn), () => {});
  if (devices.some(({ pid, cid }) => isLumenoMusicControler(pid, cid))) void import('../scenes/endMusic').then(({ endMusic }) => endMusic(sceneId, goesOn), () => {});
}

/**
 * Call this before any device stores a part of a new scene. Resolves when old keys no longer start it. Timers and music take
 * longer, and are not awaited.
 */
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

/** Removes these scenes and groups from keys and sensors, which keep their other targets. */
async function letGo(numbers: readonly NumberOfHome[], goesOn: () => boolean): Promise<void> {
  const home = AppGlobals.UUID;
  const former = await import('./tellKeys').catch(() => undefined);
  const records = await former?.readKeys();
  if (!records || !goesOn()) return;
  const { keys, recorded } = former!.freeKeys(numbers, records);
  // Waits for `recorded`, as until then the records still contain the id, as if the user had chosen the new scene or group.
  tellSoon(home, keys, recorded);
}

/** Call this before any device joins a new group, or a new room with all its faces. */
export function beginGroups(...groupIds: number[]): void {
  for (const groupId of groupIds) {
    endJoining(AppGlobals.UUID, { groupId });
    noteAbsent({ groupId });
    leaveGroup(groupId);
  }
  tidyGateway(document => removeGroups(document, groupIds));
  void letGo(groupIds.map(groupId => ({ groupId })), forAWhile());
}

/** Call this when the server has deleted the scene. Removes it from devices, keys, sensors and timers. */
export async function endScene(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const home = AppGlobals.UUID;
  endJoining(home, { sceneId });
  tellSoon(home, devicesIn(items, membersOf).map(bdAddr => ({ bdAddr, sceneId })));
  deleteScene(sceneId);
  tidyGateway(document => removeStarts(document, sceneId));
  endStarts(sceneId, stillFree({ sceneId }));
  await endKeys([{ sceneId }]);
}

/** Call this when the server has deleted the group. `members`: the devices that belonged to it until then. */
export function emptyGroup(home: string, groupId: number, members: readonly string[]): void {
  const isHere = AppGlobals.UUID === home;
  endJoining(home, { groupId });
  // Nothing is stored for a home that no longer belongs to the account.
  if (isHere || readHome('homeGroup', home)) tellSoon(home, members.map(bdAddr => ({ bdAddr, groupId })));
  if (isHere) leaveGroup(groupId);
}

/** Call this when the server has deleted a group, or all faces of a room. Removes them from keys, sensors, timers and dynamic scenes. */
export async function endGroups(groupIds: readonly number[]): Promise<void> {
  tidyGateway(document => removeGroups(document, groupIds));
  await endKeys(groupIds.map(groupId => ({ groupId })));
}

/** Removes deleted scenes and groups from keys and sensors. */
export async function endKeys(numbers: readonly NumberOfHome[]): Promise<void> {
  const free = numbers.map(stillFree);
  await letGo(numbers, () => free.every(isFree => isFree()));
  await tellListed();
}
