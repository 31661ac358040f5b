import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew, sensorNormalLinkDevice } from '../../commands/SensorUtil/links';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonRecord, DeviceSensor } from '../../core/types/cloud';
import type { Forgetting } from '../../core/types/home';
import type { ButtonSceneTarget } from '../../core/types/vendor';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { sensorLinkScene } from '../../mesh/control/sensors';
import { unitsNow } from '../../mesh/devices/units';
import { buttonAt, recordIndex, targetOf } from './buttonRecord';
import { emptyOldButton, sendButtonSetting } from './configurationButtons';
import { keepRecord, unfinishedCommands } from './unfinishedRecords';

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

const { BTN_FUNC_CUSTOM, BTN_FUNC_KEY_ACTION, BTN_FUNC_NO_USE } = AppGlobals;
const { SENSOR_MODE_EXIT, SENSOR_MODE_NORMAL_SERVER } = SensorModeConst;

const productOf = (bdAddr: string) => unitsNow().device(bdAddr) ?? { pid: 0, cid: 0 };

const isTheScene = (sceneId: number) => (dest: ButtonCmdDest): boolean => dest.destType === 'scene' && Number(dest.sceneId) === sceneId;
const destsOf = (cmds: DeviceButtonRecord['cmds'] = []): ButtonCmdDest[] => cmds.flatMap(({ dests }) => dests);

/** Whoever begins it. On record they do nothing from now on, or what else they do; `recorded` ends when the server has it. */
export function freeKeys(sceneId: number, { buttons, actions }: Records): { keys: Key[]; recorded: Promise<unknown> } {
  const isIt = isTheScene(sceneId);
  const records: Promise<unknown>[] = [];
  const keys = buttons.flatMap(({ bdAddr, index, cmds }): Key[] => {
    const dests = destsOf(cmds);
    const { pid, cid } = productOf(bdAddr);
    const button = buttonAt(index, pid, cid);
    // A fusion scene of the gateway has a number of its own.
    if (button === undefined || !dests.some(isIt) || cmds[0].function === BTN_FUNC_KEY_ACTION) return [];
    const rest = dests.filter(dest => !isIt(dest));
    records.push(keepRecord({ bdAddr, index, button: { cmds: [{ dests: rest, function: rest.length ? BTN_FUNC_CUSTOM : BTN_FUNC_NO_USE }], actionTime: 0 } }));
    return [{ bdAddr, sceneId, button, ...(rest.length && { rest }) }];
  });
  const linked = actions.filter(({ destType, destScene }) => destType === 'scene' && Number(destScene) === sceneId);
  records.push(...linked.map(({ uid }) => DeviceSensorService.deleteDeviceSensor(uid)));
  // Only in this mode a sensor has several slots, and says there which one it is.
  const sensors = linked.map(({ bdAddr, sensorMode, step1Time }): Key => ({ bdAddr, sceneId, sensorMode, button: sensorMode === SENSOR_MODE_NORMAL_SERVER ? step1Time : 0 }));
  return { keys: [...keys, ...sensors], recorded: Promise.all(records) };
}

const namesOf = (dests: readonly ButtonCmdDest[] = []): string =>
  dests.map(({ destType, sceneId, groupId, bdAddr, unit }) => [destType, sceneId, groupId, bdAddr, unit].join()).sort().join(' ');

const recordPlace = ({ bdAddr, button }: Key): number => {
  const { pid, cid } = productOf(bdAddr);
  return recordIndex(button, pid, cid);
};

/**
 * Tells whether somebody has given a key something else to do since. To be called before the records are read: the server
 * may not have all of them. `isInUse`: the number is another scene's by now, which the key may be meant to begin.
 */
export function newWork(home: string, keys: readonly Key[]): (key: Key, records: Records, isInUse: boolean) => boolean {
  const unfinished = new Map(keys.map(key => [key, unfinishedCommands(home, key.bdAddr, recordPlace(key))]));
  return (key, { buttons, actions }, isInUse) => {
    const { bdAddr, sceneId, button, sensorMode, rest } = key;
    if (sensorMode !== undefined) {
      const isOfSlot = ({ step1Time }: DeviceSensor) => sensorMode !== SENSOR_MODE_NORMAL_SERVER || step1Time === button;
      return actions.some(action => action.bdAddr === bdAddr && isOfSlot(action) && (isInUse || action.destType !== 'scene' || Number(action.destScene) !== sceneId));
    }
    const place = recordPlace(key);
    const dests = destsOf(unfinished.get(key) ?? buttons.find(record => record.bdAddr === bdAddr && record.index === place)?.cmds);
    return namesOf(dests) !== namesOf(rest) && (isInUse || !dests.some(isTheScene(sceneId)));
  };
}

const sceneTarget = ({ sceneId }: ButtonCmdDest): ButtonSceneTarget => ({ apperanceType: 'scene', sceneId: Number(sceneId), name: '', delayTime: 0, sort: 0 });

/** Answers whether the device has taken it. */
export async function tellKey({ bdAddr, sceneId, button, sensorMode, rest = [] }: Key): Promise<boolean> {
  const { pid, cid } = productOf(bdAddr);
  const say = () => {
    if (sensorMode === undefined) {
      const targets = rest.map(dest => (dest.destType === 'scene' ? sceneTarget(dest) : targetOf(dest)));
      return sendButtonSetting(bdAddr, targets, button, targets.length ? BTN_FUNC_CUSTOM : BTN_FUNC_NO_USE, 0, false);
    }
    if (sensorMode === SENSOR_MODE_NORMAL_SERVER) return void sensorNormalLinkDevice(bdAddr, button, BTN_FUNC_NO_USE, []);
    // Older ones know the scene by its number.
    sensorLinkScene(bdAddr, sceneId, 0);
    sensorLinkDeviceNew(bdAddr, [], SENSOR_MODE_EXIT, pid, cid, 0, 0, 0);
  };
  const verdict = await quietly(bdAddr, () => buttonVerdict(bdAddr, say));
  // Only an older panel is silent to this, and each of its keys does one thing.
  return verdict ?? (sensorMode === undefined && (await emptyOldButton(bdAddr, button)));
}
