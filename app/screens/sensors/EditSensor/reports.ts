import { AppGlobals } from '../../../core/AppGlobals';
import type { SensorTarget } from '../../../core/types/vendor';
import type { LampSteps } from '../../../home/sensors/lampSteps';
import { lightOfCall } from '../../../home/sensors/olderSensor';
import { readUnitTarget, unitOfBit } from '../../../mesh/frames/buttonTable';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import type { BridgeEvents, StepSetting } from '../../../mesh/QxBleApi/types';

/** Decodes the reports of an older sensor and of its lamps. */

const UNIT_BYTES = 7;

/** The sensor's targets; undefined if the answer doesn't contain them or is truncated. */
export function readCalled({ status, controlType, controlTarget }: BridgeEvents['onClientControlTargetStatus']): SensorTarget[] | undefined {
  if ((status & 0xff) !== ANSWER_VALUE) return undefined;
  const bytes = controlTarget.map(byte => byte & 0xff);
  if (controlType === AppGlobals.CLIENT_CONTROL_TARGET_MULTI) {
    const [count, ...groups] = bytes;
    return groups.length >= count ? groups.slice(0, count).map(controlId => ({ controlId, index: 0, isGroup: true })) : undefined;
  }
  if (bytes.length < UNIT_BYTES) return undefined;
  const unit = readUnitTarget(bytes);
  return unit ? [{ controlId: unit.btAddr, index: unitOfBit(unit.unit), isGroup: false }] : [];
}

export interface CalledSteps extends LampSteps {
  light: Partial<SensorTarget>;
}

const FULL = 100;

/** What a lamp does when the sensor triggers it. After it was set up for a newer sensor it has no function, and would stay dark. */
export const readSteps = ({ funcion, step1Time: offTime, offDuration: interval, ...step }: StepSetting): CalledSteps =>
  ({ light: funcion ? lightOfCall({ function: funcion, ...step }) : { level: FULL }, offTime, interval });
