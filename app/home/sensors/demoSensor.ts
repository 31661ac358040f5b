import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceKind } from '../../core/deviceKinds';
import type { LocalDevice } from '../../core/types/localHome';
import type { SensorTarget } from '../../core/types/vendor';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';
import { isScene } from './formerTargets';
import { ALWAYS, TimeType } from './limits';
import { calledLight, lightOfCall, type CalledLight } from './olderSensor';
import type { SensorSettings } from './sensorSettings';

/** The demo home stores the settings of its sensors in the home document. */

/** One target, with the settings that all targets share. */
interface Entry extends Omit<CalledLight, 'function'> {
  controlId: string | number;
  /** Missing in older documents. */
  index?: number;
  apperanceType?: DeviceKind | 'scene';
  isGroup?: boolean;
  func: number;
  step1Time: number;
  offDuration: number;
  /** Raw. */
  sensitivity?: number;
  luxLimit: number;
  timeType: number;
  startHour: number;
  startMin: number;
  endHour: number;
  endMin: number;
}

/** Sensitivity of a new sensor. */
const MEDIUM = 32750;

const isIt = (btAddr: string) => (device: LocalDevice): boolean => device.btAddr === btAddr && device.apperanceType === AppGlobals.SENSOR_TYPE;

function targetOf({ controlId, index = 0, apperanceType, isGroup = false, func, ...step }: Entry): SensorTarget {
  return { controlId, index, apperanceType, isGroup, ...(apperanceType !== AppGlobals.SCENE_TYPE && lightOfCall({ function: func, ...step })) };
}

function entryOf(target: SensorTarget, { offTime: step1Time, interval: offDuration, limit: { timeType, luxLimit, ...hours } }: SensorSettings, sensitivity?: number): Entry {
  const { controlId, index, apperanceType, isGroup } = target;
  const { function: func, ...step } = calledLight(target);
  const { startHour, startMinute: startMin, endHour, endMinute: endMin } = timeType === TimeType.HOURS ? hours : ALWAYS;
  return { controlId, index, apperanceType, isGroup, func, ...step, step1Time, offDuration, sensitivity, luxLimit, timeType, startHour, startMin, endHour, endMin };
}

interface DemoSensor extends SensorSettings {
  /** Raw. */
  sensitivity: number;
}

/** The sensor's settings; undefined if the home has no such sensor. */
export function demoSensor(btAddr: string): DemoSensor | undefined {
  const sensor = openLocalMesh()?.mesh.devices.find(isIt(btAddr));
  if (!sensor) return undefined;
  const entries = (sensor.controlIds ?? []) as Entry[];
  const last = entries.at(-1);
  const scene = entries.findLast(isScene);
  const { luxLimit = 0, timeType = TimeType.ALL_DAY, startHour = 0, startMin: startMinute = 0, endHour = 0, endMin: endMinute = 0 } = last ?? {};
  return {
    targets: (scene ? [scene] : entries).map(targetOf),
    offTime: last?.step1Time ?? 0, interval: last?.offDuration ?? 0, limit: { luxLimit, timeType, startHour, startMinute, endHour, endMinute },
    sensitivity: (sensor.sensitivity as number | undefined) ?? last?.sensitivity ?? MEDIUM,
  };
}

interface DemoChanges {
  btAddr: string;
  name: string;
  /** Id of the room's sensor face. */
  roomId?: number;
  sensitivity?: number;
  /** What is missing stays as it is. */
  work?: SensorSettings;
}

export function saveDemoSensor({ btAddr, name, roomId, sensitivity, work }: DemoChanges): void {
  editMesh(({ devices }) => {
    const sensor = devices.find(isIt(btAddr));
    if (!sensor) return;
    sensor.name = name;
    if (roomId !== undefined) sensor.group = roomId ? [AppGlobals.CURTAIN_GROUP_NUM, roomId] : [AppGlobals.CURTAIN_GROUP_NUM];
    if (sensitivity !== undefined) sensor.sensitivity = sensitivity;
    if (work) sensor.controlIds = work.targets.map(target => entryOf(target, work, sensor.sensitivity as number | undefined));
  }, true);
}
