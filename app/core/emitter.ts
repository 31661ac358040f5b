import { logError } from './log';

/** Sends named events to their listeners. */
export interface Emitter<Events> {
  /** Returns a function that ends the subscription. */
  on<Name extends keyof Events>(name: Name, handler: (payload: Events[Name]) => void): () => void;
  /** A listener that throws doesn't keep the others from being called. */
  emit<Name extends keyof Events>(name: Name, payload: Events[Name]): void;
}

type Handler = (payload: never) => void;

/** `origin` names the emitter in the log. */
export function emitter<Events>(origin: string): Emitter<Events> {
  const handlers = new Map<keyof Events, Set<Handler>>();
  return {
    on(name, handler) {
      const set = handlers.get(name) ?? new Set<Handler>();
      handlers.set(name, set);
      set.add(handler);
      return () => void set.delete(handler);
    },

    emit(name, payload) {
      const set = handlers.get(name) ?? new Set<Handler>();
      for (const handler of [...set]) {
        // A listener called before this one may have unsubscribed it.
        if (!set.has(handler)) continue;
        try {
          (handler as (payload: unknown) => void)(payload);
        } catch (error) {
          logError(`${origin} ${String(name)}`, error);
        }
      }
    },
  };
}
