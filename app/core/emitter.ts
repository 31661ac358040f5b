import { logError } from './log';

/** Tells whoever listens of what has happened, by name. */
export interface Emitter<Events> {
  /** Answers a function that ends the subscription. */
  on<Name extends keyof Events>(name: Name, handler: (payload: Events[Name]) => void): () => void;
  /** A listener that fails does not keep the others from hearing. */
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
        // One that was told before it may have ended it.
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
