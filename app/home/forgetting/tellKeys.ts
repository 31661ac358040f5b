import { DeviceButtonService } from '../../cloud/services/DeviceButtonService';
import { DeviceSensorService } from '../../cloud/services/DeviceSensorService';
import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew, sensorNormalLinkDevice } from '../../commands/SensorUtil/links';
import { SECOND_STEP } from '../../commands/SensorUtil/steps';
import { AppGlobals } from '../../core/AppGlobals';
import type { ButtonCmdDest, DeviceButtonRecord, DeviceSensor } from '../../core/types/cloud';
import type { Forgetting, NumberOfHome } from '../../core/types/home';
import { answerOf } from '../../mesh/control/ask';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { getControlTarget, sensorControlSet, sensorLinkScene } from '../../mesh/control/sensors';
import { unitsNow } from '../../mesh/devices/units';
import { buttonAt, recordIndex, targetsOf } from '../configuration/buttonRecord';
import { sendButtonSetting, setOldButton } from '../configuration/configurationButtons';
import { keepRecord, openRecords, unfinishedCommands } from '../configuration/unfinishedRecords';
import { modeOf, sensorOf, targetOf } from '../sensors/actionRecords';
import { isCall } from '../sensors/calls';
import { controlTarget } from '../sensors/olderSensor';

/** Keys of panels, and sensors, that begin a scene or switch a group which is gone. */

type Key = Forgetting & Required<Pick<Forgetting, 'button'>>;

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
const { SENSOR_MODE_NORMAL_SERVER } = SensorModeConst;

const productOf = (bdAddr: string) => unitsNow().device(bdAddr) ?? { pid: 0, cid: 0 };

type Dest = Pick<ButtonCmdDest, 'destType' | 'sceneId' | 'groupId'>;

const isIts = ({ sceneId, groupId }: NumberOfHome) => (dest: Dest): boolean =>
  (groupId === undefined ? dest.destType === 'scene' && Number(dest.sceneId) === sceneId : dest.destType === 'group' && Number(dest.groupId) === groupId);
const destOf = ({ destType, destScene: sceneId, destGroup: groupId }: DeviceSensor): Dest => ({ destType, sceneId, groupId });
const destsOf = (cmds: DeviceButtonRecord['cmds'] = []): ButtonCmdDest[] => cmds.flatMap(({ dests }) => dests);

/** A sensor keeps one link for all that it drives, except where it has slots. */
const isSameLink = (one: DeviceSensor, other: DeviceSensor): boolean =>
  one.bdAddr === other.bdAddr && one.unit === other.unit && (one.sensorMode !== SENSOR_MODE_NORMAL_SERVER || one.step1Time === other.step1Time);

/** Whoever begins or switches one of them. On record they do nothing from now on, or what else they do; `recorded` ends when the server has it. */
export function freeKeys(numbers: readonly NumberOfHome[], { buttons, actions }: Records): { keys: Key[]; recorded: Promise<unknown> } {
  const numberIn = (dests: readonly Dest[]) => numbers.find(number => dests.some(isIts(number)));
  const records: Promise<unknown>[] = [];
  const keys = buttons.flatMap(({ bdAddr, index, cmds }): Key[] => {
    const dests = destsOf(cmds);
    const number = numberIn(dests);
    const { pid, cid } = productOf(bdAddr);
    const button = buttonAt(index, pid, cid);
    // A fusion scene of the gateway has a number of its own.
    if (button === undefined || !number || cmds[0].function === BTN_FUNC_KEY_ACTION) return [];
    const rest = dests.filter(dest => !numberIn([dest]));
    const func = number.groupId === undefined ? BTN_FUNC_CUSTOM : cmds[0].function;
    records.push(keepRecord({ bdAddr, index, button: { cmds: [{ dests: rest, function: rest.length ? func : BTN_FUNC_NO_USE }], actionTime: 0 } }));
    return [{ bdAddr, ...number, button, ...(rest.length && { rest, func }) }];
  });
  const isLinked = (action: DeviceSensor) => !!numberIn([destOf(action)]);
  const linked = actions.filter(isLinked);
  records.push(...linked.map(({ uid }) => DeviceSensorService.deleteDeviceSensor(uid)));
  // Only in this mode a sensor has several slots, and says there which one it is.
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
 * Tells whether somebody has given a key something else to do since. To be called before the records are read: the server
 * may not have all of them. `isInUse`: the number is another's by now, which the key may be meant for.
 */
export function newWork(home: string, keys: readonly Key[]): (key: Key, records: Records, isInUse: boolean) => boolean {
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
    const place = recordPlace(key);
    const dests = destsOf(unfinished.get(key) ?? buttons.find(record => record.bdAddr === bdAddr && record.index === place)?.cmds);
    return namesOf(dests) !== namesOf(rest) && (isInUse || !dests.some(isFormer));
  };
}

/** `others`: what else it drives. */
async function tellSensor({ bdAddr, sceneId, button, sensorMode }: Key & Required<Pick<Key, 'sensorMode'>>, others: readonly DeviceSensor[]): Promise<boolean> {
  const { pid, cid } = productOf(bdAddr);
  const targets = others.map(targetOf);
  const [{ function: func, step1Time } = { function: BTN_FUNC_NO_USE, step1Time: 0 }] = others;
  const isOlder = others.some(isCall) || sensorOf({ bdAddr, unit: 0 }).isOlder;
  const call = () => {
    // With older firmware it knows the scene by its number, and calls every lamp for it.
    if (sceneId !== undefined) sensorLinkScene(bdAddr, sceneId, 0);
    if (isOlder || !others.length) sensorControlSet(bdAddr, AppGlobals.UNIT0, pid, ...controlTarget(others), cid);
  };
  if (isOlder) {
    // It knows only whom it calls, and says so when it is asked.
    return !!(await answerOf(bdAddr, 'onClientControlTargetStatus', () => {
      call();
      getControlTarget(bdAddr, AppGlobals.UNIT0);
    }, () => true));
  }
  return !!(await quietly(bdAddr, () => buttonVerdict(bdAddr, () => {
    if (sensorMode === SENSOR_MODE_NORMAL_SERVER) return void sensorNormalLinkDevice(bdAddr, button, func, targets);
    // It may have got its new firmware since.
    call();
    sensorLinkDeviceNew(bdAddr, targets, modeOf(sensorMode), pid, cid, step1Time, SECOND_STEP.time, SECOND_STEP.level);
  })));
}

/** Answers whether the device has taken it. */
export async function tellKey(key: Key, { actions }: Records): Promise<boolean> {
  const { bdAddr, button, sensorMode, rest = [], func = BTN_FUNC_CUSTOM, others } = key;
  if (sensorMode !== undefined) return tellSensor({ ...key, sensorMode }, actions.filter(({ uid }) => others?.includes(uid)));
  const targets = targetsOf(rest);
  const work = targets.length ? func : BTN_FUNC_NO_USE;
  const percent = rest.at(-1)?.percent ?? 0;
  const verdict = await quietly(bdAddr, () => buttonVerdict(bdAddr, () => sendButtonSetting(bdAddr, targets, button, work, percent, false)));
  // Only an older panel is silent to this.
  return verdict ?? setOldButton(bdAddr, targets, button, work, percent);
}
