import { askLinks } from '../../commands/SensorUtil/linkReading';
import type { UnitState } from '../../core/types/mesh';
import type { SensorTarget } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { answerOf, firstAnswer } from '../../mesh/control/ask';
import { senderAddress } from '../../mesh/control/sender';
import { getSensorGroupTimeAndLevelSetting, getSensorTimeAndLevelSetting, sensorMotionActiveLimitGet } from '../../mesh/control/sensors';
import { isAmbrel } from '../../mesh/devices/DeviceFunctionByPidCidUtil/fixedProducts';
import { ANSWER_VALUE } from '../../mesh/frames/setting';
import { QxBleApi } from '../../mesh/QxBleApi';
import type { ActiveLimit } from '../../mesh/QxBleApi/types';
import { knownPlainScenes } from '../scenes/plainScenes';
import type { Sensor } from './actionRecords';
import { isScene } from './formerTargets';
import { isDeserted, memberOf, unitsOf, type Lamp, type LampSteps } from './lampSteps';
import { ALWAYS, type Limit, type SensorUnit } from './limits';
import type { SensorSettings } from './sensorSettings';

/** Reads a sensor's settings from the sensor and its lamps. Values that they don't report are missing. */

export const noLimit: Limit = { ...ALWAYS, luxLimit: 0 };

const lampsOf = (targets: readonly SensorTarget[]): Lamp[] => targets.flatMap(target => (
  isScene(target) ? knownPlainScenes()?.find(({ sceneId }) => sceneId === Number(target.controlId))?.items.map(memberOf) ?? [] : target
));

/** Resolves with the first answer; undefined if there is none. */
function firstOf<Answer>(answers: readonly Promise<Answer | undefined>[]): Promise<Answer | undefined> {
  return new Promise(resolve => {
    for (const coming of answers) void coming.then(answer => answer !== undefined && resolve(answer));
    void Promise.all(answers).then(() => resolve(undefined));
  });
}

/** The targets of the sensor itself, without those of its keys. */
const askTargets = async (btAddr: string): Promise<SensorTarget[] | undefined> => (await askLinks(btAddr, 0))?.controlData;

export const askLimits = (btAddr: string, unit: number): Promise<ActiveLimit[] | undefined> => answerOf(
  btAddr, 'onSensorMotionActiveLimit', () => sensorMotionActiveLimitGet(btAddr, unit),
  ({ status, limits }) => ((status & 0xff) === ANSWER_VALUE ? limits : undefined),
);

export function limitOf({ btAddr, unitIndex }: SensorUnit, limits: readonly ActiveLimit[] = []): Limit | undefined {
  const own = limits.find(({ mac, type }) => BleUtil.byte2BtAddr(mac) === btAddr && type >> 4 === unitIndex);
  if (!own) return undefined;
  const { type, luxLimit, startHour, startMinute, endHour, endMinute } = own;
  return { timeType: type & 15, luxLimit, startHour, startMinute, endHour, endMinute };
}

/** If the sensor has no limit itself, the one that older lamps store counts. */
async function limitAmong(sensor: SensorUnit, told: Promise<ActiveLimit[] | undefined>, [lamp]: readonly UnitState[]): Promise<Limit | undefined> {
  const own = await told;
  return own && (limitOf(sensor, own) ?? limitOf(sensor, lamp && await askLimits(lamp.controlId, lamp.index)) ?? noLimit);
}

/** For a group, the first answer from one of its lamps counts, as others may have no power. */
function askSteps(lamp: Lamp): Promise<LampSteps | undefined> {
  const { controlId, index, isGroup } = lamp;
  const tellers = isGroup ? unitsOf(lamp).map(member => member.controlId) : [controlId];
  return firstAnswer(
    hear => QxBleApi.on('onSensorMotionStepSettingChanged', reply => {
      if (tellers.includes(senderAddress(reply))) hear({ offTime: reply.step1Time, interval: reply.offDuration });
    }),
    () => (isGroup ? getSensorGroupTimeAndLevelSetting(controlId) : getSensorTimeAndLevelSetting(String(controlId), index)),
  );
}

const IDLE: LampSteps = { offTime: 0, interval: 0 };

/** `known`: the targets, if the sensor has already reported them. */
export async function loadSensorSettings(sensor: Sensor, known?: readonly SensorTarget[]): Promise<Partial<SensorSettings>> {
  const { btAddr, unitIndex, pid, cid } = sensor;
  const own = askLimits(btAddr, unitIndex);
  const targets = known ?? await askTargets(btAddr);
  if (!targets) return { limit: limitOf(sensor, await own) };
  const driven = lampsOf(targets).filter(lamp => !isDeserted(lamp));
  const keepers = isAmbrel(pid, cid) ? [{ controlId: btAddr, index: 0, isGroup: false }] : driven.filter(lamp => unitsOf(lamp).length);
  const [limit, steps] = await Promise.all([
    limitAmong(sensor, own, driven.flatMap(unitsOf)),
    driven.length || keepers.length ? firstOf(keepers.map(askSteps)) : IDLE,
  ]);
  return { targets, limit, interval: steps?.interval, offTime: targets.find(({ step1Time }) => step1Time !== undefined)?.step1Time ?? steps?.offTime };
}
