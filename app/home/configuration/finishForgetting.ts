import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, stillHere } from '../../core/conditions';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { hasTile } from '../../core/deviceKinds';
import { readHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { mayEdit } from '../../mesh/devices/lookups';
import { cachedCloudUnits } from '../data/cloudUnits';
import { forgettings, nameOf } from '../data/forgettings';
import { missedBy, noteMissed, settleMissed } from '../data/missedNumbers';

/** What devices, keys and sensors have still to hear of scenes and groups that are gone. */

/** A device that stays silent is left in peace for so long. */
export const SILENT_MS = 600_000;
/** So soon a new scene or group without members is looked at again. */
export const EMPTY_MS = 30_000;
/** Where more is left, the devices stay marked as having missed it all. */
const MOST_NOTED = 2000;

const keyOf = (home: string, one: Forgetting): string => `${home} ${nameOf(one)}`;
const underWay = new Set<string>();
/** When those may be told again that could not be. */
const later = new Map<string, number>();

export const listedDevices = (): Set<string> => new Set(AppGlobals.ALL_DEVICES.map(({ btAddrStr }) => btAddrStr));

/** How often each number was given out by this phone. */
const uses = new Map<string, number>();
export const nameOfNumber = ({ sceneId, groupId }: NumberOfHome): string => [AppGlobals.UUID, sceneId, groupId].join();

const scenesNow = fromStored(() => new Map(readHome('homeScene')?.scenes.map(({ sceneId, items }) => [Number(sceneId), JSON.stringify(items ?? [])])));
const groupsNow = fromStored(() => new Map(readHome('homeGroup')?.groups.map(({ groupId }) => [Number(groupId), ''])));

export const membersOf = (groupId: number): string[] =>
  (readHome('homeDeviceUnitGroups')?.deviceUnits ?? []).filter(({ group }) => group?.some(id => Number(id) === groupId)).map(({ bdAddr }) => bdAddr);

/**
 * True until somebody, here or on another phone, makes something new under the number, or puts a device into what has it
 * now: then nobody tells devices of the former thing any more.
 */
export function stillFree(number: NumberOfHome): () => boolean {
  const name = nameOfNumber(number);
  const home = AppGlobals.UUID;
  const { sceneId, groupId } = number;
  const owner = () => (groupId === undefined ? scenesNow(homeKey(home, 'homeScene')).get(sceneId!) : groupsNow(homeKey(home, 'homeGroup')).get(groupId));
  const count = uses.get(name);
  const before = owner();
  const members = () => (groupId === undefined ? [] : membersOf(groupId));
  const known = new Set(members());
  return () => AppGlobals.UUID === home && uses.get(name) === count && [before, undefined].includes(owner()) && members().every(one => known.has(one));
}

/** The number is given out: who is away misses it. Devices that sleep belong to nothing, and neither do gateways. */
export function noteAbsent(number: NumberOfHome): void {
  uses.set(nameOfNumber(number), (uses.get(nameOfNumber(number)) ?? 0) + 1);
  const listed = listedDevices();
  const units = cachedCloudUnits()?.ofDevice;
  const isMember = (bdAddr: string) => units?.get(bdAddr)?.some(({ appearanceType }) => hasTile(appearanceType) && appearanceType !== AppGlobals.SWITCH_TYPE) ?? true;
  const absent = (readHome('homeDevice')?.devices ?? [])
    .filter(({ bdAddr, pid, cid }) => !listed.has(bdAddr) && !DeviceFunctionByPidCidUtil.isPower(pid, cid) && isMember(bdAddr));
  for (const { bdAddr } of absent) later.delete(keyOf(AppGlobals.UUID, { bdAddr, ...number }));
  noteMissed(AppGlobals.UUID, number, absent.map(({ bdAddr }) => bdAddr), bdAddr => listed.has(bdAddr));
}

export const devicesIn = (items: readonly SceneItem[], members: (groupId: number) => string[]): string[] =>
  [...new Set(items.flatMap(({ destType, groupId, bdAddr }) => (destType === 'group' ? members(Number(groupId)) : bdAddr || [])))];

/** To be called with every list of the mesh's devices: those that are back hear what they have missed. */
export async function finishForgetting(): Promise<void> {
  const home = AppGlobals.UUID;
  if (isDemo() || !mayEdit()) return;
  const isHere = stillHere();
  const listed = listedDevices();
  const isListed = (bdAddr: string) => listed.has(bdAddr);
  const missed = missedBy(home, isListed);
  const noted = forgettings.read(home);
  // Whoever comes back is told at once.
  for (const one of noted) if (!isListed(one.bdAddr)) later.delete(keyOf(home, one));
  const all = new Map([...missed, ...noted.filter(({ bdAddr }) => isListed(bdAddr))].map(one => [keyOf(home, one), one]));
  const due = [...all].filter(([key]) => !underWay.has(key) && !((later.get(key) ?? 0) > Date.now()));
  if (!due.length) return;
  for (const [key] of due) underWay.add(key);
  try {
    // The first load goes without the code that is needed only now.
    const told = await import('./tellForgotten').then(({ tellAll }) => tellAll(home, due.map(([, one]) => one)), () => undefined);
    if (!told) return postpone(home, due.map(([, one]) => one), EMPTY_MS);
    const stillListed = listedDevices();
    const left = missed.filter(one => !told.has(nameOf(one)) && stillListed.has(one.bdAddr));
    // Whoever comes back to this home begins anew.
    if (!isHere()) return;
    if (left.length > MOST_NOTED) return postpone(home, missed, SILENT_MS);
    // What is left of it stands for itself from now on.
    forgettings.note(home, ...left);
    settleMissed(home, new Set(missed.map(({ bdAddr }) => bdAddr).filter(bdAddr => stillListed.has(bdAddr))));
  } finally {
    for (const [key] of due) underWay.delete(key);
  }
}

/** What is deleted now is told at once, whoever was silent before, or as soon as `recorded` has ended. */
export function note(home: string, parts: readonly Forgetting[], recorded?: Promise<unknown>): void {
  const keys = parts.map(part => keyOf(home, part));
  for (const key of keys) later.delete(key);
  forgettings.note(home, ...parts);
  if (!recorded) return;
  for (const key of keys) underWay.add(key);
  void recorded.then(() => {
    for (const key of keys) underWay.delete(key);
    if (keys.length && AppGlobals.UUID === home) void finishForgetting();
  });
}

export function postpone(home: string, parts: readonly Forgetting[], ms: number): void {
  for (const part of parts) later.set(keyOf(home, part), Date.now() + ms);
}
