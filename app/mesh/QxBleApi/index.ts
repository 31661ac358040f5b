import { log, logError } from '../../core/log';
import { settings } from '../../core/settings';
import type { BridgeEventName, BridgeEvents } from './events';
import { mayPass } from './guard';
import { inertBridge } from './inert';
import { linkedBridge } from './link';
import { nativeBridge } from './native';
import type { Bridge, BridgeCalls, CallName, MakeBridge } from './types';

export type * from './types';

type Handler = (payload: never) => void;

const NOT_SENT = -1;

const handlers = new Map<string, Set<Handler>>();
let bridge: Bridge | undefined;

function deliver(name: string, payload: unknown): void {
  for (const handler of [...(handlers.get(name) ?? [])]) {
    try {
      (handler as (payload: unknown) => void)(payload);
    } catch (error) {
      logError(`QxBleApi ${name}`, error);
    }
  }
}

/** Puts another bridge in the place of the phone's; tests use it. */
export function replaceBridge(make: MakeBridge): void {
  const made = make((name, payload) => {
    if (bridge === made) deliver(name, payload);
  });
  bridge = made;
  for (const name of handlers.keys()) made.hear?.(name);
}

function currentBridge(): Bridge {
  if (!bridge) replaceBridge(nativeBridge() ?? (settings.bridgeUrl ? linkedBridge(settings.bridgeUrl) : inertBridge));
  return bridge!;
}

function call(name: CallName, values: readonly unknown[]): unknown {
  if (mayPass(name, values)) return currentBridge().call(name, values);
  log('QxBleApi not sent:', name);
  return NOT_SENT;
}

interface Listening {
  /** Answers a function that ends the subscription. */
  on<Name extends BridgeEventName>(name: Name, handler: (payload: BridgeEvents[Name]) => void): () => void;
}

const listening: Listening = {
  on(name, handler) {
    const { hear } = currentBridge();
    let set = handlers.get(name);
    if (!set) {
      handlers.set(name, set = new Set());
      hear?.(name);
    }
    set.add(handler);
    return () => void set.delete(handler);
  },
};

/** The phone's mesh stack. Calls never wait; answers come later as events. */
export const QxBleApi = new Proxy(listening, {
  get(target, name: string) {
    return name === 'on' ? target.on : (...values: unknown[]) => call(name as CallName, values);
  },
}) as Listening & BridgeCalls;
