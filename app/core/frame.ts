/**
 * Frames are declared once, as a record of fields in the order of their bytes. The app and the
 * simulated devices write and read the same declaration.
 */

/** Reads past the end return 0 and mark the frame as truncated; nothing throws. */
export class FrameReader {
  position = 0;
  isCut = false;

  constructor(private readonly bytes: readonly number[]) {}

  get left(): number {
    return this.bytes.length - this.position;
  }

  byte(): number {
    if (this.left <= 0) {
      this.isCut = true;
      return 0;
    }
    return this.bytes[this.position++] & 0xff;
  }
}

export interface Field<Value> {
  write(out: number[], value: Value): void;
  read(input: FrameReader): Value;
}

export type Fields = Record<string, Field<never> | Field<unknown>>;

export type Values<Declared> = { [Name in keyof Declared]: Declared[Name] extends Field<infer Value> ? Value : never };

function integer(bytes: number, signed: boolean, bigEndian: boolean): Field<number> {
  const range = 2 ** (8 * bytes);
  const place = (i: number) => 2 ** (8 * (bigEndian ? bytes - 1 - i : i));
  return {
    write(out, value) {
      const unsigned = ((Math.trunc(value) % range) + range) % range;
      for (let i = 0; i < bytes; i++) out.push(Math.floor(unsigned / place(i)) % 256);
    },
    read(input) {
      let value = 0;
      for (let i = 0; i < bytes; i++) value += input.byte() * place(i);
      return signed && value >= range / 2 ? value - range : value;
    },
  };
}

/** Numbers are little-endian unless their name says otherwise. */
export const u8 = integer(1, false, false);
export const i8 = integer(1, true, false);
export const u16 = integer(2, false, false);
export const u16be = integer(2, false, true);
export const u32 = integer(4, false, false);
export const i32 = integer(4, true, false);

/** An IEEE float, little-endian. */
export const f32: Field<number> = {
  write(out, value) {
    const view = new DataView(new ArrayBuffer(4));
    view.setFloat32(0, value, true);
    out.push(...new Uint8Array(view.buffer));
  },
  read: input => new DataView(Uint8Array.from({ length: 4 }, () => input.byte()).buffer).getFloat32(0, true),
};

/** A fixed number of bytes; a shorter value is filled with zeros, a longer one cut. */
export const bytes = (length: number): Field<number[]> => ({
  write(out, value) {
    for (let i = 0; i < length; i++) out.push((value[i] ?? 0) & 0xff);
  },
  read: input => Array.from({ length }, () => input.byte()),
});

/** All bytes up to the end. */
export const restBytes: Field<number[]> = {
  write: (out, value) => void out.push(...value.map(byte => byte & 0xff)),
  read: input => Array.from({ length: input.left }, () => input.byte()),
};

export const block = <Declared extends Fields>(fields: Declared): Field<Values<Declared>> => ({
  write(out, value) {
    for (const name in fields) (fields[name] as Field<unknown>).write(out, value[name]);
  },
  read(input) {
    const value = {} as Record<string, unknown>;
    for (const name in fields) value[name] = fields[name].read(input);
    return value as Values<Declared>;
  },
});

/** Items up to the end of the frame, or as many as `count` says when it is given. */
export const list = <Value>(item: Field<Value>, count?: number): Field<Value[]> => ({
  write(out, values) {
    for (const value of values) item.write(out, value);
  },
  read(input) {
    const values: Value[] = [];
    while (!input.isCut && (count === undefined ? input.left > 0 : values.length < count)) values.push(item.read(input));
    return values;
  },
});

/** A list that is preceded by its number of items. */
export const counted = <Value>(count: Field<number>, item: Field<Value>): Field<Value[]> => ({
  write(out, values) {
    count.write(out, values.length);
    list(item).write(out, values);
  },
  read: input => list(item, count.read(input)).read(input),
});

export interface Frame<Value> {
  make(value: Value): number[];
  /** Undefined if the bytes are another frame or truncated. */
  read(bytes: readonly number[] | undefined): Value | undefined;
}

/** A frame that begins with the given bytes, usually its sub-operation. */
export function frame<Declared extends Fields>(start: readonly number[], fields: Declared): Frame<Values<Declared>> {
  const content = block(fields);
  return {
    make(value) {
      const out = start.map(byte => byte & 0xff);
      content.write(out, value);
      return out;
    },
    read(received) {
      if (!received || received.length < start.length || start.some((byte, i) => (received[i] & 0xff) !== (byte & 0xff))) return undefined;
      const input = new FrameReader(received.slice(start.length));
      const value = content.read(input);
      return input.isCut ? undefined : value;
    },
  };
}
