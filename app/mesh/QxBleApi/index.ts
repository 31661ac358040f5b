import { emitter, type Emitter } from '../../core/emitter';
import { log } from '../../core/log';
import { settings } from '../../core/settings';
import type { BridgeEventName, BridgeEvents } from './events';
import { mayPass } from './guard';
import { inertBridge } from './inert';
import { linkedBridge } from './link';
import { nativeBridge } from './native';
import { readPayload } from './payloads';
import type { Bridge, BridgeCalls, CallName, MakeBridge } from './types';

export type * from './types';

const NOT_SENT = -1;

const { on, emit } = emitter<BridgeEvents>('QxBleApi');
/** Events that bridges have been asked to report. */
const heard = new Set<BridgeEventName>();
let bridge: Bridge | undefined;
let notSent = 0;

/** Replaces the current bridge; also used by tests. */
export function replaceBridge(make: MakeBridge): void {
  const made = make((name, payload) => {
    const read = bridge === made ? readPayload(name, payload) : undefined;
    if (read) emit(name as BridgeEventName, read.payload as never);
  });
  bridge = made;
  for (const name of heard) made.hear?.(name);
}

function currentBridge(): Bridge {
  if (!bridge) replaceBridge(nativeBridge() ?? (settings.bridgeUrl ? linkedBridge(settings.bridgeUrl) : inertBridge));
  return bridge!;
}

function call(name: CallName, values: readonly unknown[]): unknown {
  if (mayPass(name, values)) return currentBridge().call(name, values);
  log('QxBleApi not sent:', name);
  notSent++;
  return NOT_SENT;
}

/** False if the guard blocked a call made by `step`: then no answer will come, so there is no point in waiting. */
export function isSent(step: () => void): boolean {
  const before = notSent;
  step();
  return notSent === before;
}

const listening: Pick<Emitter<BridgeEvents>, 'on'> = {
  on(name, handler) {
    const { hear } = currentBridge();
    if (!heard.has(name)) hear?.(name);
    heard.add(name);
    return on(name, handler);
  },
};

/** The phone's mesh stack. Calls never block; answers arrive later as events. */
export const QxBleApi = new Proxy(listening, {
  get(target, name: string) {
    return name === 'on' ? target.on : (...values: unknown[]) => call(name as CallName, values);
  },
}) as typeof listening & BridgeCalls;
