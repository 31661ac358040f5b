import { useSyncExternalStore } from 'react';

/** A value that components follow with `useObservable`. */
export interface Observable<Value> {
  get(): Value;
  /** Returns a function that ends the subscription. */
  watch(watcher: () => void): () => void;
}

export function observable<Value>(value: Value): Observable<Value> & { set(next: Value): void } {
  const watchers = new Set<() => void>();
  return {
    get: () => value,
    set(next) {
      value = next;
      for (const watcher of [...watchers]) watcher();
    },
    watch(watcher) {
      watchers.add(watcher);
      return () => void watchers.delete(watcher);
    },
  };
}

/** Re-renders the component whenever the value changes. */
export const useObservable = <Value>({ watch, get }: Observable<Value>): Value => useSyncExternalStore(watch, get, get);

/** Re-renders the component only when this part of the value changes. */
export function usePart<Value, Part extends string | number | boolean>({ watch, get }: Observable<Value>, part: (value: Value) => Part): Part {
  const read = () => part(get());
  return useSyncExternalStore(watch, read, read);
}
