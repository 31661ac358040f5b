import { createGroupVersion } from '../../cloud/HttpUtil/home';
import { DeviceUnitService } from '../../cloud/services/DeviceUnitService';
import { GroupService } from '../../cloud/services/GroupService';
import { GroupVersionService } from '../../cloud/services/GroupVersionService';
import { RhythmService } from '../../cloud/services/RhythmService';
import { SceneService } from '../../cloud/services/SceneService';
import { AirUtil } from '../../commands/AirUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { isDemo } from '../../core/conditions';
import { events } from '../../core/events';
import { toastShort, withProgress } from '../../core/feedback';
import { HomeChange } from '../../core/HomeChange';
import { readHome } from '../../core/homeDocuments';
import { LoadingKind } from '../../core/LoadingKind';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { DeviceUnitGroup, SceneRecord } from '../../core/types/cloud';
import { areGiven, controlAddress, whole } from '../../mesh/control/addressing';
import { lightnessTimeSet } from '../../mesh/control/lamps';
import { StorageUtil } from '../../mesh/control/storedNames';
import { setRhythm } from '../../mesh/day/rhythm';
import { mayEdit } from '../../mesh/devices/lookups';
import { unitsNow } from '../../mesh/devices/units';
import { QxBleApi } from '../../mesh/QxBleApi';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { loadHome } from '../data/loadHome';
import { recordTakenOver } from '../data/rhythmRecords';
import { SaveLocalUtil } from '../data/SaveLocalUtil';
import { cleanUpDeletedGroups, cleanUpMembers } from '../deletions/cleanUp';
import { membersOf } from '../deletions/numbers';
import { idsOfRoom } from '../lists/groupsAndRooms';
import { isGroup } from '../scenes/sceneCleaning';
import { deleteDeviceScene, renewPart } from '../scenes/sceneStoring';

/** Rooms and groups on the devices, in the cloud and in the cache. */

/** Replaces all groups of one unit. */
export function addDeviceGroups(btAddr: string, unit: number, groups: readonly (number | string)[]): void {
  log('MeshUtiladdDeviceGroups:', btAddr, unit, groups);
  if (!areGiven(unit, groups)) return;
  QxBleApi.setGroups(controlAddress(btAddr), unit, groups.map(whole));
}

/** `isChange`: the name differs from the one that the devices have, so it gets the next version. */
export async function updateGroupName(groupId: number | string, groupName: string, isChange: boolean): Promise<void> {
  log('MeshUtilupdateGroupName:', groupId, groupName, isChange);
  if (!areGiven(groupId) || !groupName) return;
  const id = whole(groupId);
  const version = isChange ? QxBleApi.getNextGroupNameVersion(id) : QxBleApi.getCurrentGroupNameVersion(id);
  QxBleApi.groupNameSetAll(id, version, groupName);
  StorageUtil.updateGroupName(id, groupName);
  AirUtil.changeSceneRoom();
  const home = AppGlobals.UUID;
  const reply = await GroupVersionService.getGroupVersion(id);
  if (!reply.error && AppGlobals.UUID === home) await GroupVersionService.updateGroupVersion(id, whole(reply.ver) + 1);
}

/** A home has a version for each group id from 0 to 255. */
const GROUP_VERSIONS = 256;

/** Gives the bridge the cloud's group names, so that it knows which names on devices are out of date. */
export async function syncGroupsVersion(meshId: number | string): Promise<void> {
  log('MeshUtilsyncGroupsVersion:', meshId);
  const home = AppGlobals.UUID;
  let versions = await GroupVersionService.getGroupVersionList();
  // The versions of a new home are created one by one, and the app may have been closed meanwhile.
  if (versions.groupVersions && versions.groupVersions.length < GROUP_VERSIONS && AppGlobals.UUID === home && mayEdit()) {
    await createGroupVersion(versions.groupVersions);
    if (AppGlobals.UUID === home) versions = await GroupVersionService.getGroupVersionList();
  }
  if (versions.error || versions.groupVersions?.length !== GROUP_VERSIONS || AppGlobals.UUID !== home) return;
  const list = await GroupService.getGroupList({ homeUid: home });
  if (list.error || !list.groups || AppGlobals.UUID !== home) return;
  QxBleApi.initMeshGroupNameInfo(String(meshId), list.groups.map(({ groupId, name }) => (
    { groupId, version: versions.groupVersions?.[groupId]?.ver ?? 0, name }
  )));
}

/** From the cache, else from the server; undefined when neither can tell. */
async function isRoomInUse(ids: number[]): Promise<boolean | undefined> {
  const groups = readHome('homeDeviceUnitGroups')?.deviceUnits.flatMap(unit => unit.group ?? [])
    ?? (await DeviceUnitService.getDeviceUnitGroupList({ homeUid: AppGlobals.UUID })).deviceUnitGroups?.map(link => link.groupId);
  const document = readHome('homeScene') ?? (await loadHome('homeScene'));
  if (!groups || !document) return undefined;
  const used = new Set([...groups, ...document.scenes.map(scene => scene.groupId)].map(Number));
  return ids.some(id => used.has(id));
}

function refuseDeletion(error: string): void {
  events.emit('loading', LoadingKind.NONE);
  toastShort(error);
}

/** Deletes a group, or a room that nothing uses any more, from the devices, the cloud and the cache. */
export const deleteGroup = (groupId: number | string): Promise<void> => withProgress(deleteEverywhere(groupId));

async function deleteEverywhere(groupId: number | string): Promise<void> {
  if (!areGiven(groupId) || isDemo()) return;
  log('MeshUtildeleteGroup:', groupId);
  const home = AppGlobals.UUID;
  const id = whole(groupId);
  const ids = idsOfRoom(id);
  if (id < AppGlobals.SENSOR_GROUP_NUM) {
    const isInUse = await isRoomInUse(ids);
    if (AppGlobals.UUID !== home) return;
    if (isInUse === undefined) return refuseDeletion(MessageCatalog.t('check_net'));
    if (isInUse) return events.emit('delete_group', 0);
  }
  const known = membersOf(id);
  // Another user may have added a lamp to the group that this phone doesn't know yet.
  const deleted = (members: readonly string[]) => {
    cleanUpMembers(home, id, [...new Set([...known, ...members])]);
    if (AppGlobals.UUID === home) AirUtil.changeSceneRoom();
  };
  const refusals = await Promise.all(ids.map(one => updateConfig(one, one === id ? deleted : undefined)));
  if (AppGlobals.UUID !== home) return;
  const refusal = refusals.find(error => error !== undefined);
  if (refusal !== undefined) return refuseDeletion(refusal);
  events.emit('delete_group', 1);
  events.emit('create', HomeChange.GROUPS);
  void cleanUpDeletedGroups(ids);
}

/** Units that leave a user group take over the transition time and the rhythm of its room. */
async function returnToRoom(units: DeviceUnitGroup[], roomId: number, isCurrent: () => boolean): Promise<void> {
  const room = await GroupService.getGroup(roomId);
  if (room.error || !isCurrent()) return;
  const { transitionTime = AppGlobals.SAVE_TRANSITION_TIME, rhythmEffective: isOn = false } = room;
  for (const { bdAddr, unit } of units) lightnessTimeSet(bdAddr, unit, transitionTime);
  const { error, rhythms = [] } = isOn ? await RhythmService.getRhythmList({ homeUid: AppGlobals.UUID, destType: 'group', groupId: roomId }) : {};
  if (error || (isOn && !rhythms.length) || !isCurrent()) return;
  for (const { bdAddr, unit } of units) setRhythm(rhythms, bdAddr, unit, isOn ? 1 : 0);
  FreshUIUtil.getAllDevicesStatus();
  recordTakenOver(units.flatMap(({ bdAddr, unit }) => unitsNow().unit(bdAddr, unit) ?? []), rhythms, isOn, transitionTime);
}

/** The units forget the scenes that they knew through the group alone. */
function forgetGroupScenes(units: DeviceUnitGroup[], groupId: number, scenes: readonly SceneRecord[] = []): void {
  for (const scene of scenes.filter(({ items }) => items?.some(isGroup(groupId)))) {
    for (const { bdAddr, unit } of units) {
      const present = unitsNow().unit(bdAddr, unit);
      if (present) renewPart(present, scene, present.group.filter(id => id !== groupId));
      else deleteDeviceScene(bdAddr, scene.sceneId, unit);
    }
  }
}

/**
 * True if the group no longer exists on the server, whose refusal to delete it is then no error. This happens when a request
 * is repeated after a lost response, or a room that was only partly deleted is deleted again.
 */
export async function isGone(groupId: number): Promise<boolean> {
  const { error, groups } = await GroupService.getGroupList({ homeUid: AppGlobals.UUID });
  return !error && !!groups && !groups.some(group => group.groupId === groupId);
}

/**
 * Deletes a group in the cloud, and cleans up after it. Resolves with the server's error message, if any; then nothing changes.
 * `deleted` is called at once, even if the user has left the home, as a new group may soon get the same id.
 */
export async function updateConfig(groupId: number, deleted?: (members: readonly string[]) => void): Promise<string | undefined> {
  log('MeshUtilupdateConfig:', groupId);
  const home = AppGlobals.UUID;
  const isCurrent = () => AppGlobals.UUID === home;
  const members = await DeviceUnitService.getDeviceUnitGroupList({ homeUid: home, groupId });
  if (members.error) return members.error;
  if (!isCurrent()) return undefined;
  const units = members.deviceUnitGroups ?? [];
  const [group, { scenes }] = await Promise.all([GroupService.getGroup(groupId), SceneService.getSceneList()]);
  if (!isCurrent()) return undefined;
  const { error } = await GroupService.deleteGroup(groupId);
  if (error && !(await isGone(groupId))) return error;
  deleted?.(units.map(({ bdAddr }) => bdAddr));
  if (!isCurrent()) return undefined;
  SaveLocalUtil.deleteGroup(groupId);
  forgetGroupScenes(units, groupId, scenes);
  if (group.error) return undefined;
  StorageUtil.deleteGroupName(groupId, group.name ?? '');
  const room = group.parentGroupId;
  const isInLightRoom = groupId >= AppGlobals.GROUP_START_ID && room !== undefined && room < AppGlobals.LIGHT_GROUP_NUM;
  // If the units are being moved to another group, its settings are sent after these.
  if (isInLightRoom) await returnToRoom(units, room, isCurrent);
  return undefined;
}
