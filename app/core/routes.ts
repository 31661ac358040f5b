import type { ComponentType } from 'react';

/** A route is registered when its screen exists; each is loaded when it is first opened. */
export const routes: Record<string, () => Promise<{ default: ComponentType }>> = {};
