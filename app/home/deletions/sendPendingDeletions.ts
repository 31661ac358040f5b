import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../core/conditions';
import { hasTile } from '../../core/deviceKinds';
import { readHome } from '../../core/homeDocuments';
import type { PendingDeletion, SceneOrGroupId } from '../../core/types/home';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { listedDevices, mayEdit } from '../../mesh/devices/lookups';
import { cachedCloudUnits } from '../data/cloudUnits';
import { missedBy, noteMissed, settleMissed } from './missed';
import { countUse } from './numbers';
import { EMPTY_MS, keyOf, later, nameOf, pendingDeletions, postpone, SILENT_MS } from './pendingDeletions';

/** The deletions of scenes and groups that devices, keys and sensors have yet to receive. */

/** If more deletions are left, they aren't noted individually: the devices stay marked as having missed them all. */
const MOST_NOTED = 2000;

const underWay = new Set<string>();

/** Call this when an id is assigned. Notes the devices that are away. Battery devices and gateways belong to no scene or group. */
export function noteAbsent(number: SceneOrGroupId): void {
  countUse(number);
  const listed = listedDevices();
  const units = cachedCloudUnits()?.ofDevice;
  const isMember = (bdAddr: string) => units?.get(bdAddr)?.some(({ appearanceType }) => hasTile(appearanceType) && appearanceType !== AppGlobals.SWITCH_TYPE) ?? true;
  const absent = (readHome('homeDevice')?.devices ?? [])
    .filter(({ bdAddr, pid, cid }) => !listed.has(bdAddr) && !DeviceFunctionByPidCidUtil.isPower(pid, cid) && isMember(bdAddr));
  for (const { bdAddr } of absent) later.delete(keyOf(AppGlobals.UUID, { bdAddr, ...number }));
  noteMissed(AppGlobals.UUID, number, absent.map(({ bdAddr }) => bdAddr), bdAddr => listed.has(bdAddr));
}

/**
 * Call this with every list of the mesh's devices. Tells those that are back what they have missed. `woken`: a battery device,
 * which is only awake for a moment and may be in no list.
 */
export async function sendPendingDeletions(woken?: string): Promise<void> {
  const home = AppGlobals.UUID;
  if (isDemo() || !mayEdit()) return;
  const isSameMesh = sameMeshCheck();
  const listed = listedDevices();
  const isListed = (bdAddr: string) => listed.has(bdAddr);
  // Battery devices store no scenes or groups, except in their keys.
  const isReached = ({ bdAddr, button }: PendingDeletion) => isListed(bdAddr) || (bdAddr === woken && button !== undefined);
  const missed = missedBy(home, isListed);
  const noted = pendingDeletions.read(home);
  // Devices that are away now will be told as soon as they are back.
  for (const one of noted) if (!isListed(one.bdAddr) || one.bdAddr === woken) later.delete(keyOf(home, one));
  const all = new Map([...missed, ...noted.filter(isReached)].map(one => [keyOf(home, one), one]));
  const due = [...all].filter(([key]) => !underWay.has(key) && !((later.get(key) ?? 0) > Date.now()));
  if (!due.length) return;
  for (const [key] of due) underWay.add(key);
  try {
    // Loaded on demand, to keep the app's first load small.
    const settled = await import('./sendDeletions').then(({ sendDeletions }) => sendDeletions(home, due.map(([, one]) => one)), () => undefined);
    if (!settled) return postpone(home, due.map(([, one]) => one), EMPTY_MS);
    const stillListed = listedDevices();
    const left = missed.filter(one => !settled.has(nameOf(one)) && stillListed.has(one.bdAddr));
    // When the user comes back to this home, this starts again.
    if (!isSameMesh()) return;
    if (left.length > MOST_NOTED) return postpone(home, missed, SILENT_MS);
    // The remaining deletions are noted individually from now on.
    pendingDeletions.note(home, ...left);
    settleMissed(home, new Set(missed.map(({ bdAddr }) => bdAddr).filter(bdAddr => stillListed.has(bdAddr))));
  } finally {
    for (const [key] of due) underWay.delete(key);
  }
}

/** Notes deletions to be sent without delay, even to devices that didn't answer before. With `recorded`, they are sent once it resolves. */
export function tellSoon(home: string, parts: readonly PendingDeletion[], recorded?: Promise<unknown>): void {
  const keys = parts.map(part => keyOf(home, part));
  for (const key of keys) later.delete(key);
  pendingDeletions.note(home, ...parts);
  if (!recorded) return;
  for (const key of keys) underWay.add(key);
  void recorded.then(() => {
    for (const key of keys) underWay.delete(key);
    if (keys.length && AppGlobals.UUID === home) void sendPendingDeletions();
  });
}
