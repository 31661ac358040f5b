import { SensorModeConst } from '../../commands/SensorModeConst';
import { sensorLinkDeviceNew, sensorLinkSceneNew, sensorNormalLinkDevice } from '../../commands/SensorUtil/links';
import { SECOND_STEP, sensorMotionActiveLimitAddNormal, sensorSetTimeAndLevelNew } from '../../commands/SensorUtil/steps';
import { AppGlobals } from '../../core/AppGlobals';
import type { DeviceSensor, DeviceUnit } from '../../core/types/cloud';
import { sensorControlSet, sensorLinkScene, sensorMotionActiveLimitTime, sensorSetSensitivity, sensorSetTimeAndLevel } from '../../mesh/control/sensors';
import { sunTimesOfYear } from '../../mesh/day/sunTimes';
import { isMultipleLoadsSensor } from '../../mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { updateDeviceName } from '../configuration/configurationDevices';
import { modeOf, recordedIndex, serverModes, targetOf } from '../sensors/actionRecords';
import { setBrightness } from '../sensors/constantLight';
import { addLimit, goesByTheSun } from '../sensors/limits';
import { setTriggerAction } from '../sensors/triggers';
import { controlTarget } from '../sensors/olderSensor';
import { arePlaced, membership, readOldDevice, scenes, sensorLinks, type OldSettings, type Setting } from './oldSettings';

/** What a sensor does, from the home's records. */

type Action = Omit<DeviceSensor, 'uid' | 'bdAddr' | 'unit'>;
type Write = () => void;

interface Sensor {
  btAddr: string;
  /** Index on the mesh. */
  unitIndex: number;
  pid: number;
  cid: number;
}

/** The records number a panel's sensors after its loads; the mesh numbers the sensors alone. */
const FIRST_SENSOR = 2;

/** Older firmware calls one unit or up to six groups, which know themselves what to do. */
function calls(sensor: Sensor, actions: readonly Action[]): Write[] {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const [target, type] = controlTarget(actions);
  return actions.length ? [
    () => sensorControlSet(btAddr, unitIndex, pid, target, type, cid),
    () => addLimit(sensor, actions[0]),
  ] : [];
}

const sensitivity = ({ btAddr, unitIndex, pid, cid }: Sensor, { attr }: DeviceUnit): Write[] => {
  const value = attr?.sensor?.sensitivity;
  return value ? [() => sensorSetSensitivity(btAddr, unitIndex, pid, value, cid)] : [];
};

/** The sensor that is built into a panel. */
export const builtInSensor: Setting = ({ btAddr, unit, record, pid, cid }, { actions }) => {
  const sensor = { btAddr, unitIndex: unit - FIRST_SENSOR, pid, cid };
  const own = actionsOf(btAddr, unit, record, actions).filter(({ destType }) => destType !== 'scene');
  return [...own.map(action => () => setTriggerAction(action)), ...sensitivity(sensor, record), ...calls(sensor, own)];
};

/** The modes for someone's presence and absence. */
function links(sensor: Sensor, mode: number, actions: readonly Action[]): Write[] {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const { step1Time, step1Para2, offDuration, ...limit } = actions.at(-1)!;
  const targets = actions.map(targetOf);
  const [{ apperanceType, controlId }] = targets;
  return [
    () => (apperanceType === AppGlobals.SCENE_TYPE
      ? sensorLinkSceneNew(btAddr, Number(controlId), pid, cid, step1Time)
      : sensorLinkDeviceNew(btAddr, targets, mode, pid, cid, step1Time, SECOND_STEP.time, SECOND_STEP.level)),
    ...(isMultipleLoadsSensor(pid, cid) ? [() => sensorSetTimeAndLevelNew(btAddr, unitIndex, mode, step1Time, step1Para2, offDuration)] : []),
    () => addLimit(sensor, limit),
  ];
}

const NORMAL_LINK = 3;

/** The mode with two keys. Each key has hours with a number of their own. */
function keys({ btAddr, unitIndex }: Sensor, actions: readonly Action[]): Write[] {
  return [
    ...[...new Set(actions.map(({ step1Time }) => step1Time))].flatMap(key => {
      const own = actions.filter(({ step1Time }) => step1Time === key);
      const { function: func, timeType, luxLimit, startHour, startMinute, endHour, endMinute } = own[0];
      const hours = [startHour, startMinute, endHour, endMinute] as const;
      return [
        ...(func ? [() => sensorNormalLinkDevice(btAddr, key, func, own.map(targetOf))] : []),
        () => sensorMotionActiveLimitAddNormal(btAddr, unitIndex, timeType, luxLimit, [0, 0, 0, 0, 0, 2 - key], ...hours),
      ];
    }),
    () => sensorLinkScene(btAddr, 0, NORMAL_LINK),
  ];
}

/** The mode for constant brightness. The brightness is in the home's records; how the lamps follow is always the same. */
function illumination(sensor: Sensor, mode: number, actions: readonly Action[]): Write[] {
  const { btAddr, pid, cid } = sensor;
  const { luxLimit: targetLux, offDuration: interval, ...period } = actions.at(-1)!;
  return [
    () => sensorLinkDeviceNew(btAddr, actions.map(targetOf), mode, pid, cid, 0, SECOND_STEP.time, SECOND_STEP.level),
    () => sensorLinkScene(btAddr, 0, 0),
    () => setBrightness(sensor, { targetLux, interval, period }),
  ];
}

function work(sensor: Sensor, actions: readonly Action[]): Write[] {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const last = actions.at(-1);
  if (!last) return [];
  const sunTimes = () => sensorMotionActiveLimitTime(btAddr, unitIndex, ...sunTimesOfYear());
  const byTheSun = goesByTheSun(last) ? [sunTimes] : [];
  const mode = modeOf(last.sensorMode);
  switch (mode) {
    case SensorModeConst.SENSOR_MODE_NORMAL: return keys(sensor, actions);
    case SensorModeConst.SENSOR_MODE_CONSTANT_ILLUMINATION: return [...byTheSun, ...illumination(sensor, mode, actions)];
    default:
  }
  // Only older firmware has a function of its own for each target.
  if (!last.function) return [...byTheSun, ...links(sensor, mode, actions)];
  const { step1Time, function: func, step1Level, step1Para1, step1Para2, offDuration } = last;
  return [
    ...byTheSun,
    ...(isMultipleLoadsSensor(pid, cid) ? [() => sensorSetTimeAndLevel(btAddr, unitIndex, step1Time, func, step1Level, step1Para1, step1Para2, offDuration)] : []),
    ...calls(sensor, actions),
  ];
}

/** What older apps have kept with the unit itself. */
function actionsWithUnit({ attr }: DeviceUnit): Action[] {
  const {
    dests = [], sensorMode = SensorModeConst.SENSOR_MODE_EXIT, function: func = 0, step1Time = 0, step1Level = 0, step1Para1 = 0, step1Para2 = 0, offDuration = 0,
    luxLimit = 0, timeType = 0, startHour = 0, startMin: startMinute = 0, endHour = 0, endMin: endMinute = 0,
  } = attr?.sensor ?? {};
  return dests.map(({ destType, bdAddr: destBdAddr, unit: destUnit, groupId: destGroup, sceneId: destScene }) => ({
    destType, destBdAddr, destUnit, destGroup, destScene, sensorMode: serverModes[sensorMode], function: func, step1Time, step1Level, step1Para1, step1Para2,
    offDuration, luxLimit, timeType, startHour, startMinute, endHour, endMinute,
    isHsl: false, isCtl: false, isLevel: false, onOff: true, level: 0, temperature: 0, hue: 0, saturation: 0, deltaUV: 0,
  }));
}

/** Newer records come first: saving them doesn't change what older apps have stored with the unit. */
function actionsOf(btAddr: string, unit: number, record: DeviceUnit, actions: readonly DeviceSensor[]): readonly Action[] {
  const own = actions.filter(action => action.bdAddr === btAddr && Number(action.unit) === unit);
  return own.length ? own : actionsWithUnit(record);
}

/** What the home knows of a sensor, and of the loads that it may have. */
export async function readSensorSettings(btAddr: string, { pid, cid }: Pick<Sensor, 'pid' | 'cid'>): Promise<OldSettings> {
  const old = await readOldDevice(btAddr);
  if (old.error !== undefined) return old;
  const { units, records, actionsRefused } = old;
  if (actionsRefused) return { error: actionsRefused };
  const firstIndex = recordedIndex({ unitIndex: 0, pid, cid });
  const name = units.find(({ unit }) => unit === firstIndex)?.record.name;
  return {
    writes: [
      ...(name ? [() => updateDeviceName(btAddr, name)] : []),
      ...units.flatMap(oldUnit => {
        const unit = { ...oldUnit, pid, cid };
        const { record } = unit;
        if (record.appearanceType !== AppGlobals.SENSOR_TYPE) return [membership, scenes, sensorLinks].flatMap(setting => setting(unit, records));
        const sensor = { btAddr, unitIndex: unit.unit - firstIndex, pid, cid };
        return [
          ...sensitivity(sensor, record), ...membership({ ...unit, unit: sensor.unitIndex }, records), ...work(sensor, actionsOf(btAddr, unit.unit, record, records.actions)),
        ];
      }),
    ],
    isPlaced: device => arePlaced(units, device),
  };
}
