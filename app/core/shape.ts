/**
 * How a value from outside has to be, so that its readers can rely on the type that it is declared with. What is
 * not as declared is put right where it enters, and all else that a record holds stays as it came.
 */
export interface Shape<Value> {
  /** The value, put right in place. Undefined: it is nothing of the kind. */
  read(value: unknown): Value | undefined;
  /** What a record holds where it came without a usable one. */
  empty?(): Value;
  /** A record without it is none. */
  isKey?: true;
  /** What it is made of: a record's fields, or what each entry is. */
  parts?: Readonly<Record<string, Shape<unknown>>> | Shape<unknown>;
}

export type ValueOf<Described> = Described extends Shape<infer Value> ? Value : never;

/** Stays away where it did not come, or not as declared. */
interface Optional<Value> extends Shape<Value> {
  empty?: undefined;
}

export const maybe = <Value>({ read, parts }: Shape<Value>): Optional<Value> => ({ read, parts });

/** The value, or what stands in its place. */
export const sound = <Value>(shape: Shape<Value>, value: unknown): Value | undefined => shape.read(value) ?? shape.empty?.();

/** A number is taken for its digits. */
export const text: Shape<string> = {
  read: value => (typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined),
  empty: () => '',
};

/** Also as its digits, or as true and false, which some readers take for 1 and 0. One that is missing is unknown, and never 0. */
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

/** For what nobody looks into. */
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

/** An entry that is none is left out. */
export const list = <Item>(item: Shape<Item>): Shape<Item[]> => ({
  read(value) {
    if (!Array.isArray(value)) return undefined;
    return readEntries(item, value) ? value : value.filter(entry => entry !== undefined);
  },
  empty: () => [],
  parts: item,
});

/** Each entry is known by its place, so the others keep theirs. */
export const places = <Item>(item: Shape<Item>): Shape<Item[]> => ({
  read: value => (Array.isArray(value) && readEntries(item, value, item.empty) ? value : undefined),
  empty: () => [],
  parts: item,
});

/** Each counts by its place, as bytes do: with one that is none, all are. */
export const numbers = places(number);

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value);

/** By names that are data themselves, such as addresses. */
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

/** The compiler asks for every field that the type declares. True and false need no description: any value is one of them. */
type Fields<Type> = {
  [Name in keyof Type as string extends Name ? never : IsFree<Type[Name]> extends true ? never : Name]-?:
  undefined extends Type[Name] ? OptionalOf<NonNullable<Type[Name]>> : ShapeOf<NonNullable<Type[Name]>>
};

/** Of the type that is expected where it stands, or that is given. */
export function record<Type extends object>(parts: Fields<NoInfer<Type>>): Shape<Type> {
  const names = Object.keys(parts);
  const shapes = Object.values<Shape<unknown>>(parts);
  // A large home brings tens of thousands of fields at once, and most are as they should be.
  const read = (value: unknown): Type | undefined => {
    if (!isRecord(value)) return undefined;
    for (let i = 0; i < names.length; i++) {
      const given = value[names[i]];
      const read = sound(shapes[i], given);
      if (read === undefined && shapes[i].isKey) return undefined;
      if (read !== given) value[names[i]] = read;
    }
    return value as Type;
  };
  return { read, empty: () => read({})!, parts: parts as Record<string, Shape<unknown>> };
}

/** The value that a JSON text holds. Undefined where it is no JSON, or nothing of the kind. */
export function fromJson<Value>(shape: Shape<Value>, json: string): Value | undefined {
  try {
    return shape.read(JSON.parse(json));
  } catch {
    return undefined;
  }
}
