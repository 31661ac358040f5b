import { RuverizUtil } from '../../commands/RuverizUtil';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import { keepSame } from '../../core/same';
import { BleUtil } from '../../mesh/BleUtil';
import { answerOf } from '../../mesh/control/ask';
import { onOff } from '../../mesh/control/control';
import { getSensorTimeAndLevelSetting, sensorMotionActiveLimitTime } from '../../mesh/control/sensors';
import type { StepSetting, SunTimesOfYear } from '../../mesh/QxBleApi';
import { ALWAYS, dropLimit, setLimit, type EffectivePeriod } from './limits';
import { askLimits } from './loadSensorSettings';

/** A desk lamp that senses light and people by itself, and what its two lights do then. */

/** What one light does when someone comes and when nobody is there any more. Levels and colour temperature in percent. */
export interface PartSteps {
  isTicked: boolean;
  level: number;
  temperature: number;
  /** Seconds until the room counts as empty. */
  time: number;
  finalLevel: number;
}

export interface MotionSensing {
  isOn: boolean;
  /** The up light, then the down light. */
  parts: readonly PartSteps[];
  /** Seconds for which the sensor then ignores everyone. */
  interval: number;
}

/** Values that the lamp has not reported are missing. */
export interface DeskSensing {
  hasLight?: boolean;
  motion?: MotionSensing;
  period?: EffectivePeriod;
}

const UNITS = [0, 1] as const;
const FRESH: PartSteps = { isTicked: false, level: 50, temperature: 50, time: 0, finalLevel: 0 };
export const freshMotion: MotionSensing = { isOn: false, parts: UNITS.map(() => FRESH), interval: 0 };

const { SENSOR_PROPERTY_LUMINANCE, SENSOR_PROPERTY_MOTION, QX_PROFILE_FUNCTION_ID_CTL } = AppGlobals;
/** Time for the lamp to reach its new light, which it then measures. */
const LIT_MS = 1000;

const askPart = (btAddr: string, unit: number) => answerOf(
  btAddr, 'onSensorMotionStepSettingChanged', () => getSensorTimeAndLevelSetting(btAddr, unit),
  reply => (reply.unitIndex === unit ? reply : undefined),
);

/** Lights that don't take part report no values of their own. */
const partOf = ({ enable, step1Level, step1Para1, step1Time, finalLevel }: StepSetting): PartSteps => (enable !== 1 ? FRESH : {
  isTicked: true, level: BleUtil.qxLevel2Percent(step1Level), temperature: BleUtil.qxLevel2Percent(step1Para1), time: step1Time,
  finalLevel: BleUtil.qxLevel2Percent(finalLevel),
});

export async function askMotion(btAddr: string): Promise<MotionSensing | undefined> {
  const told = await Promise.all(UNITS.map(unit => askPart(btAddr, unit)));
  const steps = told.flatMap(part => part ?? []);
  if (steps.length < UNITS.length) return undefined;
  const working = steps.filter(({ enable }) => enable === 1);
  return { isOn: working.length > 0, parts: steps.map(partOf), interval: (working.at(-1) ?? steps[0]).offDuration };
}

/** Both lights have the same period, but a light that doesn't take part has none. */
export async function askPeriod(btAddr: string): Promise<EffectivePeriod | undefined> {
  for (const unit of UNITS) {
    const limits = await askLimits(btAddr, unit);
    if (!limits) return undefined;
    const own = limits.find(({ mac }) => BleUtil.byte2BtAddr(mac) === btAddr);
    if (own) return { timeType: own.type & 15, startHour: own.startHour, startMinute: own.startMinute, endHour: own.endHour, endMinute: own.endMinute };
  }
  return ALWAYS;
}

async function setPart(btAddr: string, unit: number, { isOn, parts, interval }: MotionSensing): Promise<boolean> {
  const { isTicked, time, level, temperature, finalLevel } = parts[unit];
  const isWorking = isTicked && isOn;
  const steps = isTicked ? [level, temperature, finalLevel] as const : [0, 0, 0] as const;
  const hasTaken = (reply: StepSetting) => (
    isWorking ? keepSame(parts[unit], partOf(reply)) === parts[unit] && reply.offDuration === interval : reply.enable !== 1
  );
  const isAccepted = await answerOf(btAddr, 'onSensorMotionStepSettingChanged', () => {
    RuverizUtil.sensorSetTimeAndLevelByKorrant(btAddr, unit, isWorking, isTicked ? time : 0, QX_PROFILE_FUNCTION_ID_CTL, ...steps, interval);
    getSensorTimeAndLevelSetting(btAddr, unit);
  }, reply => (reply.unitIndex === unit && hasTaken(reply)) || undefined);
  return !!isAccepted;
}

/** Makes the lamp measure the brightness at its place, in the light that it is to give. */
function measure(btAddr: string, { parts }: MotionSensing): void {
  const isSameMesh = sameMeshCheck();
  if (parts.some(({ isTicked }) => isTicked)) {
    parts.forEach(({ isTicked, level }, unit) => (isTicked ? RuverizUtil.setKorrantlevel(btAddr, unit, level) : onOff(btAddr, unit, false)));
  }
  setTimeout(() => isSameMesh() && RuverizUtil.setKorrantLux(btAddr), LIT_MS);
}

/** Resolves with true if the lamp has accepted the steps. It doesn't confirm the other settings. */
export async function setDeskSensing(btAddr: string, { hasLight, motion, period }: DeskSensing & { motion: MotionSensing }, sunTimes?: SunTimesOfYear): Promise<boolean> {
  const accepted = motion.parts.map((_, unit) => setPart(btAddr, unit, motion));
  motion.parts.forEach(({ isTicked }, unitIndex) => {
    const sensor = { btAddr, unitIndex };
    if (period && isTicked) setLimit(sensor, { ...period, luxLimit: 0 });
    else if (period) dropLimit(sensor);
    if (isTicked && sunTimes) sensorMotionActiveLimitTime(btAddr, unitIndex, ...sunTimes);
  });
  if (hasLight !== undefined) RuverizUtil.sensorSettingOnOffByKorrant(btAddr, 0, hasLight, SENSOR_PROPERTY_LUMINANCE);
  RuverizUtil.sensorSettingOnOffByKorrant(btAddr, 0, motion.isOn, SENSOR_PROPERTY_MOTION);
  if (hasLight) measure(btAddr, motion);
  return (await Promise.all(accepted)).every(Boolean);
}
