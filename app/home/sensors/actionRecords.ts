import { SensorModeConst } from '../../commands/SensorModeConst';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { toastShort } from '../../core/feedback';
import { devicesByAddress } from '../../core/homeDocuments';
import type { DeviceSensor, SensorModeText } from '../../core/types/cloud';
import type { SensorTarget } from '../../core/types/vendor';
import { DeviceFunctionByPidCidUtil } from '../../mesh/devices/DeviceFunctionByPidCidUtil';
import { DeviceFunctionTable } from '../../mesh/devices/DeviceFunctionTable';
import { unitsNow } from '../../mesh/devices/units';
import { keepRecord } from '../configuration/unfinishedRecords';
import { ALWAYS, TimeType, type Limit, type SensorUnit } from './limits';

/** What a sensor does, as the home has it on record: one record for each of its targets. */

export const serverModes: { [mode: number]: SensorModeText } = {
  [SensorModeConst.SENSOR_MODE_EXIT]: SensorModeConst.SENSOR_MODE_EXIT_SERVER,
  [SensorModeConst.SENSOR_MODE_NO_ONE]: SensorModeConst.SENSOR_MODE_NO_ONE_SERVER,
  [SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION]: SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION_SERVER,
  [SensorModeConst.SENSOR_MODE_NORMAL]: SensorModeConst.SENSOR_MODE_NORMAL_SERVER,
};

export const modeOf = (text: SensorModeText): number => Number(Object.keys(serverModes).find(mode => serverModes[Number(mode)] === text));

export interface Sensor extends SensorUnit {
  pid: number;
  cid: number;
}

const SWITCH_UNITS = 2;

/** Unit number in the home's records. If the sensor can also be a switch, the units of the switch come first. */
export const recordedIndex = ({ unitIndex, pid, cid }: Omit<Sensor, 'btAddr'>): number =>
  unitIndex + (DeviceFunctionByPidCidUtil.isSwitchSensorChangePid(pid, cid) ? SWITCH_UNITS : 0);

/** The sensor that the record belongs to, with its unit index on the mesh. */
export function sensorOf({ bdAddr: btAddr, unit }: Pick<DeviceSensor, 'bdAddr' | 'unit'>): SensorUnit {
  const { pid = 0, cid = 0 } = devicesByAddress()[btAddr] ?? {};
  const isOlder = unitsNow().device(btAddr)?.deviceFunction.includes(DeviceFunctionTable.ONE_CMD_MULTI_DEVICES) === false;
  return { btAddr, unitIndex: unit - recordedIndex({ unitIndex: 0, pid, cid }), isOlder };
}

type StepValues = Pick<DeviceSensor, 'function' | 'step1Time' | 'step1Level' | 'step1Para1' | 'step1Para2' | 'offDuration'>;
export type ActionRecord = Omit<DeviceSensor, 'uid' | 'bdAddr' | 'unit' | 'sensorMode'>;

const dark = { isHsl: false, isCtl: false, isLevel: false, onOff: false, level: 0, temperature: 0, hue: 0, saturation: 0, deltaUV: 0 };
const noSteps: StepValues = { function: 0, step1Time: 0, step1Level: 0, step1Para1: 0, step1Para2: 0, offDuration: 0 };

function destination({ apperanceType, isGroup, controlId, index }: SensorTarget): Pick<DeviceSensor, 'destType' | 'destScene' | 'destGroup' | 'destBdAddr' | 'destUnit'> {
  if (apperanceType === AppGlobals.SCENE_TYPE) return { destType: 'scene', destScene: Number(controlId) };
  return isGroup ? { destType: 'group', destGroup: Number(controlId) } : { destType: 'unit', destBdAddr: String(controlId), destUnit: index };
}

/** `light`: the target gets light settings of its own. */
export function actionRecord(target: SensorTarget, { timeType, luxLimit, ...hours }: Limit, steps: Partial<StepValues>, light = false): ActionRecord {
  const { isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, deltaUv: deltaUV } = { ...dark, deltaUv: 0, ...target };
  const isLit = light && target.apperanceType !== AppGlobals.SCENE_TYPE;
  const { startHour, startMinute, endHour, endMinute } = timeType === TimeType.HOURS ? hours : ALWAYS;
  return {
    ...destination(target), ...noSteps, ...steps, luxLimit, timeType, startHour, startMinute, endHour, endMinute,
    ...(isLit ? { isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, deltaUV } : dark),
  };
}

/** The reverse of `actionRecord`. */
export function targetOf(action: ActionRecord): SensorTarget {
  const { destType, destScene = 0, destGroup = 0, destBdAddr = '', destUnit = 0 } = action;
  if (destType === 'scene') return { controlId: destScene, index: 0, isGroup: false, apperanceType: AppGlobals.SCENE_TYPE };
  const { isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, deltaUV: deltaUv = temperature === -1 ? 0 : 32767 } = action;
  const place = destType === 'group' ? { controlId: destGroup, index: 0, isGroup: true } : { controlId: destBdAddr, index: destUnit, isGroup: false };
  return { ...place, isHsl, isCtl, isLevel, onOff, level, temperature, hue, saturation, deltaUv };
}

/** Replaces the records of one sensor unit. Continues after the page has closed; the user is told if the server refuses. */
export async function saveActionRecords(sensor: Sensor, mode: number, actions: readonly ActionRecord[]): Promise<boolean> {
  const isSameMesh = sameMeshCheck();
  const refusal = await keepRecord({ bdAddr: sensor.btAddr, unit: recordedIndex(sensor), sensorMode: serverModes[mode], actions });
  if (refusal !== undefined && isSameMesh()) toastShort(refusal);
  return refusal === undefined;
}
