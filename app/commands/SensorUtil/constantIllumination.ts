import { events } from '../../core/events';
import { block, FrameReader } from '../../core/frame';
import { log } from '../../core/log';
import { reversedAddress } from '../../mesh/control/addressing';
import { vendorAnswerOf } from '../../mesh/control/ask';
import { sendSetting } from '../../mesh/control/sendSetting';
import { VENDOR_OP_LUMENO } from '../../mesh/frames/operations';
import { CONSTANT_ILLUMINATION_MODE_SET } from '../../mesh/frames/sensorOperations';
import { constantIllumination, constantIlluminationFields } from '../../mesh/frames/sensors';

/** The sensor keeps the brightness of its room constant: it corrects fast far from the target, and slowly near it. */

export interface ConstantIlluminationSetting {
  /** 0: the mode is off. */
  targetLux: number;
  /** 0 all day, 1 the hours below, 2 day, 3 night. */
  timeType: number;
  startHour: number;
  startMinute: number;
  endHour: number;
  endMinute: number;
  /** Seconds. */
  intervalTime: number;
  /** Distance to the target, in lux. */
  fastHighLowLux: number;
  fastHighLowLevel: number;
  /** Milliseconds, as are the other times below. */
  fastHighLowTime: number;
  fastHighLowInterval: number;
  fastHighLowTimes: number;
  slowHighLowLux: number;
  slowHighLowLevel: number;
  slowHighLowTime: number;
  slowHighLowInterval: number;
}

export function getSensorConstantIllumination(btAddr: string): void {
  sendSetting(reversedAddress(btAddr), constantIllumination.get());
}

/** The setting's bytes; undefined if the sensor doesn't answer. */
export const askConstantIllumination = (btAddr: string): Promise<number[] | undefined> => vendorAnswerOf(
  btAddr, VENDOR_OP_LUMENO, () => getSensorConstantIllumination(btAddr), data => (constantIllumination.read(data)?.value ? data.slice(2) : undefined),
);

/** Times in milliseconds, but `intervalTime` in seconds. Resolves with true if the sensor has accepted the setting. */
export async function setSensorConstantIllumination(
  btAddr: string, targetLux: number, intervalTime: number,
  fastHighLowLux: number, fastHighLowLevel: number, fastHighLowTime: number, fastHighLowInterval: number, fastHighLowTimes: number,
  slowHighLowLux: number, slowHighLowLevel: number, slowHighLowTime: number, slowHighLowInterval: number,
  timeType: number, startHour: number, startMin: number, endHour: number, endMin: number,
): Promise<boolean> {
  const fast = { timeTenths: fastHighLowTime / 100, intervalTenths: fastHighLowInterval / 100, count: fastHighLowTimes };
  const slow = { timeTenths: slowHighLowTime / 100, intervalTenths: slowHighLowInterval / 100, count: 0 };
  const frame = constantIllumination.set({
    targetLux,
    timeType,
    startMinutes: 60 * startHour + startMin,
    endMinutes: 60 * endHour + endMin,
    intervalTenths: 10 * intervalTime,
    bands: [
      { ...fast, lux: targetLux + fastHighLowLux, levelStep: -Math.abs(fastHighLowLevel) },
      { ...slow, lux: targetLux + slowHighLowLux, levelStep: -Math.abs(slowHighLowLevel) },
      { ...slow, lux: targetLux - slowHighLowLux, levelStep: Math.abs(slowHighLowLevel) },
      { ...fast, lux: targetLux - fastHighLowLux, levelStep: Math.abs(fastHighLowLevel) },
    ],
  });
  log('SensorUtilsetSensorConstantIllumination:', btAddr, frame);
  const isTaken = await vendorAnswerOf(btAddr, VENDOR_OP_LUMENO, () => sendSetting(reversedAddress(btAddr), frame), data => constantIllumination.verdict(data));
  if (isTaken) events.emit('change_sensor_constant_illumination', frame);
  return !!isTaken;
}

/** Turns the mode off and keeps the other values of `stored`, the setting as reported by the sensor. Sends nothing if it is incomplete. */
export function setSensorConstantIlluminationTargetLux(btAddr: string, _targetLux: number, stored: number[]): void {
  log('SensorUtilsetSensorConstantIlluminationTargetLux:', btAddr, stored);
  if (!constantIllumination.readSet([CONSTANT_ILLUMINATION_MODE_SET, ...stored])) return;
  sendSetting(reversedAddress(btAddr), [CONSTANT_ILLUMINATION_MODE_SET, 0, 0, ...stored.slice(2)]);
}

const noBand = { lux: 0, levelStep: 0, timeTenths: 0, intervalTenths: 0, count: 0 };

/** Bytes that are missing read as 0, so that a sensor without a setting has the mode off. */
export function initSensorConstantIllumination(stored: number[]): ConstantIlluminationSetting {
  const { targetLux, timeType, startMinutes, endMinutes, intervalTenths, bands } = block(constantIlluminationFields).read(new FrameReader(stored));
  const [fast = noBand, slow = noBand] = bands;
  return {
    targetLux,
    timeType,
    startHour: Math.trunc(startMinutes / 60),
    startMinute: startMinutes % 60,
    endHour: Math.trunc(endMinutes / 60),
    endMinute: endMinutes % 60,
    intervalTime: intervalTenths / 10,
    fastHighLowLux: fast.lux - targetLux,
    fastHighLowLevel: Math.abs(fast.levelStep),
    fastHighLowTime: 100 * fast.timeTenths,
    fastHighLowInterval: 100 * fast.intervalTenths,
    fastHighLowTimes: fast.count,
    slowHighLowLux: slow.lux - targetLux,
    slowHighLowLevel: Math.abs(slow.levelStep),
    slowHighLowTime: 100 * slow.timeTenths,
    slowHighLowInterval: 100 * slow.intervalTenths,
  };
}
