import { BridgeMemory } from './memory';
import type { MakeBridge } from './types';

/** A browser without a mesh: the virtual experience needs none. */
export const inertBridge: MakeBridge = () => {
  const memory = new BridgeMemory();
  return { call: (name, values) => memory.answer(name, values, false) };
};
