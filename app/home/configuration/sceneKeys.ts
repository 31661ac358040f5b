import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew, sensorNormalLinkDevice } from '../../commands/SensorUtil/links';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceButtonRecord, DeviceSensor } from '../../core/types/cloud';
import type { Forgetting } from '../../core/types/home';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { sensorLinkScene } from '../../mesh/control/sensors';
import { unitsNow } from '../../mesh/devices/units';
import { buttonAt, keepButton, recordIndex } from './buttonRecord';
import { sendButtonSetting } from './configurationButtons';

/** Keys of panels, and sensors, that begin a scene. */

type Key = Forgetting & Required<Pick<Forgetting, 'sceneId' | 'button'>>;

export const isKey = (one: Forgetting): one is Key => one.button !== undefined;

interface Records {
  buttons: readonly DeviceButtonRecord[];
  actions: readonly DeviceSensor[];
}

/** Undefined when they cannot be read. */
export async function readKeys(): Promise<Records | undefined> {
  const [{ deviceButtons: buttons }, { sensors: actions }] = await Promise.all([DeviceButtonService.getDeviceButtonList('', AppGlobals.UUID), DeviceSensorService.getSensorList()]);
  return buttons && actions && { buttons, actions };
}

const { BTN_FUNC_SCENE, BTN_FUNC_SCENE_TOGGLE, BTN_FUNC_NO_USE } = AppGlobals;
const { SENSOR_MODE_EXIT, SENSOR_MODE_NORMAL_SERVER } = SensorModeConst;

const productOf = (bdAddr: string) => unitsNow().device(bdAddr) ?? { pid: 0, cid: 0 };

const begins = (sceneId: number) => ({ cmds }: DeviceButtonRecord): boolean =>
  cmds.some(({ function: func, dests }) => (func === BTN_FUNC_SCENE || func === BTN_FUNC_SCENE_TOGGLE) && dests.some(dest => Number(dest.sceneId) === sceneId));

/** Whoever begins it. On record they do nothing from now on. */
export function freeKeys(sceneId: number, { buttons, actions }: Records): Key[] {
  const keys = buttons.filter(begins(sceneId)).flatMap(({ bdAddr, index }): Key[] => {
    const { pid, cid } = productOf(bdAddr);
    const button = buttonAt(index, pid, cid);
    if (button === undefined) return [];
    keepButton(bdAddr, recordIndex(button, pid, cid), BTN_FUNC_NO_USE, []);
    return [{ bdAddr, sceneId, button }];
  });
  const linked = actions.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId);
  for (const { uid } of linked) void DeviceSensorService.deleteDeviceSensor(uid);
  // Only in this mode a sensor has several slots, and says there which one it is.
  return [...keys, ...linked.map(({ bdAddr, sensorMode, step1Time }): Key => ({ bdAddr, sceneId, sensorMode, button: sensorMode === SENSOR_MODE_NORMAL_SERVER ? step1Time : 0 }))];
}

/** Somebody has given it something else to do since. */
export function hasNewWork({ bdAddr, sceneId, button, sensorMode }: Key, { buttons, actions }: Records): boolean {
  if (sensorMode !== undefined) return actions.some(action => action.bdAddr === bdAddr && !(action.destType === 'scene' && Number(action.destScene) === sceneId));
  const { pid, cid } = productOf(bdAddr);
  const record = buttons.find(({ bdAddr: panel, index }) => panel === bdAddr && index === recordIndex(button, pid, cid));
  return !!record && record.cmds.some(({ dests }) => dests.length) && !begins(sceneId)(record);
}

/** Answers whether the device has taken it. */
export async function tellKey({ bdAddr, sceneId, button, sensorMode }: Key): Promise<boolean> {
  const { pid, cid } = productOf(bdAddr);
  const say = () => {
    if (sensorMode === undefined) return sendButtonSetting(bdAddr, [], button, BTN_FUNC_NO_USE, 0, false);
    if (sensorMode === SENSOR_MODE_NORMAL_SERVER) return void sensorNormalLinkDevice(bdAddr, button, BTN_FUNC_NO_USE, []);
    // Older ones know the scene by its number.
    sensorLinkScene(bdAddr, sceneId, 0);
    sensorLinkDeviceNew(bdAddr, [], SENSOR_MODE_EXIT, pid, cid, 0, 0, 0);
  };
  return (await quietly(bdAddr, () => buttonVerdict(bdAddr, say))) === true;
}
