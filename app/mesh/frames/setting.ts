import { block, type Fields, frame, FrameReader, u8, type Values } from '../../core/frame';
import { VENDOR_OP_LUMENO } from './operations';

/** Status in byte 1 of an answer. Any other value is the device's error code. */
export const ANSWER_ACCEPTED = 0;
export const ANSWER_VALUE = 254;

interface Answer<Value> {
  status: number;
  value?: Value;
}

/** A value that a device reports on request. */
export interface Telling<Value> {
  /** Vendor operation of both the request and the answer. */
  operation: number;
  get(): number[];
  /** Undefined for another answer, and for a missing or truncated value. Newer firmware may append bytes. */
  read(data: readonly number[]): Answer<Value> | undefined;
  /** The value of a device that was never configured: zeros and empty lists. */
  unset: Value;
}

/** A setting stored in a device. The written fields may differ from the reported ones. */
export interface Setting<Value, Written = Value> extends Telling<Value> {
  set(value: Written): number[];
  /** Whether the device accepted `written`; undefined for an unrelated answer. */
  verdict(data: readonly number[], written: Written): boolean | undefined;
  /** The device doesn't acknowledge writes, so the value is read back. */
  isSilent: boolean;
}

type Operations = readonly [getOp: number, setOp: number, retOp: number];

const question = <Told extends Fields>(getOp: number, reported: Told) => ({
  operation: VENDOR_OP_LUMENO,
  unset: block(reported).read(new FrameReader([])),
  get: (): number[] => [getOp],
});

/** For settings on another vendor operation. */
export const on = <Declared extends Telling<unknown>>(operation: number, declared: Declared): Declared => ({ ...declared, operation });

/** For answers that consist of the value alone. */
export function plainTelling<Told extends Fields>([getOp, retOp]: readonly [getOp: number, retOp: number], reported: Told) {
  const answer = frame([retOp], reported);
  return {
    ...question(getOp, reported),
    answer: answer.make,
    read(data: readonly number[]): Answer<Values<Told>> | undefined {
      const value = answer.read(data);
      return value && { status: ANSWER_VALUE, value };
    },
  };
}

/** Like `plainTelling`, for values that can be written. Settings may share one answer and each write a part of it. */
export function plainSetting<Told extends Fields, Written extends Fields & Partial<Told> = Told>([getOp, setOp, retOp]: Operations, reported: Told, written?: Written) {
  const set = frame([setOp], (written ?? reported) as Written);
  const telling = plainTelling([getOp, retOp], reported);
  return {
    ...telling,
    set: set.make,
    readSet: set.read,
    isSilent: true,
    verdict(data: readonly number[], value: Values<Written>): boolean | undefined {
      const now = telling.read(data)?.value as Values<Written> | undefined;
      // A different value may answer an earlier request.
      return (now && String(set.make(now)) === String(set.make(value))) || undefined;
    },
  };
}

/** The answer begins with a status: `ANSWER_VALUE` and the value after a read, only the status after a write. */
export function statusSetting<Told extends Fields, Written extends Fields = Told>([getOp, setOp, retOp]: Operations, reported: Told, written?: Written) {
  const set = frame([setOp], (written ?? reported) as Written);
  const whole = frame([retOp], { status: u8, value: block(reported) });
  const alone = frame([retOp], { status: u8 });

  function read(data: readonly number[]): Answer<Values<Told>> | undefined {
    const answer = data.length > 2 ? whole.read(data) : undefined;
    if (answer) return answer;
    const verdict = alone.read(data);
    return verdict?.status === ANSWER_VALUE ? undefined : verdict;
  }

  return {
    ...question(getOp, reported),
    answer: (value: Values<Told>): number[] => whole.make({ status: ANSWER_VALUE, value }),
    answerStatus: (status: number): number[] => alone.make({ status }),
    read,
    set: set.make,
    readSet: set.read,
    isSilent: false,
    verdict(data: readonly number[]): boolean | undefined {
      const status = read(data)?.status;
      // A value answers an earlier read, not this write.
      return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
    },
  };
}
