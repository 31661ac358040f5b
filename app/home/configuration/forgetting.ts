import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { SceneService } from '../../cloud/services/SceneService';
import { removeStarts } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, stillHere } from '../../core/conditions';
import { fromStored, homeKey, storedText } from '../../core/ConfigStore';
import { hasTile } from '../../core/deviceKinds';
import { readHome } from '../../core/homeDocuments';
import { pause } from '../../core/pause';
import type { SceneItem } from '../../core/types/cloud';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { deleteDeviceGroup } from '../../mesh/control/groups';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { mayEdit } from '../../mesh/devices/lookups';
import { QxBleApi } from '../../mesh/QxBleApi';
import { cachedCloudUnits } from '../data/cloudUnits';
import { endJoining, forgettings, hasJoined, nameOf } from '../data/forgettings';
import { inTurn } from '../data/inTurn';
import { missedBy, noteMissed, settleMissed } from '../data/missedNumbers';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { endTimers } from '../scenes/endTimers';
import { mayMatchScenes } from '../scenes/matchGatewayScenes';
import { deleteDeviceScene, deleteScene } from '../scenes/sceneStoring';
import { tellMembership } from './changeMembership';
import { freeKeys, isKey, newWork, readKeys, tellKey } from './sceneKeys';

/**
 * The server gives the number of a deleted scene or group to the next one. Whoever still knew the former one would
 * belong to the new. So all are told when it is deleted, and again before its number is used; and a device that has
 * missed it is told by itself once it is there.
 */

/** Pauses between devices, so that people can go on switching their lamps. */
const PAUSE_MS = 50;
/** A device that stays silent is left in peace for so long. */
const SILENT_MS = 600_000;
/** So soon a new scene or group without members is looked at again; while it has none for this long, nobody is about to join it. */
const EMPTY_MS = 30_000;
const MADE_MS = 600_000;
/** Nobody waits longer to make a scene. Later a key or a timer that names it may be meant to begin it. */
const KEYS_MS = 5000;
/** More are told by one word to all. */
const MANY = 10;

const listedDevices = (): Set<string> => new Set(AppGlobals.ALL_DEVICES.map(({ btAddrStr }) => btAddrStr));

/** How often each number was given out by this phone. */
const uses = new Map<string, number>();
const nameOfNumber = ({ sceneId, groupId }: NumberOfHome): string => [AppGlobals.UUID, sceneId, groupId].join();

const scenesNow = fromStored(() => new Map(readHome('homeScene')?.scenes.map(({ sceneId, items }) => [Number(sceneId), JSON.stringify(items ?? [])])));
const groupsNow = fromStored(() => new Map(readHome('homeGroup')?.groups.map(({ groupId }) => [Number(groupId), ''])));

/** True until somebody, here or on another phone, makes something new under the number: then nobody tells devices of the former thing any more. */
function stillFree(number: NumberOfHome): () => boolean {
  const name = nameOfNumber(number);
  const home = AppGlobals.UUID;
  const { sceneId, groupId } = number;
  const owner = () => (groupId === undefined ? scenesNow(homeKey(home, 'homeScene')).get(sceneId!) : groupsNow(homeKey(home, 'homeGroup')).get(groupId));
  const count = uses.get(name);
  const before = owner();
  return () => AppGlobals.UUID === home && uses.get(name) === count && [before, undefined].includes(owner());
}

/** Devices that sleep belong to nothing, and neither do gateways. */
function noteAbsent(number: NumberOfHome): void {
  uses.set(nameOfNumber(number), (uses.get(nameOfNumber(number)) ?? 0) + 1);
  const listed = listedDevices();
  const units = cachedCloudUnits()?.ofDevice;
  const isMember = (bdAddr: string) => units?.get(bdAddr)?.some(({ appearanceType }) => hasTile(appearanceType) && appearanceType !== AppGlobals.SWITCH_TYPE) ?? true;
  const absent = (readHome('homeDevice')?.devices ?? [])
    .filter(({ bdAddr, pid, cid }) => !listed.has(bdAddr) && !DeviceFunctionByPidCidUtil.isPower(pid, cid) && isMember(bdAddr));
  noteMissed(AppGlobals.UUID, number, absent.map(({ bdAddr }) => bdAddr), bdAddr => listed.has(bdAddr));
}

const leaveGroup = (groupId: number): void => QxBleApi.delGroupsAll(storedText('using'), AppGlobals.UNIT_MASK_ALL, groupId);

/** Before anybody keeps a part of a new scene. It ends when no key and no timer is to begin it any more. */
export async function beginScene(sceneId: number): Promise<void> {
  noteAbsent({ sceneId });
  deleteScene(sceneId);
  forgetStarts(sceneId);
  const isHere = stillHere();
  const latest = Date.now() + KEYS_MS;
  const goesOn = () => isHere() && Date.now() < latest;
  await Promise.race([Promise.all([letGo(sceneId, goesOn), endTimers(sceneId, goesOn)]), pause(KEYS_MS)]);
}

function forgetStarts(sceneId: number): void {
  if (mayMatchScenes()) void gatewayScenes.change(document => removeStarts(document, sceneId), { isQuiet: true });
}

/** Keys and sensors do something else from now on, or nothing. */
async function letGo(sceneId: number, goesOn: () => boolean): Promise<void> {
  const home = AppGlobals.UUID;
  const records = await readKeys();
  if (!records || !goesOn()) return;
  const { keys, recorded } = freeKeys(sceneId, records);
  note(home, keys);
  const names = keys.map(key => keyOf(home, key));
  for (const name of names) underWay.add(name);
  // Until then their records name the scene, as if a person had meant the new one.
  void recorded.then(() => {
    for (const name of names) underWay.delete(name);
    if (names.length && AppGlobals.UUID === home) void finishForgetting();
  });
}

/** Before anybody joins a new group, or a new room. */
export function beginGroup(groupId: number): void {
  noteAbsent({ groupId });
  leaveGroup(groupId);
}

const membersOf = (groupId: number): string[] =>
  (readHome('homeDeviceUnitGroups')?.deviceUnits ?? []).filter(({ group }) => group?.some(id => Number(id) === groupId)).map(({ bdAddr }) => bdAddr);

const devicesIn = (items: readonly SceneItem[], members: (groupId: number) => string[]): string[] =>
  [...new Set(items.flatMap(({ destType, groupId, bdAddr = '' }) => (destType === 'group' ? members(Number(groupId)) : bdAddr)))];

/** The server has deleted it. Its keys, sensors and timers begin nothing any more. */
export async function endScene(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const home = AppGlobals.UUID;
  note(home, devicesIn(items, membersOf).map(bdAddr => ({ bdAddr, sceneId })));
  deleteScene(sceneId);
  forgetStarts(sceneId);
  const isFree = stillFree({ sceneId });
  void endTimers(sceneId, isFree);
  await letGo(sceneId, isFree);
  await finishForgetting();
}

/** The server is about to delete it. */
export function endGroup(groupId: number): void {
  endJoining(AppGlobals.UUID, groupId);
  note(AppGlobals.UUID, membersOf(groupId).map(bdAddr => ({ bdAddr, groupId })));
  leaveGroup(groupId);
}

/** Who belongs to what has the number now; undefined while nothing has it. */
type Heirs = (number: NumberOfHome) => readonly string[] | undefined;

async function readHeirs(): Promise<Heirs | undefined> {
  const homeUid = AppGlobals.UUID;
  const [{ scenes }, { groups }, { deviceUnitGroups: links }] = await Promise.all([
    SceneService.getSceneList(), GroupService.getGroupList({ homeUid }), DeviceUnitService.getDeviceUnitGroupList({ homeUid }),
  ]);
  if (!scenes || !groups || !links) return undefined;
  const members = (groupId: number) => links.filter(link => Number(link.groupId) === groupId).map(({ bdAddr }) => bdAddr);
  return ({ sceneId, groupId }) => {
    if (groupId !== undefined) return groups.some(group => Number(group.groupId) === groupId) ? members(groupId) : undefined;
    const scene = scenes.find(one => Number(one.sceneId) === sceneId);
    return scene && devicesIn(scene.items ?? [], members);
  };
}

const keyOf = (home: string, one: Forgetting): string => `${home} ${nameOf(one)}`;
const underWay = new Set<string>();
/** When those may be told again that could not be. */
const later = new Map<string, number>();
/** Since when each new scene or group is known to have no members. */
const emptySince = new Map<string, number>();

/** To be called with every list of the mesh's devices: those that are back hear what they have missed. */
export async function finishForgetting(): Promise<void> {
  const home = AppGlobals.UUID;
  if (isDemo() || !mayEdit()) return;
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
    const told = await tellAll(home, due.map(([, one]) => one));
    if (!told) return postpone(home, due.map(([, one]) => one), EMPTY_MS);
    // What is left of it stands for itself from now on.
    forgettings.note(home, ...missed.filter(one => !told.has(nameOf(one))));
    const stillListed = listedDevices();
    settleMissed(home, new Set(missed.map(({ bdAddr }) => bdAddr).filter(bdAddr => stillListed.has(bdAddr))));
  } finally {
    for (const [key] of due) underWay.delete(key);
  }
}

/** What is deleted now is told at once, whoever was silent before. */
function note(home: string, parts: readonly Forgetting[]): void {
  for (const part of parts) later.delete(keyOf(home, part));
  forgettings.note(home, ...parts);
}

function postpone(home: string, parts: readonly Forgetting[], ms: number): void {
  for (const part of parts) later.set(keyOf(home, part), Date.now() + ms);
}

/** Answers who needs no telling any more; undefined when nobody can tell who belongs where. */
async function tellAll(home: string, due: readonly Forgetting[]): Promise<ReadonlySet<string> | undefined> {
  const isHere = stillHere();
  const numbers = new Map<string, { number: NumberOfHome; isFree: () => boolean; concerned: Forgetting[] }>();
  for (const part of due.filter(one => !isKey(one))) {
    const name = nameOfNumber(part);
    const known = numbers.get(name);
    if (known) known.concerned.push(part);
    else numbers.set(name, { number: part, isFree: stillFree(part), concerned: [part] });
  }
  const isNew = newWork(home, due.filter(isKey));
  const [heirs, records] = await Promise.all([readHeirs(), due.some(isKey) ? readKeys() : undefined]);
  if (!heirs || !isHere()) return undefined;
  const told = new Set<string>();
  const settle = (done: readonly Forgetting[]) => {
    for (const one of done) told.add(nameOf(one));
    forgettings.settle(home, ...done);
  };
  const keys = records ? due.filter(isKey) : [];
  if (!records) postpone(home, due.filter(isKey), EMPTY_MS);
  // By a person's own will, as are those who belong to the new one.
  settle(keys.filter(key => isNew(key, records!, !!heirs(key))));
  await Promise.all([
    // One number after the other: a mesh carries a few words a second.
    inTurn([...numbers], async ([name, { number, isFree, concerned }]) => {
      const members = heirs(number);
      const knowing = whoMayKnow(number, concerned);
      const isOpen = ({ bdAddr }: Forgetting) => knowing.has(bdAddr) && !members?.includes(bdAddr);
      const open = concerned.filter(isOpen);
      settle(concerned.filter(part => !isOpen(part)));
      if (!open.length || isStillMade(name, members)) return postpone(home, open, EMPTY_MS);
      const failed = await tellParts(number, open, isFree, members ?? []);
      settle(open.filter(({ bdAddr }) => !failed.has(bdAddr)));
      postpone(home, open.filter(({ bdAddr }) => failed.has(bdAddr)), isFree() ? SILENT_MS : EMPTY_MS);
    }),
    inTurn(keys.filter(key => !told.has(nameOf(key))), async key => (await tellKey(key) ? settle([key]) : postpone(home, [key], SILENT_MS))),
  ]);
  return told;
}

/** While nobody belongs to the new one it may be about to get members. */
function isStillMade(name: string, members: readonly string[] | undefined): boolean {
  if (members?.length !== 0) {
    emptySince.delete(name);
    return false;
  }
  const since = emptySince.get(name) ?? Date.now();
  emptySince.set(name, since);
  return Date.now() - since < MADE_MS;
}

/** Devices tell their groups by themselves, but not their scenes. */
function whoMayKnow({ groupId }: NumberOfHome, parts: readonly Forgetting[]): ReadonlySet<string> {
  const addresses = new Set(parts.map(({ bdAddr }) => bdAddr));
  return groupId === undefined ? addresses : new Set(unitsIn(groupId, addresses).map(({ controlId }) => controlId));
}

/** Answers who has not taken it. */
async function tellParts(number: NumberOfHome, parts: readonly Forgetting[], isFree: () => boolean, members: readonly string[]): Promise<ReadonlySet<string>> {
  const { sceneId, groupId } = number;
  const listed = listedDevices();
  if (groupId === undefined && parts.length > MANY && isFree() && !members.some(bdAddr => listed.has(bdAddr))) {
    deleteScene(sceneId!);
    return new Set();
  }
  const failed = await (groupId === undefined ? tellScene(sceneId!, parts, isFree) : tellGroup(groupId, parts, isFree));
  return new Set(failed.map(({ controlId }) => controlId));
}

type Telling = (id: number, parts: readonly Forgetting[], goesOn: () => boolean) => Promise<{ controlId: string }[]>;

/** Each unit of a device answers for itself, and the first one for all. */
const tellScene: Telling = (sceneId, parts, goesOn) => sendToAll(parts.map(({ bdAddr }) => ({ controlId: bdAddr, index: 0 })), {
  send: ({ controlId }) => deleteDeviceScene(controlId, sceneId, AppGlobals.UNIT_MASK_ALL),
  listen: take => answers('onSceneRegDeleteStatus')((btAddr, isAccepted) => take(btAddr, isAccepted)),
  pauseMs: PAUSE_MS, goesOn,
});

/** By what the devices themselves have told last: the home's own lists leave such a group out. */
const unitsIn = (groupId: number, addresses: ReadonlySet<string>) => AppGlobals.ALL_DEVICES
  .filter(({ btAddrStr }) => addresses.has(btAddrStr))
  .flatMap(({ btAddrStr: controlId, unitInfoList }) => unitInfoList.flatMap(({ groupList }, index) => (groupList.includes(groupId) && !hasJoined(AppGlobals.UUID, controlId, groupId) ? { controlId, index } : [])));

const tellGroup: Telling = (groupId, parts, goesOn) => tellMembership(unitsIn(groupId, new Set(parts.map(({ bdAddr }) => bdAddr))), {
  send: ({ controlId, index }) => deleteDeviceGroup(groupId, controlId, index),
  isTaken: groups => !groups.includes(groupId),
  pauseMs: PAUSE_MS, goesOn,
});
