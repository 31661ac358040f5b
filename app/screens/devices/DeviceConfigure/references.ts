import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DeviceButtonRecord, DeviceSensor, DeviceUnit, GroupRecord, GroupType } from '../../../core/types/cloud';
import { recordOfUnit, type CloudUnits } from '../../../home/data/cloudUnits';
import type { PlainScene } from '../../../home/scenes/plainScenes';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { unitsAt, unitsNow } from '../../../mesh/devices/units';

/** A unit or a group that others may refer to. */
export interface Referred {
  isGroup: boolean;
  /** A group's number, or the address of a unit's device. */
  controlId: string | number;
  /** `UNIT_MASK_ALL` for a desk lamp, whose units others refer to one by one. */
  unitIndex: number;
}

interface Destination {
  destType: string;
  groupId?: number | string;
  bdAddr?: string;
  unit?: number;
  sceneId?: number;
}

const isIt = ({ isGroup, controlId, unitIndex }: Referred, { destType, groupId, bdAddr, unit }: Destination): boolean => (
  isGroup ? destType === 'group' && Number(groupId) === Number(controlId)
    : destType === 'unit' && bdAddr === controlId && [Number(unit), AppGlobals.UNIT_MASK_ALL].includes(unitIndex)
);

export const scenesOf = (referred: Referred, scenes: readonly PlainScene[]): PlainScene[] => scenes.filter(({ items }) => items.some(item => isIt(referred, item)));

/** Whether a destination reaches the unit or group, also through one of its groups or a scene that contains it. */
export function reaches(referred: Referred, scenes: readonly PlainScene[]): (destination: Destination) => boolean {
  const { isGroup, controlId, unitIndex } = referred;
  const units = isGroup ? unitsNow().group(Number(controlId)).slice(0, 1) : unitsAt(String(controlId), unitIndex);
  const groups = new Set(units.flatMap(({ group }) => group));
  const held = new Set(scenesOf(referred, scenes).map(({ sceneId }) => sceneId));
  return destination => {
    const { destType, groupId, sceneId } = destination;
    if (destType === 'scene') return held.has(Number(sceneId));
    return isIt(referred, destination) || (destType === 'group' && groups.has(Number(groupId)));
  };
}

/** What the home has on record. */
export interface HomeRecords {
  units: CloudUnits;
  groups: readonly GroupRecord[];
}

interface Source extends Partial<Pick<DeviceUnit, 'pid' | 'cid' | 'appId'>> {
  btAddr: string;
  name: string;
  roomId: number;
  roomName: string;
  isReachable: boolean;
}

function sourceOf(btAddr: string, record: DeviceUnit | undefined, groups: readonly GroupRecord[], roomType: GroupType, baseRoom: number): Source {
  const room = groups.find(({ groupType, groupId }) => groupType === roomType && Number(groupId) !== baseRoom && record?.group?.includes(Number(groupId)));
  const { name = '', pid, cid, appId } = record ?? {};
  const isPower = !!record && DeviceFunctionByPidCidUtil.isPower(record.pid, record.cid);
  return {
    btAddr, name, pid, cid, appId, roomId: Number(room?.groupId ?? baseRoom), roomName: room?.name ?? MessageCatalog.t('room0'),
    isReachable: isPower || !!unitsNow().device(btAddr),
  };
}

export interface ButtonReference extends Source {
  /** Counted from 1, as on the panel. */
  button: number;
  buttonName: string;
}

/** One reference per command, panel by panel. */
export function buttonReferences(buttons: readonly DeviceButtonRecord[], isReached: (destination: Destination) => boolean, { units, groups }: HomeRecords): ButtonReference[] {
  const panels = new Map<string, ButtonReference[]>();
  for (const { bdAddr, index, name, cmds } of buttons) {
    const record = units.ofDevice.get(bdAddr)?.find(({ appearanceType }) => appearanceType === AppGlobals.SWITCH_TYPE);
    const source = sourceOf(bdAddr, record, groups, AppGlobals.GROUP_TYPE_LIGHT, 0);
    const found = cmds.filter(({ dests }) => dests?.some(isReached)).map(() => ({ ...source, button: Number(index) + 1, buttonName: name }));
    if (found.length) panels.set(bdAddr, [...(panels.get(bdAddr) ?? []), ...found]);
  }
  return [...panels.values()].flatMap(references => references.sort((a, b) => a.button - b.button));
}

export interface SensorReference extends Source {
  unitIndex: number;
  version: string;
}

export function sensorReferences(sensors: readonly DeviceSensor[], isReached: (destination: Destination) => boolean, { units, groups }: HomeRecords): SensorReference[] {
  return sensors
    .filter(({ destType, destGroup: groupId, destBdAddr: bdAddr, destUnit: unit, destScene: sceneId }) => isReached({ destType, groupId, bdAddr, unit, sceneId }))
    .map(({ bdAddr, unit }) => ({
      ...sourceOf(bdAddr, recordOfUnit(units.ofDevice.get(bdAddr), Number(unit)), groups, AppGlobals.GROUP_TYPE_SENSOR, AppGlobals.CURTAIN_GROUP_NUM),
      unitIndex: Number(unit), version: AppGlobals.ALL_DEVICES_UNITS.find(({ controlId }) => controlId === bdAddr)?.version ?? '',
    }));
}
