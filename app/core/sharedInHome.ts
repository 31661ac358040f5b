import { AppGlobals } from './AppGlobals';

/** Calls during a download for the same home share its result. Not for use after a change on the server, as that result may be older. */
export function sharedInHome<Result>(load: () => Promise<Result>): () => Promise<Result> {
  const running = new Map<string, Promise<Result>>();
  return () => {
    const home = AppGlobals.UUID;
    const loading = running.get(home) ?? load().finally(() => running.delete(home));
    running.set(home, loading);
    return loading;
  };
}
