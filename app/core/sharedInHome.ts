import { AppGlobals } from './AppGlobals';

/**
 * While a call is running, further calls with the same arguments share its result, unless the user has changed to another home. Not for
 * reading something that was changed on the server since, as that result may be older.
 */
export function sharedInHome<Args extends (string | number)[], Result>(start: (...args: Args) => Promise<Result>): (...args: Args) => Promise<Result> {
  const running = new Map<string, Promise<Result>>();
  return (...args) => {
    const key = [AppGlobals.UUID, ...args].join(' ');
    const result = running.get(key) ?? start(...args).finally(() => running.delete(key));
    running.set(key, result);
    return result;
  };
}

/**
 * Returns `load`, and a variant of it for callers that only need missing data: while a call for the same home and list is running, they
 * get its result.
 */
export function joinable<Load extends (...args: never[]) => Promise<unknown>>(load: Load): [load: Load, loadMissing: Load] {
  const running = new Map<string, Promise<unknown>>();
  const keyOf = (args: unknown[]) => [AppGlobals.UUID, ...args.filter(arg => typeof arg === 'string')].join(' ');
  const start = (...args: never[]) => {
    const key = keyOf(args);
    const result = load(...args).finally(() => running.get(key) === result && running.delete(key));
    running.set(key, result);
    return result;
  };
  return [start, (...args: never[]) => running.get(keyOf(args)) ?? start(...args)] as [Load, Load];
}
