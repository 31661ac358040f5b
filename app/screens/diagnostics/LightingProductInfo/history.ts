import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import type { DeviceUnit, SceneRecord } from '../../../core/types/cloud';
import { MeshUtil } from '../../../home/MeshUtil';
import { BleUtil } from '../../../mesh/BleUtil';
import { MeshProfileConst as Profile } from '../../../mesh/profile';
import type { BridgeEvents } from '../../../mesh/QxBleApi';

export interface HistoryEntry {
  /** Who has done what. */
  info: string;
  timeInfo: string;
}

export type Change = BridgeEvents['onStatusChangeHistory']['changeHistory'][number];

const { t } = MessageCatalog;

export const sceneName = (scenes: readonly SceneRecord[], sceneId: number): string =>
  scenes.find(scene => scene.sceneId === sceneId)?.name ?? `${t('sensor_scene')}${sceneId}`;

const switched = (value: number): string => `-${t(value === 1 ? 'on' : 'off')}`;
const switchedAuto = (value: number): string => `${switched(value)}(Auto)`;
const levelled = (value: number): string => `-${t('level')}(${BleUtil.qxLevelPercent(value)}%)`;
const recalled = (value: number, scenes: readonly SceneRecord[]): string => `-${sceneName(scenes, value)}(${t('sensor_scene')})`;

/** Texts for ranges of operations. */
const actions: readonly [first: number, last: number, text: (value: number, scenes: readonly SceneRecord[]) => string][] = [
  [Profile.QX_PROFILE_CORE_OP_SCENE_RECALL, Profile.QX_PROFILE_CORE_OP_SCENE_OFF_AUTO_ACKALL, recalled],
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE, Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_SCENE, recalled],
  [Profile.QX_PROFILE_CORE_OP_ONOFF_SET_WITH_AUTO, Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_WITH_AUTO_ACKALL, switchedAuto],
  [Profile.QX_PROFILE_CORE_OP_ONOFF_SET, Profile.QX_PROFILE_CORE_OP_ONOFF_TOGGLE_OFF_AUTO_ACKALL, switched],
  [Profile.QX_PROFILE_CORE_OP_LEVEL_SET, Profile.QX_PROFILE_CORE_OP_HSL_SATURATION_TOGGLE_SET_ACKALL, levelled],
  [Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF, Profile.QX_PROFILE_CORE_OP_SENSOR_DATA_FUNC_ONOFF, levelled],
];

/** A virtual address is filled up with two bytes of 255. */
function senderOf(addr: readonly number[], raw: string): string {
  const isVirtual = addr.length === 6 && addr.slice(4).every(byte => (byte & 0xff) === 0xff);
  return (isVirtual && MeshUtil.getBtAddr(addr.slice(0, 4))) || raw;
}

/** Who has switched a lamp, as the lamp has stored it. Other lamps and phones are shown by their addresses. */
export function historyOf(changes: readonly Change[], units: readonly DeviceUnit[], scenes: readonly SceneRecord[]): HistoryEntry[] {
  return changes.map(({ addr, utcTime, opcode, value }) => {
    const raw = BleUtil.byte2BtAddr(addr);
    const btAddr = senderOf(addr, raw);
    const sender = units.find(({ bdAddr, appearanceType }) => bdAddr === btAddr && appearanceType !== AppGlobals.LIGHT_TYPE);
    const operation = opcode & 0xffff;
    const action = actions.find(([first, last]) => operation >= first && operation <= last)?.[2];
    return {
      info: (sender ? `${sender.name}(${sender.appearanceType})` : raw) + (action?.(value & 0xffff, scenes) ?? ''),
      timeInfo: BleUtil.timestamp2Time(utcTime),
    };
  });
}
