import { AppGlobals } from '../../../core/AppGlobals';
import type { SensorTarget } from '../../../core/types/vendor';
import { lightOfCall } from '../../../home/sensors/olderSensor';
import type { Limit } from '../../../home/sensors/limits';
import { BleUtil } from '../../../mesh/BleUtil';
import { readUnitTarget, unitOfBit } from '../../../mesh/frames/buttonTable';
import { ANSWER_VALUE } from '../../../mesh/frames/setting';
import type { BridgeEvents, StepSetting } from '../../../mesh/QxBleApi/types';

/** What the reports of an older sensor and of its lamps say. */

const hasValue = ({ status }: { status: number }): boolean => (status & 0xff) === ANSWER_VALUE;

/** Whom the sensor calls; undefined for an answer that does not tell it. */
export function readCalled(report: BridgeEvents['onClientControlTargetStatus']): SensorTarget[] | undefined {
  const { controlType, controlTarget } = report;
  if (!hasValue(report) || !controlTarget) return undefined;
  const bytes = controlTarget.map(byte => byte & 0xff);
  if (controlType === AppGlobals.CLIENT_CONTROL_TARGET_MULTI) {
    return bytes.slice(1, 1 + bytes[0]).map(controlId => ({ controlId, index: 0, isGroup: true }));
  }
  const unit = readUnitTarget(bytes);
  return unit ? [{ controlId: unit.btAddr, index: unitOfBit(unit.unit), isGroup: false }] : [];
}

/** When and how dark it has to be for this sensor unit; undefined for an answer that does not tell it. */
export function readLimit(report: BridgeEvents['onSensorMotionActiveLimit'], btAddr: string, unitIndex: number): Limit | undefined {
  if (!hasValue(report)) return undefined;
  const own = report.limits?.find(({ mac, type }) => BleUtil.byte2HexStrInv(mac, 0, 6) === btAddr && (type & 0xf0) >> 4 === unitIndex);
  const { type = 0, luxLimit = 0, startHour = 0, startMinute = 0, endHour = 0, endMinute = 0 } = own ?? {};
  return { timeType: type & 0xf, luxLimit, startHour, startMinute, endHour, endMinute };
}

export interface Steps {
  light: Partial<SensorTarget>;
  /** Seconds; 0 for never. */
  offTime: number;
  /** Seconds. */
  interval: number;
}

/** What a lamp does when it is called. */
export const readSteps = ({ funcion, step1Time: offTime, offDuration: interval, ...step }: StepSetting): Steps =>
  ({ light: lightOfCall({ function: funcion, ...step }), offTime, interval });
