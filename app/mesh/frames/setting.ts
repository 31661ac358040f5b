import { block, type Fields, frame, FrameReader, u8, type Values } from '../../core/frame';
import { VENDOR_OP_LUMENO } from './operations';

/** Byte 1 of an answer. Every other status is the device's error code. */
export const ANSWER_ACCEPTED = 0;
export const ANSWER_VALUE = 254;

interface Answer<Value> {
  status: number;
  value?: Value;
}

/** What a device tells when it is asked. */
export interface Telling<Value> {
  /** The vendor operation that question and answer travel on. */
  operation: number;
  get(): number[];
  /** Undefined for another answer, and for a value that is missing or cut short. Newer firmware may add bytes. */
  read(data: readonly number[]): Answer<Value> | undefined;
  /** What a device has that was never told anything: zeros and empty lists. */
  unset: Value;
}

/** What a device keeps for itself. What is written may have other fields than what is told. */
export interface Setting<Value, Written = Value> extends Telling<Value> {
  set(value: Written): number[];
  /** Whether the device has taken `written`; undefined when the answer is about something else. */
  verdict(data: readonly number[], written: Written): boolean | undefined;
  /** The device takes it without a word, and is asked back. */
  isSilent: boolean;
}

type Operations = readonly [getOp: number, setOp: number, retOp: number];

const question = <Told extends Fields>(getOp: number, told: Told) => ({
  operation: VENDOR_OP_LUMENO,
  unset: block(told).read(new FrameReader([])),
  get: (): number[] => [getOp],
});

/** For devices that tell and take it on a vendor operation of their own. */
export const on = <Declared extends Telling<unknown>>(operation: number, declared: Declared): Declared => ({ ...declared, operation });

/** The answer is the value alone. */
export function plainTelling<Told extends Fields>([getOp, retOp]: readonly [getOp: number, retOp: number], told: Told) {
  const answer = frame([retOp], told);
  return {
    ...question(getOp, told),
    answer: answer.make,
    read(data: readonly number[]): Answer<Values<Told>> | undefined {
      const value = answer.read(data);
      return value && { status: ANSWER_VALUE, value };
    },
  };
}

/** The same for what can be written. Settings may share one answer, of which each writes its part. */
export function plainSetting<Told extends Fields, Written extends Fields & Partial<Told> = Told>([getOp, setOp, retOp]: Operations, told: Told, written?: Written) {
  const set = frame([setOp], (written ?? told) as Written);
  const telling = plainTelling([getOp, retOp], told);
  return {
    ...telling,
    set: set.make,
    readSet: set.read,
    isSilent: true,
    verdict(data: readonly number[], value: Values<Written>): boolean | undefined {
      const now = telling.read(data)?.value as Values<Written> | undefined;
      // Another value may be the answer to an earlier question.
      return (now && String(set.make(now)) === String(set.make(value))) || undefined;
    },
  };
}

/** The answer begins with a status: `ANSWER_VALUE` and the value after a question, the status alone after a write. */
export function statusSetting<Told extends Fields, Written extends Fields = Told>([getOp, setOp, retOp]: Operations, told: Told, written?: Written) {
  const set = frame([setOp], (written ?? told) as Written);
  const whole = frame([retOp], { status: u8, value: block(told) });
  const alone = frame([retOp], { status: u8 });

  function read(data: readonly number[]): Answer<Values<Told>> | undefined {
    const answer = data.length > 2 ? whole.read(data) : undefined;
    if (answer) return answer;
    const verdict = alone.read(data);
    return verdict?.status === ANSWER_VALUE ? undefined : verdict;
  }

  return {
    ...question(getOp, told),
    answer: (value: Values<Told>): number[] => whole.make({ status: ANSWER_VALUE, value }),
    answerStatus: (status: number): number[] => alone.make({ status }),
    read,
    set: set.make,
    readSet: set.read,
    isSilent: false,
    verdict(data: readonly number[]): boolean | undefined {
      const status = read(data)?.status;
      // A value answers an earlier question.
      return status === undefined || status === ANSWER_VALUE ? undefined : status === ANSWER_ACCEPTED;
    },
  };
}
