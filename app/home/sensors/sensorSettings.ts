import { SensorModeConst } from '../../commands/SensorModeConst';
import { setSensorConstantIlluminationTargetLux } from '../../commands/SensorUtil/constantIllumination';
import { sensorLinkDeviceNew, sensorLinkSceneNew } from '../../commands/SensorUtil/links';
import { SECOND_STEP } from '../../commands/SensorUtil/steps';
import { AppGlobals } from '../../core/AppGlobals';
import { createQueue } from '../../core/createQueue';
import type { DeviceSensor } from '../../core/types/cloud';
import type { SensorTarget } from '../../core/types/vendor';
import { buttonVerdict, quietly } from '../../mesh/control/buttonWriting';
import { sensorControlSet, sensorLinkScene, sensorMotionActiveLimitGroupTime, setAmbrelGroup } from '../../mesh/control/sensors';
import { isMultipleLoadsSensor } from '../../mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { unitsNow } from '../../mesh/devices/units';
import { NO_TARGET } from '../../mesh/frames/buttonTable';
import type { SunTimesOfYear } from '../../mesh/QxBleApi';
import { Steps } from '../data/Steps';
import { readScene } from '../scenes/sceneState';
import { actionRecord, saveActionRecords, sensorOf, type ActionRecord, type Sensor } from './actionRecords';
import { isScene, resetFormer } from './formerTargets';
import { runWithPauses, memberOf, setSteps, type Lamp, type LampSteps } from './lampSteps';
import { everyLamp, setLimit, type Limit } from './limits';
import { restoreTriggers, setsTimes } from './triggers';

/** What a sensor does with its lamps when someone comes, or when nobody is there any more. */
export interface SensorSettings extends LampSteps {
  /** Lamps, rooms and groups, or one scene. */
  targets: readonly SensorTarget[];
  limit: Limit;
}

interface Place {
  /** What the sensor has driven so far. */
  former: readonly SensorTarget[];
  /** The sensor's setting for constant brightness, which ends now; empty if it has none. */
  constantIllumination: readonly number[];
  /** Missing where no lamp has to tell day from night. */
  sunTimes?: SunTimesOfYear;
}

/** Tells the sensor the rooms and groups of its lamps, to which it sends its commands. */
export function tellGroups({ btAddr }: Sensor, targets: readonly SensorTarget[]): void {
  const groups = targets.flatMap(({ controlId, index, isGroup, group = [] }) =>
    (isGroup ? [0, Number(controlId)] : unitsNow().unit(String(controlId), index)?.group ?? group));
  setAmbrelGroup(btAddr, [...new Set(groups)]);
}

function link(sensor: Sensor, mode: number, { targets, offTime }: SensorSettings): void {
  const { btAddr, pid, cid } = sensor;
  if (targets.some(isScene)) return void sensorLinkSceneNew(btAddr, Number(targets[0].controlId), pid, cid, offTime);
  tellGroups(sensor, targets);
  sensorLinkDeviceNew(btAddr, [...targets], mode, pid, cid, offTime, SECOND_STEP.time, SECOND_STEP.level);
}

/** Sends what lamps and sensor store besides the link. They don't confirm any of it. */
function tellRest(sensor: Sensor, mode: number, work: SensorSettings, { former, constantIllumination, sunTimes }: Place): void {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const { targets, limit } = work;
  resetFormer(sensor, former, targets);
  for (const target of targets) {
    if (!isScene(target)) setSteps(target, mode, work);
    setLimit(sensor, limit, isScene(target) ? everyLamp : target);
  }
  if (!targets.length) sensorControlSet(btAddr, unitIndex, pid, NO_TARGET, AppGlobals.CLIENT_CONTROL_TARGET_SINGLE, cid);
  else if (isMultipleLoadsSensor(pid, cid)) setSteps({ controlId: btAddr, index: 0, isGroup: false }, mode, work);
  sensorLinkScene(btAddr, 0, 0);
  if (sunTimes) sensorMotionActiveLimitGroupTime(everyLamp.controlId, ...sunTimes);
  setLimit(sensor, limit);
  if (constantIllumination.length) setSensorConstantIlluminationTargetLux(btAddr, 0, [...constantIllumination]);
  void restoreTriggers([...former, ...targets], work.interval);
}

/** Targets only have light settings of their own in the mode for presence. */
const recordsOf = (mode: number, { targets, limit, offTime: step1Time, interval: offDuration }: SensorSettings): ActionRecord[] =>
  targets.map(target => actionRecord(target, limit, { step1Time, offDuration }, mode === SensorModeConst.SENSOR_MODE_EXIT));

/** Sends the steps to the members of a scene, which would otherwise never switch off. */
function tellMembers({ controlId }: SensorTarget, mode: number, work: SensorSettings, steps: Steps): Promise<boolean> {
  return steps.attempt(async () => {
    const { items = [] } = await steps.needed(readScene(Number(controlId)));
    const members = items.map(memberOf);
    await runWithPauses(members.map(member => () => setSteps(member, mode, work)), steps.isSameMesh);
    void restoreTriggers(members, work.interval, steps.isSameMesh);
  });
}

/** One at a time, as the members of a scene may still be receiving the previous settings. */
const enqueue = createQueue();

/**
 * Resolves with true if the sensor has accepted the settings. The members of a scene and the home's records are updated
 * afterwards, even if the page has closed. The user is told of errors.
 */
export function saveSensorSettings(sensor: Sensor, mode: number, work: SensorSettings, place: Place): Promise<boolean> {
  const steps = new Steps();
  const verdict = enqueue(async () => {
    if (!steps.isSameMesh()) return false;
    const isLinked = await quietly(sensor.btAddr, () => buttonVerdict(sensor.btAddr, () => link(sensor, mode, work)));
    if (!isLinked || !steps.isSameMesh()) return false;
    tellRest(sensor, mode, work, place);
    return true;
  });
  void enqueue(async () => {
    const scene = work.targets.find(isScene);
    if (scene && await verdict) await tellMembers(scene, mode, work, steps);
  });
  void verdict.then(isTaken => isTaken && saveActionRecords(sensor, mode, recordsOf(mode, work)));
  return verdict;
}

/** Sends the recorded settings to lamps that have just joined the group or scene that the sensor controls. */
export function sendRecordedSettings(action: DeviceSensor, lamp: Lamp): void {
  const { sensorMode, step1Time: offTime, offDuration: interval } = action;
  const { SENSOR_MODE_EXIT_SERVER, SENSOR_MODE_EXIT, SENSOR_MODE_NO_ONE } = SensorModeConst;
  setLimit(sensorOf(action), action, lamp);
  if (setsTimes(action)) setSteps(lamp, sensorMode === SENSOR_MODE_EXIT_SERVER ? SENSOR_MODE_EXIT : SENSOR_MODE_NO_ONE, { offTime, interval });
}
