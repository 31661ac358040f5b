import { block, frame, FrameReader, type Field, type Fields, type Frame, type Values, u8, u16 } from '../../core/frame';

/** A Bluetooth address: upper-case text outside the frame, six bytes in reverse order inside it. */
export const btAddress: Field<string> = {
  write(out, text) {
    const pairs = text.split(':');
    for (let i = 5; i >= 0; i--) out.push(parseInt(pairs[i], 16) & 0xff);
  },
  read: input => Array.from({ length: 6 }, () => input.byte().toString(16).padStart(2, '0').toUpperCase()).reverse().join(':'),
};

/** One unit of a device, sent as the bit of its number. */
export const unitBit: Field<number> = {
  write: (out, unit) => u16.write(out, 1 << unit),
  read(input) {
    const mask = u16.read(input);
    return mask ? 31 - Math.clz32(mask & -mask) : 0;
  },
};

/** A block behind its length, which counts the type byte too. */
export const typedBlock = (type: number): Field<number[]> => ({
  write: (out, value) => void out.push(value.length + 1, type, ...value.map(byte => byte & 0xff)),
  read(input) {
    const length = input.byte();
    if (input.byte() !== type || length < 1) input.isCut = true;
    return input.isCut ? [] : Array.from({ length: length - 1 }, () => input.byte());
  },
});

/** Some devices take a frame only in its full length. */
export const filled = (made: number[], length: number): number[] => [...made, ...new Array<number>(length - made.length).fill(0)];

/** Reads a frame whose length is known: bytes left over make it another frame. */
export function readWhole<Value>(declared: Frame<Value>, received: readonly number[] | undefined): Value | undefined {
  const value = declared.read(received);
  return value !== undefined && declared.make(value).length === received?.length ? value : undefined;
}

/** Byte 1 of an answer. Every other status is the device's error code. */
export const ANSWER_ACCEPTED = 0;
export const ANSWER_VALUE = 254;

/**
 * A setting whose answer begins with a status: `ANSWER_VALUE` and the value after a question,
 * the status alone after a write. What is written may have other fields than what is answered.
 */
export function statusSetting<Answered extends Fields, Written extends Fields = Answered>(
  [getOp, setOp, retOp]: readonly [number, number, number], answered: Answered, written?: Written,
) {
  const set = frame([setOp], (written ?? answered) as Written);
  const content = block(answered);
  const told = frame([retOp], { status: u8, value: content });
  const verdict = frame([retOp], { status: u8 });
  return {
    /** What a device has that was never told anything: zeros and empty lists. */
    unset: content.read(new FrameReader([])),
    get: (): number[] => [getOp],
    set: set.make,
    readSet: set.read,
    answer: (value: Values<Answered>): number[] => told.make({ status: ANSWER_VALUE, value }),
    answerStatus: (status: number): number[] => verdict.make({ status }),
    /** Undefined for a foreign answer, and for a promised value that is missing or cut short. Newer firmware may add bytes. */
    read(received: readonly number[]): { status: number; value?: Values<Answered> } | undefined {
      const whole = received.length > 2 ? told.read(received) : undefined;
      if (whole) return whole;
      const alone = verdict.read(received);
      return alone?.status === ANSWER_VALUE ? undefined : alone;
    },
  };
}
