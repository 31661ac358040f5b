import type { StoreBackend } from '../platform/storeBackend';
import { parseJson } from './json';
import { logError } from './log';
import { decipher, encipher, isEnciphered } from './storeCipher';
import { appKeys, homeKeys, type DocumentOf, type HomeKey, type HomeKeyName, type StoredKey } from './storedKeys';

/** The key of a value that belongs to one home is the home's uid followed by the name. */
const secretNames = Object.entries({ ...appKeys, ...homeKeys }).flatMap(([name, { isSecret }]) => (isSecret ? name : []));
const isSecret = (key: string): boolean => secretNames.some(name => key.endsWith(name));

const values = new Map<string, string>();
let backend: StoreBackend | undefined;
let secretKey: Uint8Array | undefined;
let refused: (key: string) => void = () => {};

function readable(key: string, value: string): string | undefined {
  if (!isEnciphered(value)) return value;
  const text = secretKey && decipher(value, secretKey);
  if (text === undefined) logError(`ConfigStore ${key}`, 'cannot be deciphered and counts as unset');
  return text;
}

/** The value as the platform stores it. */
const sealed = (key: string, value: string): string =>
  (secretKey && isSecret(key) && !isUnset(value) ? encipher(value, secretKey) : value);

async function keep(key: string, value: string): Promise<void> {
  try {
    await backend?.write(key, sealed(key, value));
  } catch (error) {
    logError(`ConfigStore ${key}`, error);
    if (values.get(key) === value) refused(key);
  }
}

/**
 * The app's settings and caches: texts by key, held in memory and saved by the platform in the background.
 * "0" clears a key; an absent key reads as the number 0.
 */
export const ConfigStore = {
  /** To be awaited before the first screen. Without it the store lives in memory only. */
  async open(platformStore: StoreBackend, onRefused: (key: string) => void): Promise<void> {
    const opened = await platformStore.open();
    secretKey = opened.secretKey;
    values.clear();
    for (const [key, value] of opened.entries) {
      const text = readable(key, value);
      if (text === undefined) continue;
      values.set(key, text);
      // Earlier versions kept secrets in the clear.
      const safe = isEnciphered(value) ? value : sealed(key, value);
      if (safe !== value) await platformStore.write(key, safe).catch(error => logError(`ConfigStore ${key}`, error));
    }
    backend = platformStore;
    refused = onRefused;
  },

  getValue(key: StoredKey): string | 0 {
    return values.get(key) ?? 0;
  },

  /** If the platform can't save the value, it is kept until the app closes, and the user gets a message. */
  putValue(key: StoredKey, value: string): void {
    if (values.get(key) === value) return;
    values.set(key, value);
    void keep(key, value);
  },
};

/** Absent, "0" and empty all mean that nothing is stored. */
export function isUnset(value: string | number | null | undefined): value is 0 | '' | '0' | null | undefined {
  return value === undefined || value === null || value === 0 || value === '' || value === '0';
}

/** Empty when nothing is stored. */
export function storedText(key: StoredKey): string {
  const value = ConfigStore.getValue(key);
  return isUnset(value) ? '' : value;
}

/** The document under the key, or undefined when none (or a damaged one) is stored. */
export function readJson<Key extends StoredKey>(key: Key): DocumentOf<Key> | undefined {
  const value = ConfigStore.getValue(key);
  if (isUnset(value)) return undefined;
  try {
    return parseJson<DocumentOf<Key>>(value);
  } catch (error) {
    logError(`ConfigStore ${key}`, error);
    return undefined;
  }
}

export function writeJson<Key extends StoredKey>(key: Key, document: DocumentOf<Key>): void {
  ConfigStore.putValue(key, JSON.stringify(document));
}

/** The key of a value that belongs to one home. */
export const homeKey = <Name extends HomeKeyName>(uid: string, name: Name): HomeKey<Name> => (uid + name) as HomeKey<Name>;

const namesOf = <Rows extends object>(rows: Rows) => Object.keys(rows) as (keyof Rows)[];

function clear(keys: readonly string[]): void {
  for (const key of keys as StoredKey[]) if (!isUnset(ConfigStore.getValue(key))) ConfigStore.putValue(key, '0');
}

/** Clears what belongs to the account, and the data of all homes on the phone, as some of them may be in no list any more. */
export function clearAccount(): void {
  clear(namesOf(appKeys).filter(name => appKeys[name].endsWithAccount));
  clear([...values.keys()].filter(key => !(key in appKeys) && namesOf(homeKeys).some(name => key.endsWith(name))));
}

/** Clears the current home, which no longer belongs to the account. */
export function clearHome(homeUid: string): void {
  clear(namesOf(appKeys).filter(name => appKeys[name].endsWithHome));
  clear(namesOf(homeKeys).map(name => homeKey(homeUid, name)));
}

/** Caches the result of `compute` until the stored value changes. The key must be the one that `compute` reads. */
export function fromStored<Result>(compute: () => Result): (key: StoredKey) => Result {
  let known: { value: string | 0; result: Result } | undefined;
  return key => {
    const value = ConfigStore.getValue(key);
    if (known?.value !== value) known = { value, result: compute() };
    return known!.result;
  };
}
