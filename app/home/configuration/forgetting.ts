import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { SceneService } from '../../cloud/services/SceneService';
import { removeStarts } from '../../commands/sceneDocument';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo, stillHere } from '../../core/conditions';
import { storedText } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { SceneItem } from '../../core/types/cloud';
import type { Forgetting } from '../../core/types/home';
import { deleteDeviceGroup } from '../../mesh/control/groups';
import { answers, sendToAll } from '../../mesh/control/sendToAll';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { QxBleApi } from '../../mesh/QxBleApi';
import { forgettings, nameOf } from '../data/forgettings';
import { inTurn } from '../data/inTurn';
import { gatewayScenes } from '../scenes/AdvanceSceneUtil';
import { mayMatchScenes } from '../scenes/matchGatewayScenes';
import { deleteDeviceScene, deleteScene } from '../scenes/sceneStoring';
import { tellMembership } from './changeMembership';
import { freeKeys, hasNewWork, isKey, readKeys, tellKey } from './sceneKeys';

/**
 * The server gives the number of a deleted scene or group to the next one. Whoever still knew the former one would
 * belong to the new. So all are told when it is deleted, and again before its number is used; and a device that has
 * missed it is told by itself once it is there.
 */

type Numbered = Pick<Forgetting, 'sceneId' | 'groupId'>;

/** Pauses between devices, so that people can go on switching their lamps. */
const PAUSE_MS = 50;

const listedDevices = (): Set<string> => new Set(AppGlobals.ALL_DEVICES.map(({ btAddrStr }) => btAddrStr));

/** How often each number was given out: then nobody tells devices of the former thing any more. */
const uses = new Map<string, number>();
const nameOfNumber = ({ sceneId, groupId }: Numbered): string => [AppGlobals.UUID, sceneId, groupId].join();

function stillFree(number: Numbered): () => boolean {
  const name = nameOfNumber(number);
  const count = uses.get(name);
  return () => uses.get(name) === count;
}

/** Devices that sleep belong to nothing. */
function noteAbsent(number: Numbered): void {
  uses.set(nameOfNumber(number), (uses.get(nameOfNumber(number)) ?? 0) + 1);
  const listed = listedDevices();
  const absent = (readHome('homeDevice')?.devices ?? []).filter(({ bdAddr, pid, cid }) => !listed.has(bdAddr) && !DeviceFunctionByPidCidUtil.isPower(pid, cid));
  forgettings.note(AppGlobals.UUID, ...absent.map(({ bdAddr }) => ({ bdAddr, ...number })));
}

const leaveGroup = (groupId: number): void => QxBleApi.delGroupsAll(storedText('using'), AppGlobals.UNIT_MASK_ALL, groupId);

/** Before anybody keeps a part of a new scene. */
export function beginScene(sceneId: number): void {
  noteAbsent({ sceneId });
  deleteScene(sceneId);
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

/** The server has deleted it. Its keys and sensors begin nothing any more. */
export async function endScene(sceneId: number, items: readonly SceneItem[]): Promise<void> {
  const home = AppGlobals.UUID;
  forgettings.note(home, ...devicesIn(items, membersOf).map(bdAddr => ({ bdAddr, sceneId })));
  deleteScene(sceneId);
  if (mayMatchScenes()) void gatewayScenes.change(document => removeStarts(document, sceneId));
  const isFree = stillFree({ sceneId });
  const records = await readKeys();
  if (records && AppGlobals.UUID === home && isFree()) forgettings.note(home, ...freeKeys(sceneId, records));
  await finishForgetting();
}

/** The server is about to delete it. */
export function endGroup(groupId: number): void {
  forgettings.note(AppGlobals.UUID, ...membersOf(groupId).map(bdAddr => ({ bdAddr, groupId })));
  leaveGroup(groupId);
}

/** Who belongs to what has the number now; undefined while nothing has it. */
type Heirs = (one: Forgetting) => readonly string[] | undefined;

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

const underWay = new Set<string>();

/** To be called with every list of the mesh's devices: those that are back hear what they have missed. */
export async function finishForgetting(): Promise<void> {
  const home = AppGlobals.UUID;
  const listed = listedDevices();
  const keyOf = (one: Forgetting) => `${home} ${nameOf(one)}`;
  const due = forgettings.read(home).filter(one => listed.has(one.bdAddr) && !underWay.has(keyOf(one)));
  if (!due.length || isDemo()) return;
  for (const one of due) underWay.add(keyOf(one));
  try {
    await tellAll(due);
  } finally {
    for (const one of due) underWay.delete(keyOf(one));
  }
}

async function tellAll(due: readonly Forgetting[]): Promise<void> {
  const home = AppGlobals.UUID;
  const isHere = stillHere();
  const [heirs, records] = await Promise.all([readHeirs(), due.some(isKey) ? readKeys() : undefined]);
  if (!heirs || !isHere()) return;
  const keys = records ? due.filter(isKey) : [];
  const parts = due.filter(one => !isKey(one));
  // It belongs to the new one, by the person's own will.
  const settled = [...keys.filter(key => hasNewWork(key, records!)), ...parts.filter(part => heirs(part)?.includes(part.bdAddr))];
  forgettings.settle(home, ...settled);
  // While nobody belongs to the new one it is still being made, and may be about to get this device.
  const open = parts.filter(part => !settled.includes(part) && heirs(part)?.length !== 0);
  const numbers = new Map(open.map(part => [nameOfNumber(part), part]));
  await Promise.all([
    ...[...numbers.values()].map(number => tellParts(number, open.filter(part => nameOfNumber(part) === nameOfNumber(number)))),
    inTurn(keys.filter(key => !settled.includes(key)), async key => {
      if (await tellKey(key)) forgettings.settle(home, key);
    }),
  ]);
}

async function tellParts(number: Numbered, parts: readonly Forgetting[]): Promise<void> {
  const home = AppGlobals.UUID;
  const goesOn = stillFree(number);
  const failed = new Set((await (number.groupId === undefined ? tellScene(number.sceneId!, parts, goesOn) : tellGroup(number.groupId, parts, goesOn))).map(({ controlId }) => controlId));
  forgettings.settle(home, ...parts.filter(({ bdAddr }) => !failed.has(bdAddr)));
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
  .flatMap(({ btAddrStr: controlId, unitInfoList }) => unitInfoList.flatMap(({ groupList }, index) => (groupList.includes(groupId) ? { controlId, index } : [])));

const tellGroup: Telling = (groupId, parts, goesOn) => tellMembership(unitsIn(groupId, new Set(parts.map(({ bdAddr }) => bdAddr))), {
  send: ({ controlId, index }) => deleteDeviceGroup(groupId, controlId, index),
  isTaken: groups => !groups.includes(groupId),
  pauseMs: PAUSE_MS, goesOn,
});
