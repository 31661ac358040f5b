import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew, sensorNormalLinkDevice } from '../../commands/SensorUtil/links';
import { SECOND_STEP } from '../../commands/SensorUtil/steps';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonRecord, DeviceSensor } from '../../core/types/cloud';
import type { PendingDeletion, SceneOrGroupId } from '../../core/types/home';
import { answerOf } from '../../mesh/control/ask';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { getControlTarget, sensorControlSet, sensorLinkScene } from '../../mesh/control/sensors';
import { productOf } from '../../mesh/devices/productOf';
import { buttonAt, buttonsAround, recordIndex, targetsOf } from '../configuration/buttonRecord';
import { sendButtonSetting, setOldButton } from '../configuration/configurationButtons';
import { keepRecord, openRecords, unfinishedCommands } from '../configuration/unfinishedRecords';
import { modeOf, sensorOf, targetOf } from '../sensors/actionRecords';
import { controlTarget } from '../sensors/olderSensor';
import { onlyTriggersLamps } from '../sensors/triggers';

/** Removes deleted scenes and groups from the keys of panels and from sensors. */

type Key = PendingDeletion & Required<Pick<PendingDeletion, 'button'>>;

export const isKey = (one: PendingDeletion): one is Key => one.button !== undefined;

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
const { SENSOR_MODE_NORMAL_SERVER } = SensorModeConst;

type Dest = Pick<ButtonCmdDest, 'destType' | 'sceneId' | 'groupId'>;

const isIts = ({ sceneId, groupId }: SceneOrGroupId) => (dest: Dest): boolean =>
  (groupId === undefined ? dest.destType === 'scene' && Number(dest.sceneId) === sceneId : dest.destType === 'group' && Number(dest.groupId) === groupId);
const destOf = ({ destType, destScene: sceneId, destGroup: groupId }: DeviceSensor): Dest => ({ destType, sceneId, groupId });
const destsOf = (cmds: DeviceButtonRecord['cmds'] = []): ButtonCmdDest[] => cmds.flatMap(({ dests }) => dests);

/** A sensor keeps one link for all that it drives, except where it has slots. */
const isSameLink = (one: DeviceSensor, other: DeviceSensor): boolean =>
  one.bdAddr === other.bdAddr && one.unit === other.unit && (one.sensorMode !== SENSOR_MODE_NORMAL_SERVER || one.step1Time === other.step1Time);

/**
 * Finds the keys and sensors that use one of these ids, and removes it from their records. Their other targets stay.
 * `recorded` resolves when the server has saved this.
 */
export function removeFromKeyRecords(numbers: readonly SceneOrGroupId[], { buttons, actions }: Records): { keys: Key[]; recorded: Promise<unknown> } {
  const numberIn = (dests: readonly Dest[]) => numbers.find(number => dests.some(isIts(number)));
  const records: Promise<unknown>[] = [];
  const keys = buttons.flatMap(({ bdAddr, index, cmds }): Key[] => {
    const dests = destsOf(cmds);
    const number = numberIn(dests);
    const { pid, cid } = productOf(bdAddr);
    const button = buttonAt(index, pid, cid);
    // Fusion scenes of the gateway have ids of their own.
    if (button === undefined || !number || cmds[0].function === BTN_FUNC_KEY_ACTION) return [];
    const rest = dests.filter(dest => !numberIn([dest]));
    const func = number.groupId === undefined ? BTN_FUNC_CUSTOM : cmds[0].function;
    records.push(keepRecord({ bdAddr, index, button: { cmds: [{ dests: rest, function: rest.length ? func : BTN_FUNC_NO_USE }], actionTime: 0 } }));
    return [{ bdAddr, ...number, button, ...(rest.length && { rest, func }) }];
  });
  const isLinked = (action: DeviceSensor) => !!numberIn([destOf(action)]);
  const linked = actions.filter(isLinked);
  records.push(...linked.map(({ uid }) => DeviceSensorService.deleteDeviceSensor(uid)));
  // Only in this mode does a sensor have several slots. `step1Time` is then the number of the slot.
  const sensors = linked.map((action): Key => {
    const { bdAddr, sensorMode, step1Time } = action;
    const others = actions.filter(other => !isLinked(other) && isSameLink(action, other)).map(({ uid }) => uid);
    return { bdAddr, ...numberIn([destOf(action)]), sensorMode, button: sensorMode === SENSOR_MODE_NORMAL_SERVER ? step1Time : 0, ...(others.length && { others }) };
  });
  return { keys: [...keys, ...sensors], recorded: Promise.all(records) };
}

const namesOf = (dests: readonly ButtonCmdDest[] = []): string =>
  dests.map(({ destType, sceneId, groupId, bdAddr, unit }) => [destType, sceneId, groupId, bdAddr, unit].join()).sort().join(' ');

const recordPlace = ({ bdAddr, button }: Key): number => {
  const { pid, cid } = productOf(bdAddr);
  return recordIndex(button, pid, cid);
};

/**
 * Returns a check whether someone has set a key to something else since. Call this before the records are loaded, as the server
 * may not have all of them. `isInUse`: a new scene or group has the id by now, and the key may be meant for it.
 */
export function changedKeyCheck(home: string, keys: readonly Key[]): (key: Key, records: Records, isInUse: boolean) => boolean {
  const unfinished = new Map(keys.map(key => [key, unfinishedCommands(home, key.bdAddr, recordPlace(key))]));
  const unfinishedSensors = new Set(openRecords(home).flatMap(record => ('sensorMode' in record ? record.bdAddr : [])));
  return (key, { buttons, actions }, isInUse) => {
    const { bdAddr, button, sensorMode, rest, others = [] } = key;
    const isFormer = isIts(key);
    if (sensorMode !== undefined) {
      const isOfSlot = ({ step1Time }: DeviceSensor) => sensorMode !== SENSOR_MODE_NORMAL_SERVER || step1Time === button;
      const isNew = (action: DeviceSensor) => !others.includes(action.uid) && (isInUse || !isFormer(destOf(action)));
      return unfinishedSensors.has(bdAddr) || actions.some(action => action.bdAddr === bdAddr && isOfSlot(action) && isNew(action));
    }
    const index = recordPlace(key);
    const dests = destsOf(unfinished.get(key) ?? buttons.find(record => record.bdAddr === bdAddr && record.index === index)?.cmds);
    return namesOf(dests) !== namesOf(rest) && (isInUse || !dests.some(isFormer));
  };
}

/** `others`: the remaining targets of the sensor. */
async function tellSensor({ bdAddr, sceneId, button, sensorMode }: Key & Required<Pick<Key, 'sensorMode'>>, others: readonly DeviceSensor[]): Promise<boolean> {
  const { pid, cid } = productOf(bdAddr);
  const targets = others.map(targetOf);
  const [{ function: func, step1Time } = { function: BTN_FUNC_NO_USE, step1Time: 0 }] = others;
  const isOlder = others.some(onlyTriggersLamps) || sensorOf({ bdAddr, unit: 0 }).isOlder;
  const call = () => {
    // Older firmware stores the scene's id, and calls every lamp for it.
    if (sceneId !== undefined) sensorLinkScene(bdAddr, sceneId, 0);
    if (isOlder || !others.length) sensorControlSet(bdAddr, AppGlobals.UNIT0, pid, ...controlTarget(others), cid);
  };
  if (isOlder) {
    // Such a sensor only knows its targets, and reports them only when asked.
    return !!(await answerOf(bdAddr, 'onClientControlTargetStatus', () => {
      call();
      getControlTarget(bdAddr, AppGlobals.UNIT0);
    }, () => true));
  }
  return !!(await quietly(bdAddr, () => buttonVerdict(bdAddr, () => {
    if (sensorMode === SENSOR_MODE_NORMAL_SERVER) return void sensorNormalLinkDevice(bdAddr, button, func, targets);
    // The sensor's firmware may have been upgraded since.
    call();
    sensorLinkDeviceNew(bdAddr, targets, modeOf(sensorMode), pid, cid, step1Time, SECOND_STEP.time, SECOND_STEP.level);
  })));
}

/** Removes the deleted scene or group from the key or sensor. True if the device has accepted the change. */
export async function tellKey(key: Key, { actions }: Records): Promise<boolean> {
  const { bdAddr, button, sensorMode, rest = [], func = BTN_FUNC_CUSTOM, others } = key;
  if (sensorMode !== undefined) return tellSensor({ ...key, sensorMode }, actions.filter(({ uid }) => others?.includes(uid)));
  const targets = targetsOf(rest);
  const percent = rest.at(-1)?.percent ?? 0;
  const { pid, cid } = productOf(bdAddr);
  // The buttons around a big key never start scenes.
  const buttons = [[button, func, percent] as const, ...(key.groupId === undefined ? [] : buttonsAround(button, pid, cid))];
  const workOf = (work: number) => (targets.length ? work : BTN_FUNC_NO_USE);
  const write = async () => {
    for (const [place, work, para] of buttons) {
      const verdict = await quietly(bdAddr, () => buttonVerdict(bdAddr, () => sendButtonSetting(bdAddr, targets, place, workOf(work), para, false)));
      if (!verdict) return verdict;
    }
    return true;
  };
  const verdict = await write();
  if (verdict !== undefined) return verdict;
  // Older panels don't answer this command. A remote that someone has woken meanwhile accepts both, but only obeys this one.
  return await setOldButton(bdAddr, targets, button, workOf(func), percent) && await write() !== false;
}
