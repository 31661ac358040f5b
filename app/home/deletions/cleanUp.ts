import { groupEntry, homeKitDevices, sceneEntry } from '../../commands/homeKitDevices';
import { removeGroups, removeStarts } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { storedText } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';
import type { SceneOrGroupId } from '../../core/types/home';
import { withTimeout } from '../../core/withTimeout';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { mayMatchScenes } from '../scenes/matchGatewayScenes';
import { deleteScene } from '../scenes/sceneStoring';
import { devicesIn, endJoining, membersOf, unusedIdCheck } from './numbers';
import { noteAbsent, sendPendingDeletions, tellSoon } from './sendPendingDeletions';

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
  const isSameMesh = sameMeshCheck();
  const latest = Date.now() + longestMs;
  return () => isSameMesh() && Date.now() < latest;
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
export async function clearReusedSceneId(sceneId: number): Promise<void> {
  endJoining(AppGlobals.UUID, { sceneId });
  noteAbsent({ sceneId });
  deleteScene(sceneId);
  tidyGateway(document => removeStarts(document, sceneId), [sceneEntry(sceneId)]);
  endStarts(sceneId, forAWhile(TIMERS_MS));
  await withTimeout(KEYS_MS, removeFromKeys([{ sceneId }], forAWhile()));
}

/** `shown`: the entries by which the gateway shows these scenes or groups in HomeKit. */
function tidyGateway(edit: Parameters<typeof gatewayScenes.change>[0], shown: readonly string[]): void {
  if (mayMatchScenes()) void gatewayScenes.change(edit, { isQuiet: true });
  removeFromHomeKit(entry => shown.includes(entry));
}

export function removeFromHomeKit(isDeleted: (entry: string) => boolean): void {
  if (mayMatchScenes()) void homeKitDevices.change(entries => entries.filter(entry => !isDeleted(entry)), { isQuiet: true });
}

/** Removes these scenes and groups from keys and sensors, which keep their other targets. */
async function removeFromKeys(numbers: readonly SceneOrGroupId[], goesOn: () => boolean): Promise<void> {
  const home = AppGlobals.UUID;
  const former = await import('./tellKeys').catch(() => undefined);
  const records = await former?.readKeys();
  if (!records || !goesOn()) return;
  const { keys, recorded } = former!.removeFromKeyRecords(numbers, records);
  // Waits for `recorded`, as until then the records still contain the id, as if the user had chosen the new scene or group.
  tellSoon(home, keys, recorded);
}

/** Call this before any device joins a new group, or a new room with all its groups. */
export function clearReusedGroupIds(...groupIds: number[]): void {
  for (const groupId of groupIds) {
    endJoining(AppGlobals.UUID, { groupId });
    noteAbsent({ groupId });
    leaveGroup(groupId);
  }
  tidyGateway(document => removeGroups(document, groupIds), groupIds.map(groupEntry));
  void removeFromKeys(groupIds.map(groupId => ({ groupId })), forAWhile());
}

/** Call this when the server has deleted the scene. Removes it from devices, keys, sensors and timers. */
export async function cleanUpDeletedScene(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const home = AppGlobals.UUID;
  endJoining(home, { sceneId });
  tellSoon(home, devicesIn(items, membersOf).map(bdAddr => ({ bdAddr, sceneId })));
  deleteScene(sceneId);
  tidyGateway(document => removeStarts(document, sceneId), [sceneEntry(sceneId)]);
  endStarts(sceneId, unusedIdCheck({ sceneId }));
  await cleanUpKeys([{ sceneId }]);
}

/** Call this when the server has deleted the group. `members`: the devices that belonged to it until then. */
export function cleanUpMembers(home: string, groupId: number, members: readonly string[]): void {
  const isSameHome = AppGlobals.UUID === home;
  endJoining(home, { groupId });
  // Nothing is stored for a home that no longer belongs to the account.
  if (isSameHome || readHome('homeGroup', home)) tellSoon(home, members.map(bdAddr => ({ bdAddr, groupId })));
  if (isSameHome) leaveGroup(groupId);
}

/** Call this when the server has deleted a group, or all groups of a room. Removes them from keys, sensors, timers and dynamic scenes. */
export async function cleanUpDeletedGroups(groupIds: readonly number[]): Promise<void> {
  tidyGateway(document => removeGroups(document, groupIds), groupIds.map(groupEntry));
  await cleanUpKeys(groupIds.map(groupId => ({ groupId })));
}

/** Removes deleted scenes and groups from keys and sensors. */
export async function cleanUpKeys(numbers: readonly SceneOrGroupId[]): Promise<void> {
  const free = numbers.map(unusedIdCheck);
  await removeFromKeys(numbers, () => free.every(isFree => isFree()));
  await sendPendingDeletions();
}
