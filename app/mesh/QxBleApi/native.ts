import { NativeEventEmitter, NativeModules } from 'react-native';
import type { MakeBridge } from './types';

type NativeBridge = Record<string, (...values: unknown[]) => unknown>;

/** The phone's own mesh stack; undefined if the app was built without it. */
export function nativeBridge(): MakeBridge | undefined {
  const module = NativeModules.QxBleApi as NativeBridge | undefined;
  if (!module) return undefined;
  return deliver => {
    const emitter = new NativeEventEmitter(module as never);
    return {
      call: (name, values) => module[name]?.(...values),
      hear: name => void emitter.addListener(name, (event?: { data?: unknown }) => deliver(name, event?.data)),
    };
  };
}
