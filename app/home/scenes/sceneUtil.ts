import { AppGlobals } from '../../core/AppGlobals';
import { fromStored, homeKey } from '../../core/ConfigStore';
import { readHome } from '../../core/homeDocuments';
import type { RhythmPoint, SceneItem } from '../../core/types/cloud';
import { areGiven, controlAddress, whole } from '../../mesh/control/addressing';
import { DeviceStorageConst } from '../../mesh/control/DeviceStorageConst';
import { setGroupOnOff } from '../../mesh/control/groups';
import { OneCmdMultiDevicesUtil } from '../../mesh/control/OneCmdMultiDevicesUtil';
import { sceneDelay, sceneFunction, sceneParameter } from '../../mesh/control/scenePart';
import { setDevice } from '../../mesh/control/shownState';
import { type RhythmNode, rhythmNow } from '../../mesh/day/rhythmNow';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { MeshProfileConst as Profile } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';

/** Scenes with parameters, and daylight rhythms in scenes. */

/** `isAuto`: by a rule of a switch or of the app, not by hand. */
function recall(sceneId: number, isAuto: boolean): void {
  if (!areGiven(sceneId)) return;
  const { BROADCAST_ADDR, UNIT_MASK_ALL, TRANSITION_TIME, DELAY, ACK_TYPE_NONE } = AppGlobals;
  if (DeviceFunctionTable.IS_ONE_CMD_MULTI_DEVICES_LIGHTS) {
    const groups = OneCmdMultiDevicesUtil.getGroupsByScene(sceneId);
    QxBleApi.sceneRecallWithGroups(BROADCAST_ADDR, UNIT_MASK_ALL, sceneId, TRANSITION_TIME, DELAY, ACK_TYPE_NONE, isAuto, groups);
  } else if (isAuto) {
    QxBleApi.sceneRecallAuto(BROADCAST_ADDR, UNIT_MASK_ALL, sceneId, TRANSITION_TIME, DELAY, ACK_TYPE_NONE);
  } else {
    QxBleApi.sceneRecall(BROADCAST_ADDR, UNIT_MASK_ALL, sceneId, TRANSITION_TIME, DELAY, ACK_TYPE_NONE);
  }
}

function sceneAddWithParameterGroup(
  groupId: number | string, sceneId: number, isHsl: boolean, isCtl: boolean, isLevel: boolean, hue: number,
  level: number, temperature: number, onOff: boolean, transitionTime: number, delay: number,
): void {
  const functionId = sceneFunction({ isHsl, isCtl, isLevel, hue });
  const parameter = sceneParameter(functionId, { onOff, level, temperature, hue });
  QxBleApi.sceneAddWithParameterGroup(
    whole(groupId), whole(sceneId), functionId, parameter, transitionTime, sceneDelay(delay), AppGlobals.ACK_TYPE_NONE,
  );
}

/** Function id that a unit stores for an item with a daylight rhythm. */
function rhythmFunction({ isHsl, isCtl, isLevel }: Pick<SceneItem, 'isHsl' | 'isCtl' | 'isLevel'>, rhythmValue: number): number {
  if (isCtl) return rhythmValue;
  if (isHsl) return AppGlobals.QX_PROFILE_FUNCTION_ID_HSL;
  return isLevel ? Profile.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL : AppGlobals.QX_PROFILE_FUNCTION_ID_ONOFF;
}

function sceneAddRhythm(
  btAddr: string, unit: number, sceneId: number, isHsl: boolean, isCtl: boolean, isLevel: boolean, hue: number, level: number,
  temperature: number, onOff: boolean, _deltaUv: number, transitionTime: number, delay: number, rhythmValue: number, ackType: number, saturation?: number,
): void {
  const functionId = rhythmFunction({ isHsl, isCtl, isLevel }, rhythmValue);
  // Rhythm ids overlap with other function ids, so the format is chosen here. A lamp without colour temperature only stores the level.
  const layout = isCtl ? AppGlobals.QX_PROFILE_FUNCTION_ID_CTL : functionId;
  const parameter = sceneParameter(layout, { onOff, level, temperature: isCtl ? temperature : 0, hue, saturation });
  QxBleApi.sceneAddWithParameter(controlAddress(btAddr), unit, sceneId, functionId, parameter, transitionTime, sceneDelay(delay), ackType);
}

/** Updates the bridge's cache with what a lamp with this rhythm shows now. `level` is a mesh level. */
function syncSceneRhythm(
  longitude: number, latitude: number, btAddr: string, unit: number, nodes: readonly RhythmNode[],
  isCtl: boolean, _isLevel: boolean, functionId: number, level: number, temperature: number,
): void {
  const now = rhythmNow(longitude, latitude, nodes);
  if (!now) return;
  const followsLevel = functionId === Profile.QX_PROFILE_FUNCTION_ID_ASTRO_CTL || functionId === Profile.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL;
  const shownLevel = !isCtl || followsLevel ? now.lightness : level;
  const shownTemperature = functionId === Profile.QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL ? temperature : now.temperature;
  setDevice(false, isCtl, true, btAddr, unit, shownLevel, shownTemperature, 0, 0, 1, 0);
}

type NodeOwner = Pick<RhythmPoint, 'destType' | 'groupId' | 'bdAddr' | 'unit'>;

const ownerKey = ({ destType, groupId, bdAddr, unit }: NodeOwner) => (destType === 'group' ? `group ${groupId}` : `${bdAddr} ${unit}`);

/** Cached, as each member of a recalled scene looks up its own nodes. */
const nodesByOwner = fromStored(() => {
  const byOwner = new Map<string, RhythmPoint[]>();
  for (const node of readHome('homeRhythm')?.rhythms ?? []) {
    const nodes = byOwner.get(ownerKey(node));
    if (nodes) nodes.push(node);
    else byOwner.set(ownerKey(node), [node]);
  }
  return byOwner;
});

function rhythmNodes(owner: NodeOwner): readonly RhythmNode[] {
  return nodesByOwner(homeKey(AppGlobals.UUID, 'homeRhythm')).get(ownerKey(owner)) ?? AppGlobals.DEFAULT_SCENE_RHYTHM_DATA;
}

/** Shows a recalled rhythm item on its unit and marks its group as on. */
function sceneRecallRhythm(
  btAddr: string, unit: number, isCtl: boolean, isLevel: boolean, functionId: number,
  level: number, temperature: number, groupId: number, isGroup: boolean,
): void {
  const nodes = rhythmNodes(isGroup ? { destType: 'group', groupId } : { destType: 'unit', bdAddr: btAddr, unit });
  syncSceneRhythm(AppGlobals.LONGITUDE, AppGlobals.LATITUDE, btAddr, unit, nodes, isCtl, isLevel, functionId, level, temperature);
  if (isGroup) setGroupOnOff(groupId, 1);
}

export const sceneUtil = {
  sceneByAuto: (sceneId: number) => recall(sceneId, true),
  sceneByManual: (sceneId: number) => recall(sceneId, false),
  sceneAddWithParameterGroup,
  sceneAddRhythm,
  sceneRecallRhythm,
  syncSceneRhythm,

  /** `name`: the scene's name, "#" and the id of its room. */
  updateSceneName(sceneId: number | string, name: string): void {
    if (areGiven(sceneId)) QxBleApi.setSceneName(DeviceStorageConst.StorageSetTypeAdd, whole(sceneId), name);
  },

  deleteSceneName(sceneId: number | string, name: string): void {
    if (areGiven(sceneId)) QxBleApi.setSceneName(DeviceStorageConst.StorageSetTypeDel, whole(sceneId), name);
  },

  storagePingCheck: () => QxBleApi.storagePingCheck(),
};
