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
