import { SceneService } from '../../cloud/services/SceneService';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import { readHome } from '../../core/homeDocuments';
import { sharedInHome } from '../../core/sharedInHome';
import type { CloudReply, SceneItem } from '../../core/types/cloud';
import type { DeviceUnitRecord } from '../../core/types/mesh';
import { answerOrCopy } from '../../core/withTimeout';
import { BleUtil } from '../../mesh/BleUtil';
import { whole } from '../../mesh/control/addressing';
import { senderAddress } from '../../mesh/control/sender';
import { setDevice } from '../../mesh/control/shownState';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { indexUnits, type UnitIndex } from '../../mesh/devices/unitIndex';
import { productAbilities } from '../../mesh/devices/unitRules';
import { MeshProfileConst } from '../../mesh/profile';
import { QxBleApi } from '../../mesh/QxBleApi';
import { FreshUIUtil } from '../data/FreshUIUtil';
import { sceneUtil } from './sceneUtil';

/**
 * Not every member reports its state after a scene was recalled. It is calculated from the scene
 * and written to the bridge's cache; nothing here is sent to a device.
 */

interface SceneRecallStatus {
  sceneId: number;
  /** 1: `addr` is virtual, or one byte for a group. 2: a Bluetooth address, least significant byte first. */
  srcType: number;
  addr: number[];
  unitIndex?: number;
}

/** Rhythm types from this one on change with the time of day. */
const FIRST_MOVING_RHYTHM = 7;

/** The effect of one scene item on one unit. */
interface SceneMember {
  btAddr: string;
  unit: number;
  isHsl: boolean;
  isCtl: boolean;
  isLevel: boolean;
  /** Missing for a unit that the mesh has not reported. */
  record?: DeviceUnitRecord;
  /** The group through which the unit belongs to the scene. */
  groupId?: number;
}

type Sender = { groupId: number } | { btAddr: string; unit: number } | undefined;

function setMember(member: SceneMember, item: SceneItem): void {
  const { isHsl, isCtl, isLevel, btAddr, unit } = member;
  const level = BleUtil.percent2Level(item.level);
  setDevice(isHsl, isCtl, isLevel, btAddr, unit, level, item.temperature, item.hue, item.saturation, item.onOff ? 1 : 0, item.deltaUV);
}

function groupMembers(groupId: number, units: UnitIndex): SceneMember[] {
  return units.group(groupId).map(record => (
    { btAddr: record.controlId, unit: record.index, ...productAbilities(record.pid, record.cid), record, groupId }
  ));
}

function membersOf(item: SceneItem, units: UnitIndex): SceneMember[] {
  if (item.destType === 'group') return groupMembers(whole(item.groupId ?? -1), units);
  const { bdAddr = '', unit = 0, isHsl, isCtl, isLevel } = item;
  const device = units.device(bdAddr);
  // These sensors show their load as unit 1.
  const isLoad = !!device && DeviceFunctionByPidCidUtil.isMultipleLoadsSensor(device.pid, device.cid);
  return [{ btAddr: bdAddr, unit: isLoad ? 1 : unit, isHsl, isCtl, isLevel, record: units.unit(bdAddr, unit) }];
}

/** Who recalled the scene: a group or a unit. Undefined means that it applies to all members. */
function senderOf({ srcType, addr, unitIndex = 0 }: SceneRecallStatus): Sender {
  if (srcType === MeshProfileConst.SOURCE_ADDRESS_VIRTUAL) return addr.length === 1 ? { groupId: addr[0] & 0xff } : undefined;
  const btAddr = senderAddress({ srcType, addr });
  return btAddr ? { btAddr, unit: unitIndex } : undefined;
}

function isInGroup({ record }: SceneMember, groupId: number): boolean {
  return !!record?.group.includes(groupId);
}

/** Shows the scene on one member and sets its scene mark, unless it follows a rhythm. */
function recallMember(member: SceneMember, item: SceneItem, mark?: number): void {
  const rhythm = BleUtil.rhythmStringToValue(item.rhythmType ?? '');
  const { btAddr, unit, isCtl, isLevel, groupId, record } = member;
  if (rhythm < FIRST_MOVING_RHYTHM || (groupId !== undefined && !isLevel)) {
    setMember(member, item);
    if (mark !== undefined) QxBleApi.setDeviceSceneToggle(btAddr, unit, mark);
    return;
  }
  const level = BleUtil.percent2Level(item.level);
  // The item of a colour lamp may have no colour temperature: the lamp then keeps its last one.
  const white = item.temperature < 0 ? record?.temperature ?? item.temperature : item.temperature;
  sceneUtil.sceneRecallRhythm(btAddr, unit, isCtl, isLevel, rhythm, level, white, groupId ?? 0, groupId !== undefined);
}

/** A unit that recalled the scene only for itself uses the first item that applies to it. */
function recallUnit(sender: { btAddr: string; unit: number }, items: SceneItem[], units: UnitIndex, sceneId: number): void {
  for (const item of items) {
    const isOwnItem = item.bdAddr === sender.btAddr && item.unit === sender.unit;
    const member = item.destType === 'group'
      ? membersOf(item, units).find(({ btAddr, unit }) => btAddr === sender.btAddr && unit === sender.unit)
      : isOwnItem ? membersOf(item, units)[0] : undefined;
    if (!member) continue;
    recallMember(member, item);
    QxBleApi.setDeviceSceneToggle(sender.btAddr, sender.unit, sceneId);
    return;
  }
}

/**
 * Timeout for the cloud, as long as a page takes to open. A scene shown later would overwrite the state from commands sent
 * since, and its editor would save the state from before the scene.
 */
const CLOUD_MS = 300;

/** When the devices' timers start a scene, each device reports it. All reports share one request. */
const askScene = sharedInHome((sceneId: number) => SceneService.getScene(sceneId));

/** The scene from the cloud, or the phone's copy if the cloud is slow or unreachable. */
export const readScene = (sceneId: number): Promise<CloudReply<{ items?: SceneItem[] }>> =>
  answerOrCopy(askScene(sceneId), () => readHome('homeScene')?.scenes.find(scene => scene.sceneId === sceneId), CLOUD_MS);

const enqueue = createQueue();

/** Applies the scene, then asks the bridge for the result. Scenes are applied in the order of their recall, whichever the cloud returns first. */
function withScene(sceneId: number, apply: (items: SceneItem[], units: UnitIndex) => void): Promise<void> {
  const home = AppGlobals.UUID;
  const asked = readScene(sceneId);
  return enqueue(async () => {
    const scene = await asked;
    if (scene.error || AppGlobals.UUID !== home) return;
    apply(scene.items ?? [], indexUnits(AppGlobals.ALL_DEVICES_UNITS));
    FreshUIUtil.getAllDevicesStatus();
  });
}

export function updateStatusByScene(status: SceneRecallStatus): Promise<void> {
  const sceneId = status.sceneId & 0xff;
  const sender = senderOf(status);
  return withScene(sceneId, (items, units) => {
    if (sender && 'btAddr' in sender) return recallUnit(sender, items, units, sceneId);
    for (const item of items) {
      for (const member of membersOf(item, units)) {
        if (!sender || isInGroup(member, sender.groupId)) recallMember(member, item, sceneId);
      }
    }
  });
}

/** Curtains with a newer profile don't move when a scene ends. */
function switchOff({ btAddr, unit, record }: SceneMember, units: UnitIndex): void {
  const isStaying = record?.apperanceType === AppGlobals.CURTAIN_TYPE && Number(units.device(btAddr)?.profileVer) > 0;
  if (!isStaying) setDevice(false, false, false, btAddr, unit, 0, 0, 0, 0, 0);
}

/** The scene mark tells whether the unit already shows the scene. If so, the toggle ends it. */
function setDeviceToggle(member: SceneMember, item: SceneItem, units: UnitIndex, sceneId: number): void {
  const { btAddr, unit } = member;
  const isShown = String(QxBleApi.getDeviceSceneToggle(btAddr, unit)) === String(sceneId);
  if (isShown) switchOff(member, units);
  else setMember(member, item);
  QxBleApi.setDeviceSceneToggle(btAddr, unit, isShown ? AppGlobals.SCENE_TOGGLE_INIT : sceneId);
}

export function updateStatusBySceneToggle(sceneId: number): Promise<void> {
  return withScene(sceneId, (items, units) => {
    for (const item of items) for (const member of membersOf(item, units)) setDeviceToggle(member, item, units, sceneId);
  });
}

/** Only a group limits the members that a scene's end applies to; a report from a single unit applies to all. */
export function updateStatusBySceneOff(status: SceneRecallStatus, sceneId: number): Promise<void> {
  const sender = senderOf(status);
  const groupId = sender && 'groupId' in sender ? sender.groupId : undefined;
  return withScene(sceneId, (items, units) => {
    for (const item of items) {
      for (const member of membersOf(item, units)) {
        if (groupId === undefined || isInGroup(member, groupId)) switchOff(member, units);
      }
    }
  });
}
