/**
 * Describes a value from outside, so that its readers can rely on the declared type. Fields that don't match are corrected when
 * the value enters the app; fields that are not described stay as they came.
 */
export interface Shape<Value> {
  /** Corrects the value in place and returns it. Undefined if it is something else altogether. */
  read(value: unknown): Value | undefined;
  /** The default for a field that is missing or unusable. */
  empty?(): Value;
  /** A record without this field is unusable. */
  isKey?: true;
  /** The shapes of a record's fields, or the shape of all entries. */
  parts?: Readonly<Record<string, Shape<unknown>>> | Shape<unknown>;
}

export type ValueOf<Described> = Described extends Shape<infer Value> ? Value : never;

/** For a field that stays undefined if it is missing or unusable. */
interface Optional<Value> extends Shape<Value> {
  empty?: undefined;
}

export const maybe = <Value>({ read, parts }: Shape<Value>): Optional<Value> => ({ read, parts });

/** The corrected value, or the default. */
export const readOrDefault = <Value>(shape: Shape<Value>, value: unknown): Value | undefined => shape.read(value) ?? shape.empty?.();

/** Also accepts a number, as its digits. */
export const text: Shape<string> = {
  read: value => (typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined),
  empty: () => '',
};

/** Also accepts digits, and true and false, which some readers use as 1 and 0. A missing number stays unknown, and never becomes 0. */
export const number: Optional<number> = {
  read(value) {
    if (typeof value === 'number' || typeof value === 'boolean') return value as number;
    const read = typeof value === 'string' && value.trim() ? Number(value) : NaN;
    return Number.isNaN(read) ? undefined : read;
  },
};

/** The text or the number that a record is known by. */
export const key: Shape<string> = { read: text.read, isKey: true };
export const numberKey: Shape<number> = { read: number.read, isKey: true };

/** Accepts any value unchecked. */
export const anything: Optional<never> = { read: value => value as never };

function readEntries<Item>(item: Shape<Item>, entries: unknown[], standIn?: () => Item): boolean {
  let isWhole = true;
  for (let i = 0; i < entries.length; i++) {
    const read = item.read(entries[i]) ?? standIn?.();
    if (read === undefined) isWhole = false;
    if (read !== entries[i]) entries[i] = read;
  }
  return isWhole;
}

/** Leaves out unusable entries. */
export const list = <Item>(item: Shape<Item>): Shape<Item[]> => ({
  read(value) {
    if (!Array.isArray(value)) return undefined;
    return readEntries(item, value) ? value : value.filter(entry => entry !== undefined);
  },
  empty: () => [],
  parts: item,
});

/** For entries that are identified by their index: an unusable one is replaced by the default, so that the others keep theirs. */
export const listByIndex = <Item>(item: Shape<Item>): Shape<Item[]> => ({
  read: value => (Array.isArray(value) && readEntries(item, value, item.empty) ? value : undefined),
  empty: () => [],
  parts: item,
});

/** For numbers whose index matters, such as bytes: one unusable number makes the whole list unusable. */
export const numbers = listByIndex(number);

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value);

/** For records whose keys are data, such as addresses. */
export const byName = <Item>(item: Shape<Item>): Shape<Record<string, Item>> => ({
  read(value) {
    if (!isRecord(value)) return undefined;
    for (const name of Object.keys(value)) {
      const read = item.read(value[name]);
      if (read === undefined) delete value[name];
      else if (read !== value[name]) value[name] = read;
    }
    return value as Record<string, Item>;
  },
  empty: () => ({}),
  parts: item,
});

type IsFree<Value> = unknown extends Value ? true : [Value] extends [boolean | null | undefined] ? true : false;
type ShapeOf<Value> = [Value] extends [string] ? Shape<string> : Shape<Value>;
type OptionalOf<Value> = [Value] extends [string] ? Optional<string> : Optional<Value>;

/** The compiler requires a shape for every field that the type declares. Booleans need none, as any value counts as true or false. */
type Fields<Type> = {
  [Name in keyof Type as string extends Name ? never : IsFree<Type[Name]> extends true ? never : Name]-?:
  undefined extends Type[Name] ? OptionalOf<NonNullable<Type[Name]>> : ShapeOf<NonNullable<Type[Name]>>
};

/** The type must be given, or be known from the context: it is not inferred from `parts`. */
export function record<Type extends object>(parts: Fields<NoInfer<Type>>): Shape<Type> {
  const names = Object.keys(parts);
  const shapes = Object.values<Shape<unknown>>(parts);
  // Written for speed: a large home brings tens of thousands of fields at once, and most of them are correct.
  const read = (value: unknown): Type | undefined => {
    if (!isRecord(value)) return undefined;
    for (let i = 0; i < names.length; i++) {
      const given = value[names[i]];
      const read = readOrDefault(shapes[i], given);
      if (read === undefined && shapes[i].isKey) return undefined;
      if (read !== given) value[names[i]] = read;
    }
    return value as Type;
  };
  return { read, empty: () => read({})!, parts: parts as Record<string, Shape<unknown>> };
}

/** Parses a JSON text. Undefined if it is not JSON, or does not have this shape. */
export function fromJson<Value>(shape: Shape<Value>, json: string): Value | undefined {
  try {
    return shape.read(JSON.parse(json));
  } catch {
    return undefined;
  }
}
