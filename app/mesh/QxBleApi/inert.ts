import { BridgeMemory } from './memory';
import type { MakeBridge } from './types';

/** For a browser without a mesh bridge. The virtual experience works without one. */
export const inertBridge: MakeBridge = () => {
  const memory = new BridgeMemory();
  return { call: (name, values) => memory.answer(name, values, false) };
};
